"""Small objects in several colours, centred on the origin. Each docstring has the width and height in points."""
import random

from .icons import icon
from .palette import BLUE, CREAM, GOLD, GREEN, INK, ORANGE, PINK, RED, VIOLET, WHITE, YELLOW, mix
from .svg import (arc_path, around, at, both_sides, circle, clipped, ellipse, gradient, line, path, polar,
                  radial_gradient, rect, star_path, text)


def coin():
    """46 x 48"""
    return (circle(0, 1.5, 22, GOLD.edge) + circle(0, -1.5, 22, YELLOW.face) + circle(0, -1.5, 15.5, GOLD.face)
            + at(0, -1, path(star_path(9.5, 4.6), YELLOW.light, rounding=2.5))
            + at(0, -1.5, line(arc_path(18.7, 200, 250), WHITE, 2.4, opacity=.8)))


def coin_pile(heights):
    """Stacks of coins side by side, 30 points apart. Their lower ends are at y = 0."""
    lying = (ellipse(0, 0, 19, 8, GOLD.edge) + rect(-19, -6, 38, 6, GOLD.edge) + ellipse(0, -2, 19, 8, GOLD.face)
             + ellipse(0, -6, 19, 8, YELLOW.face) + ellipse(0, -6, 11.5, 4.4, GOLD.face))
    stacks = sorted(enumerate(heights), key=lambda stack: -stack[1])
    return "".join(at(30 * (place - (len(heights) - 1) / 2) + level % 2 * 1.5, -8 * level - height + min(heights),
                      lying) for place, height in stacks for level in range(height))


def bolt(tone=YELLOW, outline=ORANGE.edge):
    """32 x 48"""
    shape = "M6-21L-13 4h10l-3 17L13-5H3z"
    return path(shape, outline, rounding=6) + path(shape, tone.face, rounding=1) + line("M1-10L-6 0", tone.light, 2)


def star(radius, tone=YELLOW):
    shape = star_path(radius * .88, radius * .5)
    return (at(0, radius * .14, path(shape, tone.edge, rounding=radius * .22))
            + at(0, radius * .04, path(shape, tone.face, rounding=radius * .22))
            + line(f"M{-radius * .16} {-radius * .36}l{radius * .14} {-radius * .28}", tone.light, radius * .1))


def sparkle(radius, colour=WHITE):
    return path(f"M0 {-radius}Q0 0 {radius} 0Q0 0 0 {radius}Q0 0 {-radius} 0Q0 0 0 {-radius}z", colour,
                rounding=radius * .12)


def trophy():
    """60 x 60"""
    cup = "M-18-25h36v17a18 18 0 0 1-36 0z"
    return (both_sides(line("M17-19h10q0 18-14 20", GOLD.edge, 4.5)) + rect(-4, 6, 8, 14, GOLD.edge)
            + rect(-15, 21, 30, 8, GOLD.edge, 3) + rect(-11, 16, 22, 7, GOLD.face, 3) + path(cup, YELLOW.face)
            + clipped(path(cup, INK), path("M9-26q3 26-10 38h22v-38z", GOLD.face))
            + rect(-21, -29, 42, 6, GOLD.face, 3) + line("M-12-18v9", YELLOW.light, 3.5))


def crown():
    """56 x 46"""
    return (path("M-22 14l-3-25l14 11L0-17L11 0l14-11l-3 25z", YELLOW.face, rounding=3)
            + rect(-24, 13, 48, 9, GOLD.edge, 4)
            + "".join(circle(x, y, 4, GOLD.face) for x, y in ((-24, -13), (0, -18), (24, -13)))
            + circle(0, 5, 4, RED.face))


def stopwatch(minutes=20, tone=RED):
    """52 x 60"""
    x, y = polar(16, minutes * 6 - 90)
    return (rect(-7, -30, 14, 6, tone.edge, 3) + rect(-3, -26, 6, 8, tone.edge) + line("M17-16l4-4", tone.edge, 6)
            + at(0, 4, circle(0, 0, 25, tone.face) + circle(0, 0, 19.5, WHITE)
                 + path(f"M0 0{arc_path(16, -90, minutes * 6 - 90).replace('M', 'L')}z", tone.light)
                 + line(f"M0 0L{x * .85} {y * .85}", INK, 3.5) + circle(0, 0, 3.5, INK)))


def gift(tone=RED):
    """56 x 58"""
    return (both_sides(line("M0-14C6-34 26-24 12-15z", YELLOW.edge, 5)) + rect(-22, -4, 44, 32, tone.face, 5)
            + rect(-22, -4, 44, 7, tone.edge) + rect(-27, -14, 54, 13, tone.light, 4)
            + rect(-5, -14, 10, 42, YELLOW.face))


def envelope():
    """60 x 44"""
    return (rect(-30, -21, 60, 43, CREAM.edge, 6) + rect(-30, -22, 60, 41, CREAM.light, 6)
            + line("M-26-17L0 3L26-17", CREAM.edge, 3) + at(0, 3, icon("heart", 19, RED.face)))


