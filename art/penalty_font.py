"""The bitmap font of the penalty word: white capitals, which the game colours, hanging from the top of their line."""
from kit import *
from PIL import ImageFont
from pipeline.renderer import FONTS

SIZE, LINE_HEIGHT, GAP = 62, 90, 2


def bitmap_font(name, letters):
    """The description names the picture and the line's height, then for each letter its box and its advance."""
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
