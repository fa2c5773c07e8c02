"""Drawings: strings of SVG, which can be joined with +.

Lengths are in points, y grows downwards, and positive angles turn clockwise. All shapes accept more SVG attributes as
keyword arguments, such as opacity=.5 or stroke_width=3.
"""
import math
import zlib
from html import escape
from typing import NamedTuple

CAPITAL_HEIGHT = .72  # relative to the font size


def _id_for(content):
    return f"n{zlib.crc32(content.encode()):x}"


def _formatted(value):
    return f"{round(value, 3):g}" if isinstance(value, float) else value


class Gradient(NamedTuple):
    """A fill with several colours, from top to bottom or, if radial, from the centre outwards.

    Each colour can also be a pair of colour and opacity.
    """
    colours: tuple
    radial: bool = False

    def definition(self, name):
        stops = ""
        for index, colour in enumerate(self.colours):
            colour, opacity = (colour, 1) if isinstance(colour, str) else colour
            stops += element("stop", offset=index / (len(self.colours) - 1), stop_color=colour, stop_opacity=opacity)
        if self.radial:
            return element("radialGradient", stops, id=name)
        return element("linearGradient", stops, id=name, x2=0, y2=1)


def gradient(*colours):
    return Gradient(colours)


def radial_gradient(*colours):
    return Gradient(colours, radial=True)


def element(tag, content="", **attributes):
    definition = ""
    if isinstance(fill_gradient := attributes.get("fill"), Gradient):
        name = _id_for(repr(fill_gradient))
        definition = fill_gradient.definition(name)
        attributes["fill"] = f"url(#{name})"
    formatted = "".join(f' {key.replace("_", "-")}="{_formatted(value)}"' for key, value in attributes.items())
    return f"{definition}<{tag}{formatted}>{content}</{tag}>"


def rect(x, y, width, height, fill, radius=0, **attributes):
    return element("rect", x=x, y=y, width=width, height=height, rx=min(radius, width / 2, height / 2), fill=fill,
                   **attributes)


def circle(x, y, radius, fill, **attributes):
    return element("circle", cx=x, cy=y, r=radius, fill=fill, **attributes)


def ellipse(x, y, radius_x, radius_y, fill, **attributes):
    return element("ellipse", cx=x, cy=y, rx=radius_x, ry=radius_y, fill=fill, **attributes)


def path(data, fill, rounding=0, **attributes):
    """A filled path. `rounding` makes its corners round, and the shape larger by half that value on each side."""
    if rounding:
        attributes = dict(stroke=fill, stroke_width=rounding, **attributes)
    return element("path", d=data, fill=fill, **attributes)


def line(data, colour, width, **attributes):
    return element("path", d=data, fill="none", stroke=colour, stroke_width=width, **attributes)


def text(words, size, fill, x=0, y=0, **attributes):
    """Text in the game's font. The centre of its capital letters is at x, y."""
    return element("text", escape(words), x=x, y=y + size * CAPITAL_HEIGHT / 2, font_size=size, font_weight=900,
                   fill=fill, **attributes)


def at(x, y, drawing, scale=1, turn=0, mirrored=False, **attributes):
    """Moves the origin of a drawing to x, y. `scale` is one factor, or a pair for both directions."""
    scale_x, scale_y = scale if isinstance(scale, tuple) else (scale, scale)
    scale_x = -scale_x if mirrored else scale_x
    transform = f"translate({x:.2f} {y:.2f}) rotate({turn:.2f}) scale({scale_x:.3f} {scale_y:.3f})"
    return element("g", drawing, transform=transform, **attributes)


def with_opacity(opacity, drawing):
    return element("g", drawing, opacity=opacity)


def both_sides(drawing):
    return drawing + at(0, 0, drawing, mirrored=True)


def around(count, drawing):
    return "".join(at(0, 0, drawing, turn=360 * index / count) for index in range(count))


def clipped(outline, drawing):
    """Returns the part of the drawing that is inside the outline. The outline consists of simple shapes."""
    name = _id_for(outline)
    return element("clipPath", outline, id=name) + element("g", drawing, clip_path=f"url(#{name})")


def polar(radius, degrees):
    """Returns the point at this distance and angle from the origin. 0 degrees is to the right."""
    return round(radius * math.cos(math.radians(degrees)), 2), round(radius * math.sin(math.radians(degrees)), 2)


def circle_path(x, y, radius):
    return f"M{x - radius} {y}a{radius} {radius} 0 1 0 {2 * radius} 0a{radius} {radius} 0 1 0 {-2 * radius} 0z"


def arc_path(radius, start, end):
    (x0, y0), (x1, y1) = polar(radius, start), polar(radius, end)
    return f"M{x0} {y0}A{radius} {radius} 0 {int(end - start > 180)} 1 {x1} {y1}"


def star_path(outer, inner, points=5):
    corners = (polar(inner if index % 2 else outer, 180 * index / points - 90) for index in range(2 * points))
    return "M" + "L".join(f"{x} {y}" for x, y in corners) + "z"


class Picture(NamedTuple):
    """A drawing with a size in whole points. Its origin is at the top left."""
    width: int
    height: int
    drawing: str = ""

    def with_overlay(self, drawing):
        """Returns the picture with a drawing on top. Both have the same origin."""
        return self._replace(drawing=self.drawing + drawing)

    def holding(self, drawing, dx=0, dy=0, **placing):
        """Returns the picture with a drawing on top, whose origin is at the centre of the picture or dx, dy away."""
        return self.with_overlay(at(self.width / 2 + dx, self.height / 2 + dy, drawing, **placing))

    def as_drawing(self):
        """Returns the picture as a drawing centred on the origin, for use in other drawings."""
        return at(-self.width / 2, -self.height / 2, self.drawing)

    def document(self):
        return element("svg", self.drawing, xmlns="http://www.w3.org/2000/svg", width=self.width, height=self.height,
                       font_family="Lato", text_anchor="middle", text_rendering="geometricPrecision",
                       stroke_linecap="round", stroke_linejoin="round")


def centred(width, height, drawing, dx=0, dy=0, **placing):
    """Returns a picture with a drawing whose origin is at the centre of the picture or dx, dy away."""
    return Picture(width, height).holding(drawing, dx, dy, **placing)


def square(side, drawing, **placing):
    return centred(side, side, drawing, **placing)
