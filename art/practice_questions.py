"""The pictures, sounds and films of the questions in practice/content/questions.txt."""
import math

import numpy as np

from kit import *
from kit import synth
from kit.catalog import FRAMES_PER_SECOND, add_film, add_sound

WIDTH, HEIGHT = 608, 300  # the game stretches the picture over the question board
SKY, SPACE = "#d9f4f0", "#16244a"


def add_picture(name, drawing, background=SKY):
    """Adds a picture whose drawing is in the upper part, because the question and the timer cover the rest."""
    add(name, plate(WIDTH, HEIGHT, background, 18).holding(drawing, dy=-42, scale=.72), PRACTICE)


def polygon_path(radius, count):
    return "M" + "L".join("{} {}".format(*polar(radius, 360 * index / count)) for index in range(count)) + "z"


# The advertisement is no question, but the game shows it like one.
add_picture("advertisement", at(-190, 20, owl("happy", wings=(140, 140)))
            + at(120, 0, lettering("OWL POST", 70, shadow=VIOLET.edge)), VIOLET.light)


# Flags are 360 x 240 points large, with the origin in their centre.
def plain_flag(colour):
    return rect(-180, -120, 360, 240, colour)


def flag(name, drawing):
    cloth = clipped(rect(-180, -120, 360, 240, INK, 8), drawing)
    add_picture(f"flag_{name}", rect(-180, -114, 360, 240, INK, 8, opacity=.2) + cloth)


flag("japan", plain_flag(WHITE) + circle(0, 0, 72, "#bc002d"))
flag("sweden", plain_flag("#006aa7") + rect(-68, -120, 46, 240, "#fecc00") + rect(-180, -24, 360, 48, "#fecc00"))
flag("jamaica", plain_flag("#009b3a") + both_sides(path("M0 0L180 -120V120z", "#000000"))
     + line("M-180 -120L180 120M-180 120L180 -120", "#fed100", 40))
flag("belgium", plain_flag("#fdda24") + rect(-180, -120, 120, 240, "#000000") + rect(60, -120, 120, 240, "#ef3340"))
flag("czechia", plain_flag(WHITE) + rect(-180, 0, 360, 120, "#d7141a") + path("M-180 -120L0 0L-180 120z", "#11457e"))
flag("vietnam", plain_flag("#da251d") + path(star_path(72, 27.5), "#ffff00"))


def atom(x, y, radius, tone, letter, ink):
    return circle(x, y + 5, radius, tone.edge) + circle(x, y, radius, tone.face) + text(letter, radius, ink, x, y)


def slice_of_pie(index):
    (x0, y0), (x1, y1) = polar(120, 45 * index - 90), polar(120, 45 * index - 45)
    fill = ORANGE.face if index in (0, 1, 4) else WHITE
    return path(f"M0 0L{x0} {y0}A120 120 0 0 1 {x1} {y1}z", fill, stroke=INK, stroke_width=5)


def ladybird():
    legs = both_sides(line("M60 -30l45 -25M70 20l48 0M60 65l42 32M14 -100q10 -26 34 -28", INK, 7))
    spots = both_sides(circle(40, -14, 14, INK) + circle(52, 38, 16, INK) + circle(26, 76, 12, INK)) \
        + circle(0, -46, 15, INK)
    head = circle(0, -66, 44, INK) + both_sides(circle(21, -88, 9, WHITE))
    return legs + head + ellipse(0, 24, 84, 92, "#e8312f") + line("M0 -66V114", INK, 5) + spots


def basketball():
    seams = line("M0 -118V118M-118 0H118", INK, 6) + both_sides(line("M82 -85q-62 85 0 170", INK, 6))
    fill = radial_gradient(ORANGE.light, ORANGE.face, ORANGE.edge)
    return circle(0, 0, 118, fill, stroke=INK, stroke_width=6) + seams


def die(pips):
    block = rect(-75, -67, 150, 150, GREY.face, 26) + rect(-75, -75, 150, 150, WHITE, 26)
    return block + "".join(circle(40 * x, 40 * y, 14, INK) for x, y in pips)


def grid_painting():
    fields = rect(-150, -125, 300, 250, WHITE) + rect(-70, -125, 220, 165, "#dd2a1b") \
        + rect(-150, 40, 80, 85, "#1a4ba0") \
        + rect(105, 85, 45, 40, "#fad201")
    bars = line("M-70 -125V125M-150 40H150M-150 -50H-70M105 40V125M105 85H150", "#111111", 10, stroke_linecap="butt")
    return rect(-160, -135, 320, 270, BROWN.face, 4) + fields + bars


