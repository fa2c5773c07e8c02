"""The pictures of a game: the question, its options, the players and their power-ups."""
from common import EMBER
from kit import *

OPTION_HEIGHT = 64
SEAT = 80  # the size of another player's picture with its frame
# The game uses this height to position the timer. With a smaller one, the knob would cross the border of the board.
TIMER = 552, 48
POWER_UPS = {"half": fifty_fifty(), "again": second_chance(), "poll": poll()}


def option(tone, border=None):
    return panel(tone, 19, border=border, width=96, height=OPTION_HEIGHT)


def ring_piece():
    """One sixth of the ring around a seat. The centre of the ring is in the middle of the left edge of the picture."""
    return Picture(46, 42, at(0, 21, line(arc_path(41, -23, 23), WHITE, 7)))


def timer_bar(tone):
    return centred(*TIMER, bar(544, 14, tone).as_drawing())


def time_up():
    return centred(400, 110, at(-150, 0, stopwatch(52), scale=1.45, turn=-10)
                   + at(46, 2, lettering("TIME'S UP!", 54, YELLOW.face, outline=INK)))


def emoticon_panel():
    """A panel with an empty margin above and below, so that it does not cover the seats of the other players."""
    return centred(96, 96, panel(CREAM, 20, width=96, height=80).as_drawing(), dy=-1)


def fastest_wreath():
    """A frame that rotates around the picture of the fastest player."""
    stars = around(8, at(0, -107, path(star_path(6.5, 3.2), WHITE, rounding=2)))
    return ring(232, 18, ORANGE.face).holding(circle(0, 0, 99, "none", stroke=YELLOW.face, stroke_width=5) + stars)


def rank_tab(tone, thing):
    """A tab of the tournament ranking, low enough to fit below the timer on the shortest screen."""
    tab = rect(0, 0, 104, 54, PAPER.face, 20) + rect(3, 3, 98, 54, tone.face, 17)
    return Picture(104, 34, tab).holding(thing, dy=2, scale=.6)


# The header and its menu
add("gpsettingbg", plate(76, 66, TEAL.edge, 20), GAMEPLAY)
add("backbutton", icon_button(58, RED, "exit"), GAMEPLAY)
add("soundbtn", icon_button(58, GREEN, "sound"), GAMEPLAY)
add("mutebtn", icon_button(58, GREY, "mute"), GAMEPLAY)

# The board
add("timerbg", centred(*TIMER, plate(552, 22, NIGHT.edge, border=PAPER.face, border_width=2).as_drawing()), FILE)
add("timerfiller", timer_bar(GREEN), FILE)
add("timerpop", badge(44, CREAM, border=GREEN), FILE)
add("answerfiller", timer_bar(ORANGE), GAMEPLAY)
add("answerpop", badge(32, CREAM, border=ORANGE).holding(icon("lock", 15, ORANGE.edge), dy=-1), GAMEPLAY)
add("audio_on", icon_badge(84, ORANGE, "sound", border=PAPER), GAMEPLAY)
add("audio_off", icon_badge(84, GREY, "mute", border=PAPER), GAMEPLAY)
add("yq_legend_0-25",
    square(72, badge(54, VIOLET, border=YELLOW).holding(crown(), dy=-3, scale=.55).as_drawing()), GAMEPLAY)
add("timeup_txt", time_up(), GAMEPLAY)
add("yq_chatbox.png", panel(CREAM, 22, border=RED), GAMEPLAY)

# The options. The text of the right one is light green, that of a wrong one that was chosen is bright red, and that of
# the others is olive.
add("option_9patch", option(PAPER), GAMEPLAY)
add("otheranswer", option(NIGHT), GAMEPLAY)
add("greenanswer", option(GREEN._replace(face="#0b6440"), border=GREEN._replace(face="#5fe39a")), GAMEPLAY)
add("redanswer", option(RED._replace(face="#fff0ec"), border=RED), GAMEPLAY)
add("yq_rl_previous",
    plate(190, 30, VIOLET.face, border=WHITE, border_width=2).holding(text("PREVIOUS ANSWER", 16, WHITE)), FILE)