def book():
    """68 x 50, open"""
    page = (path("M0-14q14-10 29-6v36q-15-4-29 5z", CREAM.light)
            + line("M7-8q8-4 16-3M7 0q8-4 16-3M7 8q8-4 16-3", CREAM.edge, 2.4))
    return rect(-34, -16, 68, 40, VIOLET.edge, 5) + both_sides(page) + line("M0-13v33", CREAM.edge, 2)


def bulb():
    """40 x 58"""
    return (path("M-9 14C-9 4-19 2-19-10a19 19 0 0 1 38 0C19 2 9 4 9 14z", YELLOW.face)
            + line("M-11-12q1-8 9-10", WHITE, 3.5) + line("M-5-2l5 5l5-5M0 3v11", YELLOW.edge, 2.5)
            + rect(-5, 20, 10, 9, INK, 4) + rect(-10, 14, 20, 11, "#9fb0ad", 4))


def balloon(tone):
    """80 x 190. The centre of the balloon is at the origin, and its string ends at y = 140."""
    return (line("M0 52q-14 22 0 44t-2 42", WHITE, 2.2) + path("M0 44l-6 10h12z", tone.edge, rounding=3)
            + path("M0 48C-22 42-38 16-38-6a38 42 0 0 1 76 0C38 16 22 42 0 48z",
                   gradient(tone.light, tone.face, tone.face, tone.edge))
            + line("M-26-12q2-16 14-23", WHITE, 6, opacity=.6))


def drop(colour=BLUE.light):
    """12 x 18"""
    return path("M0-9Q6 0 6 3a6 6 0 0 1-12 0Q-6 0 0-9z", colour)


def rays(radius, count=12, colour=YELLOW.light, turn=0):
    """Rays of light from the origin, which fade out. Use `turn` to rotate them: at() would give them hard ends."""
    corners = (polar(radius * 1.1, turn + 360 * (index + side) / count) for index in range(count)
               for side in (-.25, .25))
    points = [f"{x} {y}" for x, y in corners]
    beams = "".join(f"M0 0L{first}L{second}z" for first, second in zip(points[::2], points[1::2]))
    return (clipped(path(beams, INK), circle(0, 0, radius, radial_gradient((colour, .95), (colour, .6), (colour, 0))))
            + circle(0, 0, radius * .6, radial_gradient((colour, .8), (colour, 0))))


def confetti(width, height, count, seed=1):
    """Confetti in a rectangle whose top left corner is the origin."""
    chance = random.Random(seed)
    colours = [YELLOW.face, PINK.face, BLUE.light, GREEN.light, ORANGE.face, WHITE]
    result = ""
    for index in range(count):
        colour = colours[index % len(colours)]
        piece = chance.choice((rect(-5, -2.5, 10, 5, colour, 2), circle(0, 0, 3.5, colour),
                               line("M-6 0q3-5 6 0t6 0", colour, 3)))
        x = 8 + (width - 16) * (index + chance.random()) / count
        result += at(x, chance.uniform(8, height - 8), piece, turn=chance.uniform(0, 180))
    return result


def cloud():
    """196 x 110"""
    outline = "M-66 44a30 30 0 0 1-2-60a44 44 0 0 1 80-18a34 34 0 0 1 52 22a28 28 0 0 1 4 56z"
    return (path(outline, WHITE)
            + clipped(path(outline, INK), path("M-100 20q30 18 62 8q34 12 66 0q36 8 72-12v40h-200z", "#d3f1f5")))


def fifty_fifty():
    """56 x 56"""
    return (circle(0, 0, 27, WHITE) + path("M0-24a24 24 0 0 0 0 48z", VIOLET.face)
            + path("M0-24a24 24 0 0 1 0 48z", ORANGE.face) + line("M0-25v50", WHITE, 2) + text("50", 18, WHITE, -12)
            + text("50", 18, WHITE, 12))


def second_chance():
    """56 x 56"""
    return (circle(0, 0, 27, WHITE) + circle(0, 0, 24, BLUE.face) + icon("replay", 41)
            + text("2", 21, YELLOW.face, -1, 1))


def poll():
    """56 x 56"""
    bars = "".join(rect(x, 13 - height, 8, height, colour, 2.5)
                   for x, height, colour in ((-15, 15, WHITE), (-4, 29, YELLOW.face), (7, 20, WHITE)))
    return circle(0, 0, 27, WHITE) + circle(0, 0, 24, mix(GREEN.face, GREEN.edge, .3)) + bars


def rosette(radius, tone):
    """A disc with a wavy border."""
    def scallops(colour):
        return around(12, circle(radius * .76, 0, radius * .22, colour)) + circle(0, 0, radius * .8, colour)
    return at(0, radius * .03, scallops(tone.edge)) + at(0, -radius * .03, scallops(tone.face), scale=.98)
