"""Buttons, panels and other parts of screens.

The game can stretch all of them horizontally as nine-slices, because their corners fit into the outer thirds. It can
also stretch panels and plates vertically.
"""
from .icons import icon
from .palette import CREAM, INK, WHITE, mix
from .svg import Picture, circle, clipped, gradient, line, path, rect, square, text


def button(width, height, tone, radius=None, pressed=False):
    """A thick button with a dark lower edge and some gloss."""
    radius = radius or min(height * .3, width / 3)
    edge = max(3, round(height * .085))
    sunk = edge - 1 if pressed else 0
    face = mix(tone.face, tone.edge, .35) if pressed else tone.face
    gloss = gradient(mix(face, tone.light, .7), face, face)
    shine = line(f"M{radius * .42} {sunk + radius * .95}q{radius * .1} {-radius * .45} {radius * .55} {-radius * .55}",
                 WHITE, max(2, radius * .15), opacity=.55)
    return Picture(width, height, rect(0, sunk + 1, width, height - sunk - 1, tone.edge, radius)
                   + rect(0, sunk, width, height - edge, gloss, radius) + shine)


def icon_button(side, tone, name, pressed=False, colour=WHITE):
    rise = side * .045
    sign = icon(name, side * .56, colour, shadow=tone.edge)
    return button(side, side, tone, pressed=pressed).holding(sign, dy=rise / 2 if pressed else -rise)


def word_button(width, height, tone, words, size=None):
    return button(width, height,
                  tone).holding(lettering(words, size or height * .4, shadow=tone.edge), dy=-height * .045)


def panel(tone=CREAM, radius=26, border=None, width=None, height=None):
    """A card with a dark lower edge, and optionally a border of another tone. Can be stretched in both directions."""
    edge = max(3, round(radius / 4))
    side = 3 * (radius + edge + 1)
    width, height = width or side, height or side
    outer = border or tone
    drawing = rect(0, 1, width, height - 1, outer.edge, radius) + rect(0, 0, width, height - edge, outer.face, radius)
    if border:
        drawing += rect(edge, edge, width - 2 * edge, height - 3 * edge, tone.face, radius - edge)
    return Picture(width, height, drawing)


def plate(width, height, fill, radius=None, border=None, border_width=3, **attributes):
    """A flat rectangle with round corners. Without a radius, its ends are half circles."""
    radius = height / 2 if radius is None else radius
    if border:
        inset = border_width / 2
        return Picture(width, height,
                       rect(inset, inset, width - border_width, height - border_width, fill, max(0, radius - inset),
                            stroke=border, stroke_width=border_width, **attributes))
    return Picture(width, height, rect(0, 0, width, height, fill, radius, **attributes))


def recess(width, height, tone, radius=None):
    """A rectangle that looks lower than its background, for input fields and behind progress bars."""
    radius = min(height * .3, width / 3) if radius is None else radius
    outline = rect(0, 0, width, height, tone.edge, radius)
    return Picture(width, height, outline + clipped(outline, rect(0, 3, width, height, tone.face, radius)))


def bar(width, height, tone, radius=None):
    """The filled part of a progress bar."""
    radius = height / 2 if radius is None else radius
    inset = max(radius * .7, 4)
    shine = rect(inset, height * .17, width - 2 * inset, height * .22, tone.light, height, opacity=.8)
    fill = gradient(tone.face, tone.face, mix(tone.face, tone.edge, .45))
    return plate(width, height, fill, radius).with_overlay(shine)


def panel_end(width, height, tone, radius=20, top=True):
    """The top or the bottom of a panel, with round corners on the outer side only."""
    if top:
        return Picture(width, height, rect(0, 0, width, height + radius,
                                           gradient(mix(tone.face, tone.light, .6), tone.face, tone.face), radius)
                       + rect(0, height - 4, width, 4, tone.edge))
    return Picture(width, height, rect(0, -radius, width, height + radius, tone.edge, radius)
                   + rect(0, -radius, width, height + radius - 5, tone.face, radius))


def half_rounded(width, height, tone, radius, round_left=True):
    """A flat rectangle with round corners at one end only."""
    return Picture(width, height, rect(0 if round_left else -radius, 0, width + radius, height, tone.face, radius))


def badge(side, tone, border=None):
    """A round button or token."""
    edge = max(2, side * .055)
    radius = (side - edge) / 2 - .5
    drawing = circle(0, edge / 2, radius, (border or tone).edge) + circle(0, -edge / 2, radius, (border or tone).face)
    inner = radius - max(2.5, side * .065) if border else radius
    return square(side,
                  drawing + circle(0, -edge / 2, inner, gradient(mix(tone.face, tone.light, .6), tone.face, tone.face)))


def icon_badge(side, tone, name, border=None, colour=WHITE):
    return badge(side, tone, border).holding(icon(name, side * .5, colour), dy=-side * .03)


def disc(side, fill, border=None, border_width=6):
    radius = side / 2 - .5
    if border:
        return square(side, circle(0, 0, radius, border) + circle(0, 0, radius - border_width, fill))
    return square(side, circle(0, 0, radius, fill))


def ring(side, width, colour, **attributes):
    return square(side, circle(0, 0, (side - width) / 2 - .5, "none", stroke=colour, stroke_width=width, **attributes))


def ribbon(width, height, tone):
    """A ribbon with folded ends."""
    end, drop = height * .62, height * .18
    fork = f"M2 {drop + 2}h{end * 1.3}V{height - 2}H2l{end * .4} {(drop + 4 - height) / 2}z"
    tail = path(fork, tone.edge, rounding=3)
    tails = tail + f'<g transform="translate({width}) scale(-1 1)">{tail}</g>'
    band = rect(end * .75, 0, width - end * 1.5, height - drop,
                gradient(mix(tone.face, tone.light, .6), tone.face, tone.face), 7)
    return Picture(width, height, tails + band)


def speech_bubble(width, height, fill, border=None, tip=.5, up=False, radius=16):
    """A speech bubble. `tip` is the position of its tip, from 0 at the left to 1 at the right."""
    reach = 11
    body = f"M{radius + 2} 2H{width - radius - 2}q{radius} 0 {radius} {radius}V{height - reach - radius - 2}" \
           f"q0 {radius} {-radius} {radius}H{width * tip + 9}l-9 {reach}l-9 {-reach}H{radius + 2}" \
           f"q{-radius} 0 {-radius} {-radius}V{radius + 2}q0 {-radius} {radius} {-radius}z"
    flip = {"transform": f"translate(0 {height}) scale(1 -1)"} if up else {}
    return Picture(width, height, path(body, fill, stroke=border or fill, stroke_width=3, **flip))


def check_box(side, border=INK):
    return plate(side, side, CREAM.light, side * .26, border=border)


def checked_box(side, tone):
    return plate(side, side, tone.face, side * .26, border=tone.edge).holding(icon("check", side * .62))


def lettering(words, size, colour=WHITE, shadow=None, outline=None):
    """Bold text centred on the origin, with a shadow or a thick outline."""
    drop = size * .07
    under = text(words, size, shadow, y=drop) if shadow else ""
    if outline:
        under = "".join(text(words, size, outline, y=y, stroke=outline, stroke_width=size * .17) for y in (drop, 0))
    return under + text(words, size, colour)
