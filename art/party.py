"""The pictures of parties: the dialogs to join or create one, and the waiting room."""
import math

from common import EMBER
from kit import *

DARK_VIOLET = VIOLET._replace(face=VIOLET.edge, edge="#4e1580")


def divider(colour=WHITE):
    return plate(2, 34, colour, opacity=.55)


def bunting():
    colours = (PINK, YELLOW, BLUE, ORANGE, VIOLET)
    flags = "".join(at(16 + 32 * index, 12 + 30 * math.sin(math.pi * (index % 10 + .5) / 10),
                       path("M-11 0h22L0 26z", colours[index % 5].face, rounding=3),
                       turn=16 * math.cos(math.pi * (index % 10 + .5) / 10)) for index in range(20))
    return Picture(640, 130,
                   confetti(640, 130, 36) + at(0, 40, line("M0 11q160 62 320 0q160 62 320 0", WHITE, 2.5) + flags))


def waiting_room_panel():
    """The background of all white text in the waiting room."""
    return panel(VIOLET, 28, width=556, height=510).with_overlay(at(34, 20, confetti(460, 28, 11, 3), turn=90)
                                                                 + at(550, 20, confetti(460, 28, 11, 4), turn=90))


def party_option(tone, decoration):
    """The background of an option in the party menu: joining, creating or finding a party."""
    return panel(tone, 22, width=524, height=200).with_overlay(decoration)


def corner_balloons(first, second):
    return both_corners(at(-208, 124, balloon(first), scale=.5, turn=-12)
                        + at(-176, 140, balloon(second), scale=.38, turn=10))


def both_corners(drawing):
    return clipped(rect(0, 0, 524, 194, INK, 22), at(262, 0, both_sides(drawing)))


# The waiting room
add("party_dots", bunting(), PARTY)
add_frames("party_balloon_", (centred(84, 196, balloon(tone), dy=-46) for tone in (PINK, YELLOW, BLUE, ORANGE)), PARTY)
add("party_topbg", waiting_room_panel(), LOW_RES)
add("party_tray", panel(CREAM, 24), PARTY)
add("party_createpartybg", centred(340, 70, ribbon(340, 58, YELLOW).as_drawing(), dy=5), PARTY)
add("partycode_9patch",
    panel(ORANGE, 18, width=480, height=110).with_overlay(rect(150, 6, 180, 27, YELLOW.light, 14)), PARTY)
add("party_editicon", half_rounded(56, 54, YELLOW, 16).holding(icon("pencil", 30, DARK_VIOLET.edge)), PARTY)
add("party_namebox", half_rounded(60, 54, DARK_VIOLET, 16, round_left=False), PARTY)
add("partyname_box", recess(96, 54, DARK_VIOLET), PARTY)
add("party_addtime", button(96, 44, YELLOW), PARTY)
add("chatbtn",
    centred(84, 72, button(120, 72, ORANGE).as_drawing(), dx=-18).holding(icon("chat", 42, shadow=ORANGE.edge), dy=-3),
    PARTY)
add("party_checkbox", check_box(36, DARK_VIOLET.edge), FILE, PARTY)
add("checkbox_fill", checked_box(36, GREEN), FILE, PARTY)
add("party_nearbyicon", glyph("nearby", 34), PARTY)

for button_name, icon_name, line_name, tone, sign in (
        ("party_wappbtn", "party_wappicon", "party_wappline", GREEN, "chat"),
        ("party_sharebtn", "party_shareicon", "party_shareline", BLUE, "share"),
        ("party_startbtn", "party_starticon", "party_startline", ORANGE, "play"),
        ("pc_wappbtn", "pc_wappicon", "pc_wappline", GREEN, "chat"),
        ("pc_fbbtn", "pc_fbicon", "pc_fbline", BLUE, "friends")):
    add(button_name, button(96, 62, tone), PARTY)
    add(icon_name, glyph(sign, 34), PARTY)
    add(line_name, divider(), PARTY)
add("party_fbbtn", button(96, 62, BLUE), PARTY)
add("party_fbicon", glyph("friends", 36), PARTY)

# Joining, creating and finding
add("party_overlay", panel(CREAM, 30), PARTY)
add("party_joinbg", panel(YELLOW, 22), PARTY)
add("party_joineditbox", half_rounded(60, 50, PAPER, 14, round_left=False), PARTY)
add("party_join_icon", half_rounded(54, 50, BROWN, 14).holding(icon("key", 32)), PARTY)
add("party_joinbtn", button(96, 56, GREEN), PARTY)
add("party_joinicon", glyph("play", 36), PARTY)
add("party_joinline", divider(), PARTY)
add("party_createbg", party_option(EMBER, corner_balloons(PINK, YELLOW)), PARTY)
add("party_createbtn", button(96, 56, CREAM), PARTY)
add("party_createicon", square(36, icon("plus", 30, ORANGE.edge)), PARTY)
add("party_createline", divider(ORANGE.edge), PARTY)
add("party_nearbybg",
    party_option(VIOLET, both_corners("".join(circle(-262, 194, radius, WHITE, opacity=.09)
                                              for radius in (50, 90, 130)))), PARTY)
add("party_nearbybtn", button(96, 56, GREEN), PARTY)
add("party_nearbyline", divider(), PARTY)

# The party's name and code. The panel has black and white text.
add("pc_popupbg", panel(VIOLET._replace(face="#ae66e4"), 28, border=DARK_VIOLET), PARTY)
add("pc_crossbtb", icon_badge(54, RED, "cross", border=PAPER), PARTY)
add("pc_heading", panel_end(60, 38, DARK_VIOLET, 14, top=False), PARTY)
add("pc_orangeline", plate(30, 4, VIOLET.edge, 0), PARTY)
add("pc_dottedbox",
    plate(280, 68, DARK_VIOLET.face, 16).with_overlay(
        rect(6, 6, 268, 56, "none", 11, stroke=YELLOW.face, stroke_width=3, stroke_dasharray=".1 8.06")), PARTY)

# Parties nearby
add("nearbyparty_bg", panel(DARK_VIOLET, 20), PARTY)
add("Nearby_joinbtn", button(100, 52, YELLOW), PARTY)
