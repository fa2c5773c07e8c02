"""The owl, centred on the origin. It is 130 points wide with folded wings, and reaches from y = -76 to 78."""
from .palette import CREAM, GOLD, INK, ORANGE, PINK, RED, VIOLET, WHITE, YELLOW
from .svg import at, both_sides, circle, clipped, ellipse, gradient, line, path

_BODY = "M-52-72l26 14q26-9 52 0l26-14q6 26 6 70c0 46-26 68-58 68s-58-22-58-68q0-44 6-70z"
_ANGRY_LID = "M-24-24h48V-18L-24-1z"
_SHUT = {
    "happy": "M-11 5q11-18 22 0",
    "shut": "M-11-1q11 13 22 0",
    "squeezed": "M9-9L-9 0L9 8"
}


def _eye(mood, look, tone):
    """The eye on the right side of the picture."""
    white = circle(0, 0, 22, WHITE)
    if mood in _SHUT:
        inner = line(_SHUT[mood], INK, 5.5)
    else:
        inner = at(look[0] - 2, look[1] + 1, circle(0, 0, 11, INK) + circle(-3.3, -4.18, 3.74, WHITE))
    if mood == "angry":
        inner += clipped(white, path(_ANGRY_LID, tone.edge))
    return white + inner + circle(0, 0, 22, "none", stroke=YELLOW.face, stroke_width=5)


def _beak(beak_open):
    if not beak_open:
        return path("M-8-3h16L0 11z", ORANGE.face, rounding=5)
    depth = 10 + 14 * beak_open
    return (path(f"M-11 0h22Q10 {depth} 0 {depth}T-11 0z", "#7a1a2b", stroke=ORANGE.edge, stroke_width=4)
            + ellipse(0, depth - 5, 5, 3.2, RED.light) + path("M-11-3h22L0 5z", ORANGE.face, rounding=5))


def owl_face(eyes="open", look=(0, 0), beak_open=0, tone=VIOLET):
    """The eyes and the beak.

    `eyes` is open, angry, happy, shut or squeezed, or a pair of these for the left and the right eye. `look` moves the
    pupils, and `beak_open` goes from 0 to 1.
    """
    left, right = (eyes, eyes) if isinstance(eyes, str) else eyes
    return (both_sides(ellipse(41, 7, 8, 5, PINK.face, opacity=.55))
            + at(-24, -22, _eye(left, (-look[0], look[1]), tone), mirrored=True) + at(24, -22, _eye(right, look, tone))
            + _beak(beak_open))


def owl_wing(raised, tone=VIOLET):
    """The wing on the right side of the picture. At 0 degrees it hangs down, at 150 degrees it is raised."""
    feathers = path("M-10-4C4-12 20 6 17 34q-1 12-7 18q-4-2-6-8q-3 3-7 2q-3-4-3-9C-16 28-18 8-10-4z", tone.edge)
    return at(50, 0, feathers, turn=-raised, scale=1.12)


def owl(eyes="open", look=(0, 0), beak_open=0, wings=(8, 8), step=0, tone=VIOLET):
    """The whole owl. `wings` has the angles of the left and the right wing. `step` (-1 to 1) lifts one of the feet."""
    foot = line("M0-12V0M-7 3L0-2L7 3M0 0v4", ORANGE.face, 7)
    feet = at(-20, 70 - 9 * max(step, 0), foot) + at(20, 70 + 9 * min(step, 0), foot)
    belly = ellipse(0, 37, 34, 26, CREAM.face) + line(
        "M-20 31q5 8 10 0M-5 31q5 8 10 0M10 31q5 8 10 0M-12 45q5 8 10 0M3 45q5 8 10 0", GOLD.face, 3)
    shading = gradient((tone.light, .55), (tone.face, 0), (tone.edge, .3))
    body = path(_BODY, tone.face, rounding=4) + path(_BODY, shading)
    ears = both_sides(path("M48-64l-13 8q9 3 15 11z", tone.edge, opacity=.5))
    return (feet + at(0, 0, owl_wing(wings[0], tone), mirrored=True) + owl_wing(wings[1], tone) + body + ears + belly
            + owl_face(eyes, look, beak_open, tone))


def owl_head(eyes="open", look=(0, 0), beak_open=0, tone=VIOLET):
    """Only the head, 120 x 112 points, centred on the origin."""
    outline = "M-50-70l24 13q26-9 52 0l24-13q9 26 9 52c0 36-26 56-59 56s-59-20-59-56q0-26 9-52z"
    shading = gradient((tone.light, .55), (tone.face, 0), (tone.edge, .4))
    head = path(outline, tone.face, rounding=4) + path(outline, shading)
    return at(0, 17, head + owl_face(eyes, look, beak_open, tone))
