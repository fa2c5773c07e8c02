#!/usr/bin/python3
"""make_sheet.py SHEET.plist PICTURE.png...: packs pictures into one sheet, SHEET.png, with their names as frame names.

Pictures with 144 dpi in their header have two pixels to the point, others one; those of a sheet must be alike in this.
Round shapes look cut off when they are drawn larger than they are, unless a transparent pixel is left around them.
Needs Debian's python3-pil.
"""
import math
import pathlib
import plistlib
import sys

from PIL import Image

# Border pixels are repeated this many points, and frames begin at multiples of it, so that neighbours do not shine
# through in copies of half the size either.
EDGE = 2
LONGEST_SIDE = 4096
POINTS_PER_INCH = 72


def density_of(picture):
    return 2 if round(picture.info.get("dpi", (0, 0))[0]) == 2 * POINTS_PER_INCH else 1


def save(picture, file, density):
    picture.save(file, dpi=(density * POINTS_PER_INCH,) * 2)


def dropped(sizes, width):
    """Lets each box fall to the lowest place on those before it. Returns the height of the heap, and the places."""
    skyline = [0] * width
    places = []
    for across, up in sizes:
        steps = (x for x in range(width - across + 1) if x == 0 or skyline[x] != skyline[x - 1])
        y, x = min((max(skyline[x:x + across]), x) for x in steps)
        skyline[x:x + across] = [y + up] * across
        places.append((x, y))
    return max(skyline), places


def cells(pictures, edge):
    """Yields name, picture, x and y of each frame, in the smallest of several heaps that are about square."""
    ordered = sorted(pictures.items(), key=lambda item: (-item[1].height, -item[1].width, item[0]))
    sizes = [[math.ceil(side / edge) + 2 for side in picture.size] for _, picture in ordered]
    side = math.sqrt(sum(across * up for across, up in sizes))
    widest = max(across for across, _ in sizes)
    widths = sorted({max(widest, round(side * tenths / 10)) for tenths in range(8, 14)})
    _, (_, places) = min(((width, dropped(sizes, width)) for width in widths), key=lambda heap: heap[0] * heap[1][0])
    for (name, picture), (x, y) in zip(ordered, places):
        yield name, picture, (x + 1) * edge, (y + 1) * edge


def paste_with_edges(sheet, picture, x, y, edge):
    right, bottom = x + picture.width, y + picture.height
    sheet.paste(picture, (x, y))
    for far in range(1, edge + 1):
        sheet.paste(sheet.crop((x, y, x + 1, bottom)), (x - far, y))
        sheet.paste(sheet.crop((right - 1, y, right, bottom)), (right - 1 + far, y))
    for far in range(1, edge + 1):
        sheet.paste(sheet.crop((x - edge, y, right + edge, y + 1)), (x - edge, y - far))
        sheet.paste(sheet.crop((x - edge, bottom - 1, right + edge, bottom)), (x - edge, bottom - 1 + far))


def write(target, pictures, density):
    """Packs pictures, given by name. Equal pictures share their place."""
    edge = EDGE * density
    first_with = {}
    twins = {name: first_with.setdefault((p.size, p.tobytes()), name) for name, p in sorted(pictures.items())}
    placed = list(cells({name: pictures[name] for name in first_with.values()}, edge))
    size = (max(x + p.width for _, p, x, _ in placed) + edge, max(y + p.height for _, p, _, y in placed) + edge)
    if max(size) > LONGEST_SIDE:
        raise ValueError(f"{target.stem} would be {size[0]} x {size[1]} pixels; no side may be over {LONGEST_SIDE}")
    sheet = Image.new("RGBA", size)
    for _, picture, x, y in placed:
        paste_with_edges(sheet, picture, x, y, edge)
    save(sheet, target.with_suffix(".png"), density)
    places = {name: {"x": x // density, "y": y // density, "width": p.width // density, "height": p.height // density}
              for name, p, x, y in placed}
    frames = {name: places[twin] for name, twin in twins.items()}
    target.write_bytes(plistlib.dumps({"texture": target.with_suffix(".png").name, "frames": frames}))


def main(target, files):
    pictures = {pathlib.Path(file).name: Image.open(file).convert("RGBA") for file in files}
    densities = {density_of(picture) for picture in pictures.values()}
    if len(densities) > 1:
        sys.exit("some pictures have one pixel to the point and some have two")
    write(pathlib.Path(target), pictures, densities.pop())


if __name__ == "__main__":
    if len(sys.argv) < 3:
        sys.exit(__doc__)
    main(sys.argv[1], sys.argv[2:])