def ionic_column():
    shaft = rect(-62, -50, 124, 200, CREAM.face) \
        + "".join(line(f"M{x} -8V145", CREAM.edge, 9) for x in range(-44, 45, 22))
    scroll = circle(88, -48, 43, CREAM.face) + line("M0 -74H88a28 28 0 1 1 -28 28a17 17 0 0 1 34 0a8 8 0 0 1 -16 0",
                                                    CREAM.edge, 7)
    return shaft + rect(-88, -91, 176, 62, CREAM.face) + both_sides(scroll) + rect(-108, -114, 216, 20, CREAM.light, 5)


def kiwi():
    flesh = circle(0, 0, 124, BROWN.face) + circle(0, 0, 116, radial_gradient("#e6f59a", "#9bd13c", "#6fb52a"))
    seeds = around(18, ellipse(0, -52, 3.5, 7, INK)) + at(0, 0, around(18, ellipse(0, -66, 3, 6, INK)), turn=10)
    return flesh + around(24, line("M0 -40V-100", "#d5ee8b", 2.5)) + ellipse(0, 0, 30, 34, "#fbfbdc") + seeds


def watermelon():
    def half(radius, colour):
        return path(f"M{-radius} 0a{radius} {radius} 0 0 0 {2 * radius} 0z", colour)

    seeds = "".join(at(*polar(radius, angle), ellipse(0, 0, 9, 5, INK), turn=angle)
                    for radius, angles in ((112, range(20, 180, 28)), (66, range(36, 170, 36))) for angle in angles)
    return at(0, -88, half(180, GREEN.edge) + half(166, "#e4f7cf") + half(152, RED.face) + seeds)


def piano():
    whites = "".join(rect(-210 + 42 * key, -100, 42, 200, ORANGE.face if key == 4 else WHITE, 5, stroke=INK,
                          stroke_width=3)
                     for key in range(10))
    return whites + "".join(rect(-223 + 42 * gap, -100, 26, 122, INK, 4) for gap in (1, 2, 3, 5, 6, 8, 9))


def far_stars():
    stars = "".join(circle(20 + index * 173 % (WIDTH - 40), 16 + index * index * 37 % 268, 1.4, WHITE, opacity=.5)
                    for index in range(36))
    return at(-WIDTH / 2, -HEIGHT / 2, stars)


def ringed_planet():
    def rings(sweep):
        return "".join(line(f"M{-wide} 0A{wide} {wide * .26} 0 0 {sweep} {wide} 0", colour, 15, stroke_linecap="butt")
                       for wide, colour in ((172, "#cdb48a"), (140, "#f0dfb8")))

    bands = "".join(rect(-90, y, 180, 14, "#d9a95c") for y in (-58, -20, 26))
    globe = circle(0, 0, 86, "#f2d091") + clipped(circle(0, 0, 86, INK), bands)
    return far_stars() + at(0, 0, rings(1) + globe + rings(0), turn=-16)


def dipper():
    stars = ((-190, -28), (-118, -66), (-62, -44), (12, -20), (44, 52), (160, 48), (176, -44))
    outline = "M" + "L".join(f"{x} {y}" for x, y in stars + (stars[3],))
    return far_stars() + line(outline, BLUE.light, 2.5, opacity=.55) + "".join(at(x, y, sparkle(17)) for x, y in stars)


def clock(hours, minutes):
    figures = "".join(text(str(hour), 24, INK, *polar(96, 30 * hour - 90)) for hour in range(1, 13))
    hands = at(0, 0, line("M0 0V-50", INK, 11), turn=30 * hours + minutes / 2) \
        + at(0, 0, line("M0 0V-78", INK, 6), turn=6 * minutes)
    return circle(0, 0, 132, RED.face) + circle(0, 0, 119, WHITE) + figures + hands + circle(0, 0, 9, RED.face)


add_picture("shape_hexagon", at(0, 6, path(polygon_path(128, 6), VIOLET.edge, 6))
            + at(0, -3, path(polygon_path(128, 6), VIOLET.face, 6)))
add_picture("molecule_water", both_sides(line("M0 -40L118 52", GREY.face, 20)) + atom(0, -40, 68, RED, "O", WHITE)
            + atom(-118, 52, 44, PAPER, "H", INK) + atom(118, 52, 44, PAPER, "H", INK))
