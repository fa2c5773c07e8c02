"""The pictures that the practice server sends, such as portraits, categories and products, but not its questions."""
from kit import *
from store import almonds, broccoli, carrot, power_ups, spinach


def add_server_picture(name, picture):
    add(name, picture, PRACTICE)


# Portraits
def robot_eyes(kind, shine):
    if kind == "visor":
        return rect(-22, -10, 44, 13, shine, 6.5) + circle(9, -3.5, 4, INK)
    if kind == "one":
        return circle(0, -5, 12, WHITE) + circle(1, -5, 7, INK) + circle(3.5, -7.5, 2.2, WHITE)
    if kind == "happy":
        return both_sides(line("M7 -1q6 -11 12 0", shine, 4.5))
    return both_sides(circle(13, -4, 7.5, shine) + circle(13, -4, 3.2, INK))


def robot_top(kind, tone):
    if kind == "horns":
        return both_sides(line("M17 -34l9 -15", tone.edge, 4) + circle(26, -49, 5, YELLOW.face))
    if kind == "dome":
        return circle(0, -35, 14, RED.face) + circle(-4, -42, 3.5, RED.light)
    return line("M0 -34v-15", tone.edge, 4) + circle(0, -50, 6.5, RED.face)


def robot(tone, background, eyes, top, roundness):
    shine = BLUE.light if tone in (YELLOW, GOLD, ORANGE) else YELLOW.face
    body = rect(-40, 42, 80, 50, tone.face, 20) + rect(-11, 28, 22, 17, tone.edge, 4)
    ears = both_sides(rect(34, -13, 12, 26, tone.edge, 5))
    head = rect(-38, -32, 76, 68, tone.edge, roundness) + rect(-38, -35, 76, 66, tone.face, roundness)
    screen = rect(-29, -22, 58, 44, INK, min(roundness - 4, 18)) + robot_eyes(eyes, shine) \
        + line("M-8 11q8 7 16 0", shine, 3.5)
    figure = body + robot_top(top, tone) + ears + head + screen
    return Picture(128, 128, rect(0, 0, 128, 128, mix(background.light, WHITE, .35))).holding(figure, dy=4)


ROBOTS = {
    "pixel": (PINK, BLUE, "round", "aerial", 16), "bolt": (YELLOW, VIOLET, "visor", "horns", 24),
    "sprocket": (GREEN, YELLOW, "one", "aerial", 32), "gizmo": (BLUE, ORANGE, "happy", "horns", 18),
    "widget": (ORANGE, GREEN, "round", "dome", 28), "rivet": (GREY, RED, "visor", "aerial", 12),
    "dynamo": (RED, BLUE, "one", "horns", 20), "servo": (VIOLET, GREEN, "happy", "aerial", 30),
    "tinker": (BROWN, YELLOW, "round", "horns", 14), "piston": (TEAL, PINK, "visor", "dome", 22),
    "nimbus": (CREAM, BLUE, "happy", "dome", 32), "quark": (GOLD, VIOLET, "one", "dome", 14),
}
for name, looks in ROBOTS.items():
    add_server_picture(f"robot_{name}", robot(*looks))
for number in range(4):
    add_server_picture(f"person_{number}", face(PEOPLE[number]))


# Categories
def flask():
    return path("M-5 -17h10v11l12 20q1 4 -3 4h-28q-4 0 -3 -4l12 -20z", WHITE) + line("M-8 -17h16", WHITE, 4) \
        + path("M-8 5h16l6 10h-28z", GREEN.face)


def leaf():
    return path("M-14 14q-6 -30 30 -30q2 34 -30 30z", WHITE) + line("M-18 18l22 -22", WHITE, 3.5) \
        + line("M-10 10l15 -15", GREEN.face, 2.5)


def paint_box():
    blobs = ((-9, -4, RED), (-2, -11, YELLOW), (8, -8, BLUE), (-7, 7, GREEN))
    return path("M0 -18a19 18 0 1 0 0 36q6 0 4 -7t6 -6q9 1 9 -6q0 -17 -19 -17z", WHITE) \
        + "".join(circle(x, y, 3.6, tone.face) for x, y, tone in blobs)


