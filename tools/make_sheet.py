#!/usr/bin/python3
"""make_sheet.py SHEET.plist PICTURE.png...: packs pictures into one sheet, SHEET.png, with their names as frame names.

Round shapes look cut off when they are drawn larger than they are, unless a transparent pixel is left around them.
Needs Debian's python3-pil.
"""
import math
import pathlib
import plistlib
import sys

from PIL import Image

# Border pixels are repeated this far, and frames begin at multiples of it, so that neighbours do not shine through
# in copies of half the size either.
EDGE = 2
LONGEST_SIDE = 4096


def cells(pictures):
    """Yields name, picture, x and y of each frame, in shelves."""
    area = sum((p.width + 3 * EDGE) * (p.height + 3 * EDGE) for p in pictures.values())
    width = max(math.ceil(math.sqrt(area) * 1.05), *(p.width + 3 * EDGE for p in pictures.values()))
    x = y = shelf = 0
    for name, picture in sorted(pictures.items(), key=lambda item: (-item[1].height, item[0])):
        across, up = (math.ceil(side / EDGE) * EDGE + 2 * EDGE for side in picture.size)
        if x + across > width:
            x, y, shelf = 0, y + shelf, 0
        yield name, picture, x + EDGE, y + EDGE
        x, shelf = x + across, max(shelf, up)


def paste_with_edges(sheet, picture, x, y):
    # Each copy covers the one before except for its outermost pixels.
    for far in range(EDGE, -1, -1):
        for dx in (-far, far):
            for dy in (-far, far):
                sheet.paste(picture, (x + dx, y + dy))
        for dx, dy in ((-far, 0), (far, 0), (0, -far), (0, far)):
            sheet.paste(picture, (x + dx, y + dy))


def main(target, files):
    pictures = {pathlib.Path(file).name: Image.open(file).convert("RGBA") for file in files}
    placed = list(cells(pictures))
    size = [max(at + side for at, side in ends) + EDGE for ends in (
        [(x, p.width) for _, p, x, _ in placed], [(y, p.height) for _, p, _, y in placed])]
    if max(size) > LONGEST_SIDE:
        sys.exit(f"the sheet would be {size[0]} x {size[1]} pixels; no side may be over {LONGEST_SIDE}")
    sheet = Image.new("RGBA", size)
    for _, picture, x, y in placed:
        paste_with_edges(sheet, picture, x, y)
    target = pathlib.Path(target)
    sheet.save(target.with_suffix(".png"), optimize=True)
    frames = {name: {"x": x, "y": y, "width": p.width, "height": p.height} for name, p, x, y in placed}
    target.write_bytes(plistlib.dumps({"texture": target.with_suffix(".png").name, "frames": frames}))


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    main(sys.argv[1], sys.argv[2:])
