"""The bitmap font of the penalty word: white capital letters at the top of their line, which the game colours."""
from kit import *
from PIL import ImageFont
from pipeline.renderer import FONTS

SIZE, LINE_HEIGHT, GAP = 62, 90, 2


def bitmap_font(name, letters):
    """Adds the picture and the description of a font.

    The first line of the description has the picture's name and the line height. Each further line has a letter, the
    position and size of its box in the picture, and the distance to the next letter.
    """
    font = ImageFont.truetype(str(FONTS / "Lato-Black.ttf"), SIZE)
    boxes = {letter: font.getbbox(letter, anchor="ls") for letter in letters}
    top = min(box[1] for box in boxes.values())
    height = max(box[3] for box in boxes.values()) - top
    drawing, description, x = "", f"{name}.png {LINE_HEIGHT}\n", GAP
    for letter, (left, _, right, _) in boxes.items():
        drawing += text(letter, SIZE, WHITE, x - left, GAP - top - SIZE * CAPITAL_HEIGHT / 2, text_anchor="start")
        description += f"{letter} {x} {GAP} {right - left} {height} {round(font.getlength(letter))}\n"
        x += right - left + GAP
    add(name, Picture(x, height + 2 * GAP, drawing), BITMAP_FONTS)
    add_text(f"{name}.fnt", description, BITMAP_FONTS)


bitmap_font("ArialBlack", "YARVEL")
