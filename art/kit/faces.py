"""Portraits of people, for avatars. Each fills a square of 126 points, and can also be shown as a circle."""
from typing import NamedTuple

from .palette import BLUE, CREAM, GOLD, GREEN, INK, NIGHT, ORANGE, PINK, RED, TEAL, VIOLET, WHITE, YELLOW, Tone, mix
from .svg import Picture, at, both_sides, circle, ellipse, line, path, polar, rect

SIDE = 126
PALE, FAIR, TAN, BRONZE, DARK, DEEP = "#ffe0c7", "#f6c79f", "#dfa271", "#bd7c4c", "#96603a", "#74462b"
JET, CHESTNUT, AUBURN, GINGER, BLOND, SILVER = "#26202b", "#4a2c1a", "#8a3f1f", "#e0661f", "#f2c14e", "#e3e6ea"

_LIPS = "#8c2f2f"
_PARTED_HAIR = "M-30-2q-2-38 32-36q30 2 28 36q-22-6-30-22q-8 16-30 22z"
_CROPPED_HAIR = "M-29-4q-3-34 29-34t29 34q-4-6-6-16q-23-7-46 0q-2 10-6 16z"


def _curls(colour, radius, size, angles):
    return "".join(circle(x, y - 6, size, colour) for x, y in (polar(radius, angle) for angle in angles))


def _hair(style, colour):
    """Returns the hair behind the head and the hair in front of it."""
    shade = mix(colour, "#000000", .22)
    parted, cropped = path(_PARTED_HAIR, colour), path(_CROPPED_HAIR, colour)
    skull = ellipse(0, -12, 28, 22, colour)
    return {
        "bald": (both_sides(circle(24, -11, 9, colour) + circle(26, -3, 7, colour)), ""),
        "cropped": (skull, cropped),
        "quiff": (skull,
                  path("M-29-2q-6-22 6-30q8-18 44-14q-2 6-5 9q17 10 13 35q-6-8-7-18q-22 6-44-1q-1 11-7 19z", colour)),
        "spiky": (skull,
                  path("M-29-3l-4-25l9 2l1-15l11 6l8-13l9 11l12-8l2 13l13 0l-3 29l-7-17h-44z", colour, rounding=2)),
        "mohawk": ("", path("M-27-3a27 31 0 0 1 54 0Q22-19 0-20T-27-3z", INK, opacity=.25)
                   + path("M-9-22l-4-20l7 3l5-14l6 13l8-5l-4 23q-9 4-18 0z", colour, rounding=3)),
        "curly": ("", _curls(colour, 26, 11, range(185, 360, 28))),
        "afro": (_curls(colour, 32, 15, range(150, 400, 24)) + circle(0, -8, 36, colour), cropped),
        "bob": (path("M-37 26q-8-66 37-66t37 66q-37 10-74 0z", shade),
                path("M-31-4q-3-35 31-35t31 35l-7-9h-48z", colour)),
        "long": (path("M-39 56q-8-96 39-96t39 96z", shade), parted),
        "waves": (_curls(shade, 31, 13, range(130, 420, 28)) + both_sides(circle(31, 32, 14, shade)), parted),
        "bun": (circle(0, -42, 14, shade), parted),
        "buns": (skull + both_sides(circle(29, -33, 15, shade)), cropped),
        "braids": (both_sides("".join(circle(31 + index, 12 + 11 * index, 8 - index * .6, shade)
                                      for index in range(4))), parted),
        "ponytail": (path("M16-34q34-10 30 26q-1 20 6 30q-26 0-24-34z", shade),
                     path("M-30 0q-3-38 30-38t29 32q-8-6-10-16q-18 16-42 10z", colour)),
        "cap": ("", path("M-30-13q0-30 30-30t30 30z", colour) + path("M-30-17h54q18 0 22 8h-76z", shade, rounding=2)
                + circle(0, -29, 5, WHITE)),
        "beanie": (circle(0, -47, 8, CREAM.face),
                   path("M-29-18q0-26 29-26t29 26z", colour) + rect(-32, -24, 64, 13, shade, 5)),
        "turban": ("", path("M-31-2q-10-44 31-46t31 46Q20-16 0-22Q-20-16-31-2z", colour)
                   + line("M0-22q10-14 20-18M0-22q-14-8-26-8M-8-28q6-12 14-17", shade, 2.5)),
        "scarf": (path("M-37 0q0-42 37-42t37 42q0 22-9 34q6 6 4 12q-32 20-64 0q-2-6 4-12q-9-12-9-34z", colour),
                  path("M-30 4q-4-38 30-38t30 38Q22-20 0-22T-30 4z", shade)),
    }[style]


def _accessory(name, hair):
    return {
        "glasses": (both_sides(circle(11.5, 1, 9, WHITE, fill_opacity=.12, stroke=INK, stroke_width=2.4))
                    + line("M-3 0h6", INK, 2.4)),
        "shades": (both_sides(path("M3-5h19v7q0 8-9 8T3 2z", INK, rounding=2)
                              + line("M8-1l4-1", WHITE, 1.6, opacity=.7))
                   + line("M-4-3h8", INK, 3)),
        "beard": path("M-28 2q0 38 28 38T28 2q-4 12-12 11Q0 6-16 13Q-24 14-28 2z", hair),
        "moustache": both_sides(path("M0 11q9-4 15 5q-9 3-15-2z", hair, rounding=2)),
        "freckles": both_sides("".join(circle(x, y, 1.1, AUBURN) for x, y in ((14, 9), (19, 8), (17, 12)))),
        "earrings": both_sides(circle(28, 15, 5, "none", stroke=YELLOW.face, stroke_width=2.5)),
        "headphones": line("M-32 0q-2-42 32-42T32 0", WHITE, 5) + both_sides(rect(26, -9, 12, 24, RED.face, 6)),
        "flower": at(22, -27, "".join(circle(*polar(6, angle), 4.5, WHITE) for angle in range(0, 360, 72))
                     + circle(0, 0, 3.5, GOLD.face)),
    }[name]


