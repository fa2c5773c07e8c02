"""The background of the lobby and the game: the town and the clouds, as strips that the game repeats without a seam."""
from kit import *

WIDTH = 640
GROUND = 170  # the height of the part of the town that the road hides
LIT, UNLIT = "#ffe9a0", "#1f6663"


def repeating_strip(height, drawing, times=1):
    """A strip in which everything that crosses the right edge continues at the left edge."""
    return Picture(times * WIDTH, height, "".join(at(x * WIDTH, 0, drawing) for x in range(-1, times + 1)))


def windows(x, y, columns, rows):
    return "".join(rect(x + 21 * column, y + 29 * row, 12, 17, UNLIT if (x + column * 2 + row * 3) % 5 == 0 else LIT, 3)
                   for column in range(columns) for row in range(rows))


def house(x, columns, rows, roof, colour):
    """A house with its ground floor at y = 0. The wall continues below that, behind the road."""
    width, top = 21 * columns + 19, -(29 * rows + 46)
    middle, dark = x + width / 2, mix(colour, INK, .45)
    roofs = {
        "gable": (rect(x + width - 24, top - 34, 11, 30, dark, 2)
                  + path(f"M{x - 3} {top}L{middle} {top - 36}L{x + width + 3} {top}z", dark, rounding=6)),
        "flat": rect(x + 12, top - 16, 24, 16, colour, 3) + rect(x - 4, top - 5, width + 8, 9, dark, 4),
        "dome": (line(f"M{middle} {top - 36}v-20", dark, 3)
                 + path(f"M{middle} {top - 57}l16 5l-16 5z", ORANGE.face, rounding=2)
                 + path(f"M{x + 4} {top}a{width / 2 - 4} 38 0 0 1 {width - 8} 0z", dark)
                 + rect(x - 3, top - 3, width + 6, 7, dark, 3)),
        "clock": (rect(x, top - 44, width, 46, colour)
                  + path(f"M{x - 2} {top - 44}L{middle} {top - 78}L{x + width + 2} {top - 44}z", dark, rounding=5)
                  + circle(middle, top - 16, 16, CREAM.face) + line(f"M{middle} {top - 26}v10l7 4", INK, 3)),
    }
    door = rect(middle - 9, -26, 18, 40, dark, 8)
    return rect(x, top, width, GROUND - top, colour) + roofs[roof] + windows(x + 14, top + 14, columns, rows) + door


def tree(x, size):
    return at(x, 0, rect(-3, -30, 6, 60, TEAL.edge) + circle(0, -46, 21, "#2f9e6c") + circle(-13, -32, 14, "#2f9e6c")
              + circle(13, -32, 14, "#2f9e6c") + circle(-5, -51, 10, "#4dbb80"), scale=size)


def near_town():
    pale = mix(TEAL.face, TEAL.light, .4)
    houses = (house(6, 3, 1, "flat", TEAL.face) + house(98, 3, 2, "gable", pale) + house(214, 4, 1, "flat", TEAL.face)
              + house(352, 2, 2, "clock", pale) + house(422, 3, 2, "dome", TEAL.face) + house(538, 3, 1, "gable", pale))
    trees = tree(197, .9) + tree(335, 1.05) + tree(521, .8) + tree(634, .7)
    ground = rect(-1, -4, WIDTH + 2, GROUND + 12, TEAL.edge)
    return repeating_strip(370, at(0, 370 - GROUND - 7, ground + houses + trees))


def far_town():
    towers = ((0, 56, 150), (52, 62, 196), (110, 48, 124), (154, 70, 224), (220, 54, 140), (270, 72, 184),
              (338, 46, 146), (380, 60, 240), (436, 56, 128), (488, 64, 190), (548, 46, 156), (590, 54, 206))
    blocks = "".join(rect(x, -height, width, height + GROUND + 10, TEAL.light, 5) for x, width, height in towers)
    tops = (path("M158-222l31-28l31 28z", TEAL.light, rounding=6) + line("M410-240v-26", TEAL.light, 6)
            + circle(520, -188, 24, TEAL.light))
    lights = "".join(rect(x + 12, y - height, width - 24, 5, "#a8e6cf", 2.5) for x, width, height in towers
                     for y in (18, 34, 50))
    town = repeating_strip(450, at(0, 450 - GROUND, blocks + tops + lights))
    return town._replace(drawing=with_opacity(.42, town.drawing))


def cloud_bank(turn):
    """A cloud that is opaque almost up to its corners, because several of these must hide the whole screen."""
    puffs = [(*polar(158 + 8 * (index % 3), turn + 36 * index), 64 + 7 * (index * 2 % 3)) for index in range(10)]
    shade = "".join(circle(x, y, radius, "#c4e9f0") for x, y, radius in puffs)
    light = "".join(circle(x, y - 2, radius - 7, WHITE) for x, y, radius in puffs) + circle(0, 0, 170, WHITE)
    folds = line("M-110 30a40 40 0 0 0 66 18a46 46 0 0 0 70 4M10-70a34 34 0 0 0 56 14a30 30 0 0 0 44-4", "#e0f4f7", 8)
    return centred(500, 460, shade + light + at(0, 0, folds, turn=turn / 3 - 4), scale=(.98, .88))


add("house_middle_layer_1", near_town(), STARTUP)
add("house_middle_layer_2", far_town(), LOW_RES)
add("foreground", Picture(WIDTH, 40, rect(0, 0, WIDTH, 40, INK) + rect(0, 0, WIDTH, 7, YELLOW.face)), STARTUP)
# Two copies of this strip move across the screen, one behind the other. Together they must be wide enough for a tablet
# while one of them leaves the screen.
add("clouds", repeating_strip(330, at(70, 198, cloud(), opacity=.9) + at(330, 164, cloud(), scale=.45, opacity=.6)
                              + at(530, 276, cloud(), scale=.72, mirrored=True, opacity=.8), times=2), FILE)
add_frames("cloud", (cloud_bank(turn) for turn in (0, 13, 25)), LOW_RES)
