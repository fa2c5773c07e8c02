"""Icons of one colour. Each is centred on the origin, in a box of 48 x 48 points."""
from .palette import INK, WHITE
from .svg import at, element, line, circle_path, square, star_path

BOX = 48


def _gear():
    teeth = "".join(f"M{x} {y}L{1.3 * x} {1.3 * y}" for x, y in
                    ((0, 14), (0, -14), (14, 0), (-14, 0), (10, 10), (-10, 10), (10, -10), (-10, -10)))
    return circle_path(0, 0, 15) + circle_path(0, 0, 8), teeth, 8


_SPEAKER = "M-20-6h8L-1-16v32L-12 6h-8z"
_PERSON = circle_path(0, -10, 9) + "M-16 19q0-14 16-14t16 14z"
_SHACKLE = "M-9-3v-7a9 9 0 0 1 18 0v7"

# Each icon has a path to fill (inner outlines are holes), a path to draw as a line, and the width of that line.
ICONS = {
    "add_person": (circle_path(-7, -9, 8) + "M-21 18q0-13 14-13t14 13z", "M15-10V4M8-3h14", 4.5),
    "back": ("", "M17 0H-16M-3-14L-17 0L-3 14", 7.5),
    "bell": ("M-17 12q6-6 6-19a11 11 0 0 1 22 0q0 13 6 19z", "M-4 19h8M0-21v2", 5),
    "chat": ("M-12-17h24q9 0 9 9V3q0 9-9 9H0l-11 8v-8q-10 0-10-9V-8q0-9 9-9z"
             + "".join(circle_path(x, -2.5, 4) for x in (-10, 0, 10)), "", 0),
    "check": ("", "M-16 1l11 11L16-13", 9),
    "clock": ("", circle_path(0, 0, 19) + "M0-10V1l8 5", 5),
    "cross": ("", "M-13-13l26 26M13-13l-26 26", 9),
    "exclaim": (circle_path(0, 16, 3.5), "M0-16V3", 9),
    "exit": ("", "M2-18h-20v36h20M-4 0h24M12-9l9 9l-9 9", 5.5),
    "eye": ("M-22 0Q-12-14 0-14T22 0Q12 14 0 14T-22 0z" + circle_path(0, 0, 10) + circle_path(0, 0, 3.5), "", 0),
    "friends": (circle_path(-8, -9, 7.5) + "M-22 17q0-13 14-13t14 13z" + circle_path(12, -6, 5.5)
                + "M12 17q0-7-3-12q13-1 13 12z", "", 0),
    "gear": _gear(),
    "globe": ("", circle_path(0, 0, 19) + "M0-19q-17 19 0 38q17-19 0-38M-19 0h38", 4),
    "heart": ("M0 19C-30 0-21-18-10-18q7 0 10 8q3-8 10-8C21-18 30 0 0 19z", "", 0),
    "home": ("M-14 0L0-12L14 0v18H6V5H-6v13h-8z", "M-21-2L0-20L21-2", 5),
    "info": (circle_path(0, -15, 3.5), "M-4-2h4v18M-6 17h12", 7),
    "key": ("", circle_path(-11, 0, 9) + "M-2 0h23v9M12 0v7", 5.5),
    "left": ("", "M7-16L-9 0L7 16", 9),
    "list": ("".join(circle_path(-17, y, 2) for y in (-13, 0, 13)), "M-6-13h24M-6 0h24M-6 13h16", 6),
    "lock": ("M-15-2h30v21h-30z" + circle_path(0, 8, 5), _SHACKLE, 5.5),
    "mail": ("M-20-14h40L0 1zM-20-6L0 9L20-6v21h-40z", "", 0),
    "medal": (circle_path(0, -7, 14) + circle_path(0, -7, 9) + circle_path(0, -7, 3.5)
              + "M-9 10l-4 11l6-2l3 3l1-10zM9 10l4 11l-6-2l-3 3l-1-10z", "", 0),
    "mute": (_SPEAKER, "M9-6l12 12M21-6L9 6", 4.5),
    "nearby": (circle_path(0, 0, 3.5), "M-9-8q-6 8 0 16M9-8q6 8 0 16M-16-15q-11 15 0 30M16-15q11 15 0 30", 4.5),
    "pencil": ("M-18 18l2-10L4-12l8 8L-8 16zM9-17l3-3l8 8l-3 3z", "", 0),
    "person": (_PERSON, "", 0),
    "play": ("M-11-17L18 0L-11 17z", "", 0),
    "plus": ("", "M-14 0h28M0-14v28", 9),
    "podium": ("M-21 3h10v16h-10zM-5-4H5v23H-5zM11 8h10v11H11z" + circle_path(0, -15, 4.5), "", 0),
    "replay": ("M8-7h12v-12z", "M15-10A18 18 0 1 0 17 6", 6),
    "right": ("", "M-7-16L9 0L-7 16", 9),
    "search": ("", circle_path(-4, -4, 13) + "M7 7l12 12", 6),
    "send": ("M21-18L-21 0l11 5L14-11L-4 9v10l6-7l10 5z", "", 0),
    "share": (circle_path(13, -14, 6) + circle_path(-13, 0, 6) + circle_path(13, 14, 6), "M13-14L-13 0L13 14", 4.5),
    "smile": (circle_path(0, 0, 20) + circle_path(-7, -6, 4.5) + circle_path(7, -6, 4.5)
              + "M-12 3h24a12 12 0 0 1-24 0z", "", 0),
    "sound": (_SPEAKER, "M7-7q5 7 0 14M14-14q11 14 0 28", 4.5),
    "star": (star_path(21, 10), "", 0),
    "trophy": ("M-11-18h22v12a11 11 0 0 1-22 0zM-9 16h18v3H-9z",
               "M0 5v11M-12-14h-8q0 13 10 14M12-14h8q0 13-10 14", 4.5),
    "undo": ("", "M-8-17L-18-7L-8 3M-16-7H5a12 12 0 0 1 0 24H-6", 6.5),
    "unlimited": ("", "M0 0C-8-14-21-10-21 0S-8 14 0 0S21-10 21 0S8 14 0 0", 5.5),
    "video": ("M-16-15h32q4 0 4 4v22q0 4-4 4h-32q-4 0-4-4v-22q0-4 4-4zM-7-10v20L11 0z", "", 0),
}


def _strokes(name, colour, thicker=0):
    filled, drawn, width = ICONS[name]
    result = (element("path", d=filled, fill=colour, fill_rule="evenodd", stroke=colour, stroke_width=3 + thicker)
              if filled else "")
    return result + (line(drawn, colour, width + thicker) if drawn else "")


def icon(name, size=BOX, colour=WHITE, shadow=None):
    """An icon centred on the origin. On a button, use the colour of the button's edge for the shadow."""
    under = at(0, 3, _strokes(name, shadow)) if shadow else ""
    return at(0, 0, under + _strokes(name, colour), scale=size / BOX)


def sticker(name, size=BOX, colour=WHITE, outline=INK):
    """An icon with an outline, which is visible on all backgrounds."""
    return at(0, 0, _strokes(name, outline, thicker=7) + _strokes(name, colour), scale=size / (BOX + 7))


def glyph(name, side, colour=WHITE):
    """A picture that contains only an icon."""
    return square(side, icon(name, side - 2, colour))