def apple():
    return both_sides(ellipse(6, 4, 11, 14, WHITE)) + line("M0 -8q0 -7 -3 -10", WHITE, 3) \
        + path("M2 -12q2 -9 11 -7q-1 8 -11 7z", WHITE)


def notes():
    return ellipse(-11, 12, 7, 5.5, WHITE) + ellipse(9, 8, 7, 5.5, WHITE) \
        + line("M-6 11v-24l20 -4v24M-6 -9l20 -4", WHITE, 4)


def temple():
    return path("M-18 -8l18 -10l18 10z", WHITE, 2) + line("M-12 -2v12M0 -2v12M12 -2v12", WHITE, 5) \
        + line("M-17 16h34", WHITE, 4)


CATEGORIES = {
    "geography": (BLUE, icon("globe", 40)), "history": (BROWN, temple()), "science": (VIOLET, flask()),
    "nature": (GREEN, leaf()), "sport": (ORANGE, icon("medal", 40)), "arts": (PINK, paint_box()),
    "food": (RED, apple()),
    "music": (TEAL, notes()), "words": (GOLD, text("Aa", 28, WHITE)), "other": (TEAL, at(0, 0, bulb(), scale=.7)),
    "space": (NIGHT, circle(0, 0, 12, YELLOW.face)
              + at(0, 0, line("M-11 -5C-32 2 -20 7 0 6S32 -2 11 -6", WHITE, 3), turn=-20)),
}
for name, (tone, sign) in CATEGORIES.items():
    add_server_picture(f"category_{name}", badge(62, tone).holding(sign, dy=-2))


# Products and achievements
def ticket():
    stub = path("M-36 -22h72v14a8 8 0 0 0 0 16v14h-72v-14a8 8 0 0 0 0 -16z", GOLD.face, 4)
    return at(0, 0, stub + path(star_path(15, 7), WHITE, 2), turn=-14)


PRODUCTS = {
    "coins": (coin(), 1.7), "energy": (bolt(), 1.7), "carrot": (carrot(), 1), "almond": (almonds(), 1),
    "spinach": (spinach(), 1), "broccoli": (broccoli(), 1), "pack": (power_ups(), .9), "fifty": (fifty_fifty(), 1.5),
    "chance": (second_chance(), 1.5), "poll": (poll(), 1.5), "ticket": (ticket(), 1.1),
}
for name, (drawing, scale) in PRODUCTS.items():
    add_server_picture(f"product_{name}", square(96, drawing, scale=scale))

for name, tone, drawing in (("first_win", VIOLET, trophy()), ("hat_trick", RED, crown()),
                            ("regular", BLUE, stopwatch()),
                            ("know_it_all", TEAL, bulb())):
    background = Picture(128, 128, rect(0, 0, 128, 128, radial_gradient(tone.light, tone.face)))
    add_server_picture(f"achievement_{name}", background.holding(drawing, scale=1.3))


# Buttons and pages
def poster(width, height, tone, drawing):
    return plate(width, height, gradient(tone.face, tone.edge), 14).holding(
        clipped(rect(-width / 2, -height / 2, width, height, INK, 14), drawing))


add_server_picture("button_tournament", poster(412, 98, VIOLET, at(-138, 0, rays(110) + at(0, 0, trophy(), scale=1.25))
                                               + text("THE OPEN", 38, WHITE, 50, -13)
                                               + text("WIN 1,000 COINS", 23, YELLOW.face, 50, 24)))
add_server_picture("button_surprises", badge(88, PINK, border=PAPER).holding(gift(VIOLET), dy=-4, scale=.9))
add_server_picture("promotion",
                   poster(540, 240, ORANGE, at(-160, 0, rays(220) + at(0, 10, owl("happy", wings=(140, 140)), scale=.9))
                          + at(100, -30, lettering("NEW HERE?", 46, shadow=ORANGE.edge))
                          + text("Tap to read the rules", 26, WHITE, 100, 32)))
add_server_picture("page_cup", square(192, rays(96) + at(0, 0, trophy(), scale=2.4)))
add_server_picture("page_gift", square(192, rays(96) + at(0, 0, gift(VIOLET), scale=2.4)))
add_server_picture("page_owl", square(192, owl_head(), scale=1.5))