add_picture("pie_three_eighths", "".join(slice_of_pie(index) for index in range(8)))
add_picture("ladybird", ladybird(), "#bdeeb0")
add_picture("ball_basketball", basketball())
add_picture("dice", at(-100, 0, die(((-1, -1), (1, 1))), turn=-10)
            + at(100, 0, die(((1, -1), (0, 0), (-1, 1))), turn=12), GREEN.edge)
add_picture("painting_grid", grid_painting())
add_picture("column_ionic", ionic_column(), BLUE.face)
add_picture("fruit_kiwi", kiwi(), CREAM.face)
add_picture("fruit_watermelon", watermelon(), CREAM.face)
add_picture("piano_c", piano())
add_picture("planet_rings", ringed_planet(), SPACE)
add_picture("stars_dipper", dipper(), SPACE)
add_picture("letter_pi", text("π", 300, VIOLET.face, y=-30), CREAM.face)
add_picture("clock", clock(2, 45))


# The game repeats the sound of a question, so each sound ends with a pause.
def add_question_sound(name, compose):
    add_sound(name, lambda: np.pad(compose(), (0, round(.8 * synth.RATE))), PRACTICE)


def morse(signs):
    unit = .11
    beeps, start = [], 0
    for sign in signs:
        length = {".": 1, "-": 3, " ": 1}[sign]
        if sign != " ":
            beeps.append((start * unit, synth.horn("E5", length * unit, brightness=.3)))
        start += length + 1
    return synth.mix(*beeps)


def cuckoo():
    call = synth.mix((0, synth.horn("G5", .17, brightness=.2)), (.3, synth.horn("E5", .34, brightness=.2)))
    return synth.with_reverb(synth.mix((0, call), (1.3, call), (2.6, call)), .25)


add_question_sound("morse_sos", lambda: morse("... --- ..."))
add_question_sound("cuckoo", cuckoo)
add_question_sound("tune_joy", lambda: synth.play(
    synth.pluck, "E4 . E4 . F4 . G4 . G4 . F4 . E4 . D4 . C4 . C4 . D4 . E4 . E4 . . D4 D4", .21, .7))
add_question_sound("tune_twinkle", lambda: synth.play(
    synth.bell, "C5 C5 G5 G5 A5 A5 G5 . F5 F5 E5 E5 D5 D5 C5", .42, .9))
add_question_sound("tune_jingle", lambda: synth.play(
    synth.marimba, "E5 . E5 . E5 . . . E5 . E5 . E5 . . . E5 . G5 . C5 . . D5 E5", .16, .6))


HOOTS = (.6, 1.5, 2, 3.4)  # seconds
HOOT_LENGTH = .36


def night_owl(time):
    since = min((time - hoot for hoot in HOOTS if time >= hoot), default=9)
    loud = max(0, math.sin(math.pi * since / HOOT_LENGTH)) if since < HOOT_LENGTH else 0
    eyes = "shut" if loud or 2.75 < time < 2.9 else "open"
    look = (-5, 0) if 2.5 < time < 3.2 else (0, 0)
    branch = line("M-300 172Q-60 150 300 186", BROWN.edge, 26) + line("M120 168Q190 120 214 70", BROWN.edge, 12)
    moon = circle(140, -150, 62, "#fff3c4") + circle(164, -166, 56, SPACE)
    words = lettering("HOO!", 30 + 26 * loud, shadow=VIOLET.edge) if loud else ""
    return (moon + branch + at(0, 12, owl(eyes, look, beak_open=loud, wings=(8 + 30 * loud, 8 + 30 * loud)), scale=2.1)
            + at(-150, -150, words, turn=-12))


def hooting():
    call = synth.horn("G4", HOOT_LENGTH, "E4", brightness=.12)
    return np.pad(synth.with_reverb(synth.mix(*((start, call) for start in HOOTS)), .3), (0, synth.RATE // 2))


def hooting_frames():
    sky = plate(480, 480, SPACE, 0).holding(far_stars())
    return [sky.holding(night_owl(frame / FRAMES_PER_SECOND)) for frame in range(66)]


# The picture with the same name is shown until the film starts.
add_picture("owl_hoots", far_stars() + at(0, 0, night_owl(0), scale=.75), SPACE)
add_film("owl_hoots", hooting_frames, hooting, PRACTICE)