# Between two questions
add("like_bg", button(160, 56, VIOLET), GAMEPLAY)
add("fb_share_btn", button(160, 56, BLUE), FILE)
add("heart", glyph("heart", 36), GAMEPLAY)
add("brheart_2", glyph("heart", 36).holding(line("M1-8l-4 7l6 4l-3 9", INK, 2.5)), GAMEPLAY)
add("fastplayer_border", disc(208, CREAM.face), LOW_RES)
add("fastest_placeholder", fastest_wreath(), GAMEPLAY)
add("fastest_nameplate", panel(CREAM, 14, border=ORANGE, height=52), GAMEPLAY)

# The players
add("players", disc(SEAT, TEAL.edge, border=WHITE, border_width=5), GAMEPLAY)
add("addplayer", glyph("plus", 36, CREAM.face), GAMEPLAY)
add("inviteblank", ring(SEAT, 3, TEAL.light, stroke_dasharray="7 7.8").holding(icon("add_person", 36, TEAL.light)),
    GAMEPLAY)
add("playerlist_arrow", centred(36, 60, icon("left", 38, YELLOW.face)), GAMEPLAY)
add("arrow_ui", centred(36, 60, icon("right", 38, ORANGE.face)), GAMEPLAY)
add("fill_bg", disc(72, WHITE), GAMEPLAY)
add("playerleft_overlay", square(72, circle(0, 0, 35.5, NIGHT.edge, opacity=.72)), GAMEPLAY)
add("watchingplayer_icon", glyph("eye", 34), GAMEPLAY)
add("holder_90_new", ring_piece(), GAMEPLAY)
add("yarvel_placeholder", button(531, 63, PAPER, 28), GAMEPLAY)
add("emo_msg_bg", badge(64, YELLOW, border=PAPER), GAMEPLAY)
add("emo_msg_icon", square(40, icon("smile", 36, BROWN.edge), dy=-2), GAMEPLAY)
add("emo_bg_2", emoticon_panel(), GAMEPLAY)

# Power-ups. The game colours the button and the badge on it.
add("watchvideofreechips_disabled_btn", button(96, 57, TINTED), GAMEPLAY)
for name, tone in (("counter_1", VIOLET), ("counter_2", BLUE), ("counter_3", GREEN), ("disable_counter", GREY)):
    add(name, Picture(40, 40, element("rect", width=40, height=40, rx=7, ry=20, fill=tone.face)), GAMEPLAY)
for kind, on_button, on_seat in (("half", "yq_powerup_50", "5050_75x75"),
                                 ("again", "yq_powerup_2chance", "2ndChance_75x75"), ("poll", "yq_powerup_audiencepoll",
                                                                                      "audiencePoll_75x75")):
    add(on_button, square(40, POWER_UPS[kind], scale=.7), GAMEPLAY)
    add(on_seat, square(75, POWER_UPS[kind], scale=1.35), FILE)
add("yq_powerup_1", centred(34, 26, lettering("-1", 22, YELLOW.face, outline=INK)), GAMEPLAY)

# Tournaments
add("yq_tournament_status", panel(TEAL, 18, border=YELLOW, width=96, height=66), GAMEPLAY)
add("superfast_bg1", panel_end(96, 52, EMBER), GAMEPLAY)
add("ts_topPlayer_icon", rank_tab(VIOLET, at(0, 0, crown(), scale=.95)), GAMEPLAY)
add("ts_yourRank_icon", rank_tab(ORANGE, icon("podium", 48)), GAMEPLAY)
add("ts_friendsRank_icon", rank_tab(BLUE, icon("friends", 50)), GAMEPLAY)
add("ts_superfast_icon", rank_tab(GREEN, at(0, 0, stopwatch(10), scale=.92)), GAMEPLAY)