class Person(NamedTuple):
    skin: str
    style: str
    hair: str
    shirt: Tone
    background: str
    accessories: tuple = ()
    is_laughing: bool = True


def face(person):
    shade = mix(person.skin, "#a8481c", .26) if person.skin in (PALE, FAIR) else mix(person.skin, "#5a2a12", .26)
    behind, on_top = _hair(person.style, person.hair)
    neckline = "M-12 37q1 11 12 11t12-11"
    neck = path(neckline + "q-3-2-3-17h-18q0 15-3 17z", shade)
    body = ellipse(0, 68, 46, 31, person.shirt.face) + neck + line(neckline, person.shirt.edge, 4)
    head = ellipse(0, 0, 27, 31, person.skin)
    if person.style == "scarf":
        figure = body + behind + head
    else:
        figure = behind + body + both_sides(circle(27, 4, 6, shade)) + head
    beard_colour = JET if person.style == "turban" else person.hair
    beard = _accessory("beard", beard_colour) if "beard" in person.accessories else ""
    eye = ellipse(11, 1, 5.2, 4.7, WHITE) + ellipse(10.6, 1, 3.3, 3.9, "#1d2426") + circle(9.8, -.4, 1.1, WHITE)
    brow = line("M7-7.5q4-2.5 9 0", mix(person.skin, "#000000", .6), 2)
    cheek = ellipse(18, 11, 5, 3.2, RED.face, opacity=.22)
    features = both_sides(eye + brow) + line("M-2 8q2 2 4 0", shade, 2.2)
    mouth = (path("M-8 16h16q-1 9-8 9t-8-9z", _LIPS, rounding=1) + path("M-7.4 16h14.8l-1.2 4h-12.4z", WHITE)
             if person.is_laughing else line("M-7 18q7 6 14 0", _LIPS, 2.6))
    accessories = "".join(_accessory(name, person.hair) for name in person.accessories if name != "beard")
    portrait = figure + both_sides(cheek) + beard + features + mouth + on_top + accessories
    background = rect(0, 0, SIDE, SIDE, person.background) + circle(SIDE / 2, SIDE / 2, 50, WHITE, opacity=.2)
    return Picture(SIDE, SIDE, background).holding(portrait, dy=1, scale=1.06)


def silhouette(background="#bfe6e2", figure="#6db5ae"):
    """The picture of a player who has none."""
    somebody = circle(0, -11, 25, figure) + ellipse(0, 58, 45, 38, figure)
    return Picture(SIDE, SIDE, rect(0, 0, SIDE, SIDE, background)).holding(somebody)


_SKY, _ROSE, _LIME, _SUN = "#7fd8ff", "#ffb3c1", "#b6f0a0", "#ffe270"
_LILAC, _MINT, _PEACH = "#d5b3f5", "#8fe8d8", "#ffc48f"
PEOPLE = (
    Person(TAN, "bob", CHESTNUT, NIGHT, _SKY),
    Person(FAIR, "quiff", AUBURN, BLUE, _SUN),
    Person(DARK, "afro", JET, YELLOW, _ROSE, ("earrings",)),
    Person(PALE, "braids", GINGER, GREEN, _LILAC, ("freckles",)),
    Person(BRONZE, "turban", BLUE.edge, CREAM, _PEACH, ("beard",)),
    Person(FAIR, "long", JET, RED, _MINT, is_laughing=False),
    Person(DEEP, "cropped", JET, ORANGE, _SKY, ("glasses",)),
    Person(PALE, "bun", SILVER, VIOLET, _LIME, ("glasses",), is_laughing=False),
    Person(TAN, "cap", RED.face, TEAL, _SUN),
    Person(BRONZE, "scarf", VIOLET.face, GOLD, _MINT, is_laughing=False),
    Person(PALE, "spiky", BLOND, RED, _SKY, ("shades",)),
    Person(DARK, "buns", CHESTNUT, PINK, _SUN),
    Person(FAIR, "bald", SILVER, TEAL, _LILAC, ("moustache", "glasses"), is_laughing=False),
    Person(PALE, "ponytail", BLOND, BLUE, _ROSE),
    Person(BRONZE, "curly", JET, GREEN, _LILAC, ("headphones",)),
    Person(TAN, "waves", AUBURN, YELLOW, _MINT, ("flower",)),
    Person(FAIR, "cropped", GINGER, NIGHT, _LIME, ("beard",)),
    Person(TAN, "mohawk", PINK.edge, NIGHT, _SUN, ("earrings",), is_laughing=False),
    Person(DEEP, "beanie", GOLD.face, BLUE, _ROSE),
    Person(PALE, "bob", BLUE.face, ORANGE, _PEACH, ("glasses",)),
)
