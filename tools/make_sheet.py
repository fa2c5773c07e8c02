#!/usr/bin/python3
"""make_sheet.py SHEET.plist PICTURE.png...: packs pictures into a sprite sheet.

Writes SHEET.png, and SHEET.plist with the positions of the frames. Each frame has the file name of its picture.

A picture with 144 dpi in its header has two pixels for each point, and all others have one. All pictures of a sheet
must have the same density. Leave a transparent border of one pixel around round shapes. Otherwise they look cut off
when the game enlarges them. Needs Debian's python3-pil.
"""
import math
import pathlib
import plistlib
import sys

from PIL import Image

# The outermost pixels of each frame are repeated over this number of points, and frames begin at multiples of it. So
# the colours of neighbouring frames do not mix, not even when the sheet is reduced to half its size.
BORDER = 2
MAX_SIDE = 4096
POINTS_PER_INCH = 72


def pixel_density(picture):
    return 2 if round(picture.info.get("dpi", (0, 0))[0]) == 2 * POINTS_PER_INCH else 1


def save_png(picture, file, density):
    picture.save(file, dpi=(density * POINTS_PER_INCH,) * 2)


def pack_boxes(sizes, width):
    """Places each box at the lowest position above the previous ones. Returns the total height and the positions."""
    skyline = [0] * width
    places = []
    for box_width, box_height in sizes:
        steps = (x for x in range(width - box_width + 1) if x == 0 or skyline[x] != skyline[x - 1])
        y, x = min((max(skyline[x:x + box_width]), x) for x in steps)
        skyline[x:x + box_width] = [y + box_height] * box_width
        places.append((x, y))
    return max(skyline), places


def place_frames(pictures, border):
    """Yields name, picture, x and y of each frame. Tries several widths, and uses the one with the smallest area."""
    ordered = sorted(pictures.items(), key=lambda item: (-item[1].height, -item[1].width, item[0]))
    sizes = [[math.ceil(side / border) + 2 for side in picture.size] for _, picture in ordered]
    side = math.sqrt(sum(box_width * box_height for box_width, box_height in sizes))
    widest = max(box_width for box_width, _ in sizes)
    widths = sorted({max(widest, round(side * tenths / 10)) for tenths in range(8, 14)})
    _, (_, places) = min(((width, pack_boxes(sizes, width)) for width in widths), key=lambda heap: heap[0] * heap[1][0])
    for (name, picture), (x, y) in zip(ordered, places):
        yield name, picture, (x + 1) * border, (y + 1) * border


def paste_with_border(sheet, picture, x, y, border):
    right, bottom = x + picture.width, y + picture.height
    sheet.paste(picture, (x, y))
    for distance in range(1, border + 1):
        sheet.paste(sheet.crop((x, y, x + 1, bottom)), (x - distance, y))
        sheet.paste(sheet.crop((right - 1, y, right, bottom)), (right - 1 + distance, y))
    for distance in range(1, border + 1):
        sheet.paste(sheet.crop((x - border, y, right + border, y + 1)), (x - border, y - distance))
        sheet.paste(sheet.crop((x - border, bottom - 1, right + border, bottom)), (x - border, bottom - 1 + distance))


def write_sheet(target, pictures, density):
    """Writes a sprite sheet. `pictures` has the pictures by name. Identical pictures are stored once."""
    border = BORDER * density
    first_with = {}
    originals = {name: first_with.setdefault((p.size, p.tobytes()), name) for name, p in sorted(pictures.items())}
    placed = list(place_frames({name: pictures[name] for name in first_with.values()}, border))
    size = (max(x + p.width for _, p, x, _ in placed) + border, max(y + p.height for _, p, _, y in placed) + border)
    if max(size) > MAX_SIDE:
        raise ValueError(f"{target.stem} would be {size[0]} x {size[1]} pixels; no side may be over {MAX_SIDE}")
    sheet = Image.new("RGBA", size)
    for _, picture, x, y in placed:
        paste_with_border(sheet, picture, x, y, border)
    save_png(sheet, target.with_suffix(".png"), density)
    places = {name: {"x": x // density, "y": y // density, "width": p.width // density, "height": p.height // density}
              for name, p, x, y in placed}
    frames = {name: places[original] for name, original in originals.items()}
    target.write_bytes(plistlib.dumps({"texture": target.with_suffix(".png").name, "frames": frames}))


def main(target, files):
    pictures = {pathlib.Path(file).name: Image.open(file).convert("RGBA") for file in files}
    densities = {pixel_density(picture) for picture in pictures.values()}
    if len(densities) > 1:
        sys.exit("All pictures must have the same density, but some have 144 dpi and others do not.")
    write_sheet(pathlib.Path(target), pictures, densities.pop())


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    main(sys.argv[1], sys.argv[2:])
