#!/usr/bin/python3
"""make_bitmap_font.py FONT.fnt TRUETYPE LETTERS: a bitmap font of white letters, FONT.png and FONT.fnt.

Capitals are 45 pixels high and hang from the top of a line of 90. Needs Debian's python3-pil.
"""
import pathlib
import sys

from PIL import Image, ImageDraw, ImageFont

LETTER_HEIGHT = 45
LINE_HEIGHT = 90
GAP = 2


def main(target, font_file, letters):
    size = LETTER_HEIGHT
    while -ImageFont.truetype(font_file, size).getbbox("H", anchor="ls")[1] < LETTER_HEIGHT:
        size += 1
    font = ImageFont.truetype(font_file, size)
    boxes = {letter: font.getbbox(letter, anchor="ls") for letter in letters}
    top = min(box[1] for box in boxes.values())
    height = max(box[3] for box in boxes.values()) - top

    width = sum(box[2] - box[0] + GAP for box in boxes.values()) + GAP
    picture = Image.new("RGBA", (width, height + 2 * GAP), (255, 255, 255, 0))
    shapes = Image.new("L", picture.size)
    lines = [f"{pathlib.Path(target).with_suffix('.png').name} {LINE_HEIGHT}"]
    x = GAP
    for letter, (left, _, right, _) in boxes.items():
        ImageDraw.Draw(shapes).text((x - left, GAP - top), letter, 255, font, anchor="ls")
        lines.append(f"{letter} {x} {GAP} {right - left} {height} {round(font.getlength(letter))}")
        x += right - left + GAP
    picture.putalpha(shapes)
    picture.save(pathlib.Path(target).with_suffix(".png"), optimize=True)
    pathlib.Path(target).write_text("\n".join(lines) + "\n")


if __name__ == "__main__":
    if len(sys.argv) != 4:
        sys.exit(__doc__)
    main(*sys.argv[1:])
