"""Contact sheets: overviews of many pictures with their names and sizes."""
from concurrent.futures import ThreadPoolExecutor

from PIL import Image, ImageDraw, ImageFont

from .renderer import FONTS

WIDTH, HEIGHT, GAP, CAPTION = 1800, 1400, 12, 30
BACKGROUND = "#74b9b0"  # light and dark pictures are visible on it


def _pages(cells):
    """Yields the pages. Each is a list of name, image, x and y."""
    page, x, y, row_height = [], GAP, GAP, 0
    for name, image, width in cells:
        if x + width > WIDTH:
            x, y, row_height = GAP, y + row_height + CAPTION + GAP, 0
        if page and y + image.height + CAPTION > HEIGHT:
            yield page
            page, x, y, row_height = [], GAP, GAP, 0
        page.append((name, image, x, y))
        x, row_height = x + width + GAP, max(row_height, image.height)
    yield page


def write_contact_sheets(renderer, pictures, stem, zoom):
    """Writes the contact sheets STEM-1.png, STEM-2.png and so on, and returns their paths."""
    font = ImageFont.truetype(str(FONTS / "Lato-Medium.ttf"), 12)
    with ThreadPoolExecutor() as pool:
        images = [Image.open(file)
                  for file in pool.map(lambda picture: renderer.picture(picture, zoom), pictures.values())]
    cells = [(name, image, max(image.width, round(font.getlength(name)), 56)) for name, image in zip(pictures, images)]
    files = []
    for number, page in enumerate(_pages(sorted(cells, key=lambda cell: cell[1].height // (40 * zoom))), 1):
        sheet = Image.new("RGBA", (WIDTH, max(y + image.height for _, image, _, y in page) + CAPTION + GAP), BACKGROUND)
        for name, image, x, y in page:
            sheet.alpha_composite(image, (x, y))
            caption = f"{name}\n{pictures[name].width} x {pictures[name].height}"
            ImageDraw.Draw(sheet).text((x, y + image.height + 1), caption, "black", font)
        files.append(f"{stem}-{number}.png")
        sheet.save(files[-1])
    return files
