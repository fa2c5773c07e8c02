"""The owl: beside the login, in an empty inbox, in its animations, and as emoticons."""
import math

from kit import *

EMOTICONS = Sheet("Emoji_Animations")


def snore():
    return "".join(text("z", size, WHITE, x, y) for x, y, size in ((68, -26, 22), (84, -46, 28), (102, -66, 34)))


add("yq_login_yarvel", centred(200, 170, at(-14, 6, owl(beak_open=.6, look=(5, 3), wings=(8, 105)))
                               + at(76, -34, bolt(), scale=1.3, turn=10)), LOBBY)
add("yarvel_no_alerts",  # the game writes its text into the speech bubble
    centred(480, 400, at(-24, 52, line("M-84 79H84", GOLD.edge, 10) + owl("shut") + snore(), scale=1.5)
            + at(101, -127, speech_bubble(264, 104, TEAL.face, TEAL.edge, tip=.22, radius=30).as_drawing())), LOBBY)


# Emoticons

def emoticon(drawing):
    return square(140, drawing)


def laughing(beak_open, turn, rise):
    tears = both_sides(at(50 + 8 * beak_open, -2 + 4 * beak_open, drop(), turn=-60)) if beak_open > .6 else ""
    return emoticon(at(0, -rise, owl_head("happy", beak_open=beak_open) + tears, turn=turn, scale=.88))


def crying(sob):
    streams = both_sides(line(f"M26 4v{34 + 10 * sob}", BLUE.light, 11) + line(f"M26 {10 + 14 * sob}v9", WHITE, 3)
                         + at(54 + 8 * sob, -6 + 20 * sob, drop(), turn=-70 + 40 * sob))
    return emoticon(at(0, 3 * sob - 2,
                       owl_head("squeezed", beak_open=.5 + .5 * sob) + streams, scale=(.88, .88 - .05 * sob)))


def glove():
    return (rect(-15, 14, 30, 15, WHITE, 5) + circle(0, 2, 25, RED.edge)
            + circle(0, -1, 24, RED.face) + ellipse(-18, 9, 10, 13, RED.face, stroke=RED.edge, stroke_width=2.5)
            + line("M-10-14q8-7 18-3", RED.light, 4))


def punching(reach, bang=0):
    burst = path(star_path(46 + 8 * bang, 33, 10), YELLOW.face, rounding=3) if bang else ""
    head = owl_head(("angry", "squeezed") if bang else "angry", beak_open=.3 * (reach > .5))
    fist = at(34 - 28 * reach, 34 - 22 * reach, burst + at(0, 0, glove(), scale=.7 + .7 * reach, turn=-20 * reach))
    return emoticon(at(-6 * reach, -4 - 8 * reach, head, scale=.84 - .1 * reach, turn=-10 * reach) + fist)


def raging(heat, turn):
    tone = Tone(*(mix(calm, hot, heat) for calm, hot in zip(VIOLET, RED)))
    puff = circle(0, 0, 8, GREY.light) + circle(8, -5, 7, GREY.light) + circle(1, -9, 6, GREY.light)
    steam = both_sides(at(46 + 5 * heat, -18 - 22 * heat, puff, scale=.4 + .65 * heat))
    return emoticon(at(0, 4, owl_head("angry", beak_open=heat, tone=tone), turn=turn, scale=.76 + .1 * heat) + steam)


add("yarvel_emoji_placeholder", disc(150, CREAM.light, border=YELLOW.face, border_width=5), EMOTICONS)
add_frames("yarvel_emoji_laugh", (laughing(*pose) for pose in ((.55, 0, 0), (.8, -5, 3), (1, -11, 6), (.9, 9, -1))),
           EMOTICONS)
add_frames("yarvel_emoji_cry", map(crying, (0, 1)), EMOTICONS)
add_frames("yarvel_emoji_punch", (punching(*pose) for pose in ((.1,), (-.15,), (.3,), (.7,), (1, .2), (1, 1))),
           EMOTICONS)
add_frames("yarvel_emoji_rage", (raging(*pose) for pose in ((.5, 0), (.7, -5), (.9, 5), (1, -3))), EMOTICONS)


# Long animations

def animation_frames(pose, count):
    """Returns the frames of an animation. `pose` draws one frame from a beat (-1 to 1) and the progress (0 to 1)."""
    return [centred(200, 170, pose(math.sin(4 * math.pi * frame / count), frame / count), dy=10, scale=.82)
            for frame in range(count)]


def greeting(beat, progress):
    eyes = "shut" if .7 < progress < .8 else "open"
    return at(0, -4 * abs(beat), owl(eyes, beak_open=.5, wings=(10, 112 + 28 * beat), step=beat), turn=3 * beat)


def cheering(beat, progress):
    return at(0, -26 * abs(beat),
              owl("happy", beak_open=.6 + .4 * abs(beat), wings=(70 + 65 * abs(beat),) * 2), turn=7 * beat)


def weeping(beat, progress):
    fall = 2 * progress % 1
    tears = both_sides(at(44 + 40 * fall, -12 + 80 * fall ** 2, drop(), turn=-70 + 60 * fall)
                       + line("M26-8v34", BLUE.light, 9))
    return at(0, 2 * beat,
              owl("squeezed", beak_open=.7 + .3 * beat, wings=(14 + 8 * beat,) * 2) + tears, scale=(1, 1 - .03 * beat))


add_frames("yarvel_login", animation_frames(greeting, 21), Sheet("Yarvel_Character_MainScreen", density=1))
# The owl laughs after a lost game.
add_frames("yarvel_laugh", animation_frames(cheering, 18), Sheet("Yarvel_Character_Loss", density=1))
add_frames("yarvel_cry", animation_frames(weeping, 10), Sheet("Yarvel_Character_Win", density=1))
