"""The pictures of the lobby: choosing a game, waiting for players, and bidding."""
from kit import *


def side_tab(tone, sign, side):
    """A button at the left (side = -1) or right (side = 1) edge of the screen, which cuts off one end of it."""
    return centred(76, 72, button(110, 72, tone).as_drawing(), dx=17 * side).holding(sign, dx=2 * side, dy=-3)


def laurel():
    leaf = path("M0 0q-9-14 0-28q9 14 0 28z", YELLOW.face, stroke=GOLD.edge, stroke_width=1.5)
    places = ((-10, 52, 52), (2, 36, 36), (9, 17, 18), (11, -3, 2), (8, -22, -14))
    leaves = "".join(at(x, y, at(0, 0, leaf, turn=34) + at(0, 0, leaf, turn=-34, scale=.85), turn=turn)
                     for x, y, turn in places)
    return centred(64, 128, line("M-20 59Q22 26 6-32", GOLD.edge, 3) + leaves + at(6, -31, leaf, turn=-18), dx=-4)


def no_tournament():
    scene = at(-128, 0, rays(110) + at(0, 0, trophy(), scale=1.25)) + text("NEXT TOURNAMENT", 24, WHITE, 58, -15) \
        + text("COMING SOON", 30, YELLOW.face, 58, 18)
    return plate(412, 98, gradient(TEAL.face, TEAL.edge), 14).holding(clipped(rect(-206, -49, 412, 98, INK, 14), scene))


def free_energy_caption(colour):
    return centred(132, 44, text("FREE", 19, colour, y=-10) + text("ENERGY", 19, colour, y=10))


# Choosing a game
add("yq_ui_main_energycount_playbtn", button(120, 104, ORANGE), LOBBY)
add("yq_ui_main_energycount_partybtn", button(120, 104, VIOLET), LOBBY)
add("yq_ui_main_freeenergybtn", button(96, 76, GREEN), LOBBY)
add("yq_ui_main_playnow_text", centred(290, 60, lettering("PLAY NOW", 46, shadow=ORANGE.edge), dy=-5), LOBBY)
add("yq_ui_main_playparty_text", centred(290, 60, lettering("PLAY PARTY", 46, shadow=VIOLET.edge), dx=6, dy=-5), LOBBY)
add("yq_ui_main_energycount_playnow", plate(100, 54, CREAM.face, 18), LOBBY)
add("yq_ui_main_energycount_playparty", plate(100, 54, CREAM.face, 18), LOBBY)
add("yq_ui_main_energy", centred(26, 38, bolt(), scale=.74), LOBBY)
add("yq_tournament_frame",
    button(440, 148, GOLD, 24).holding(text("TOURNAMENT", 23, BROWN.edge, letter_spacing=3), dy=-55), FILE)
add("yq_notournament", centred(412, 104, no_tournament().as_drawing(), dy=-3), FILE)
add("yq_tournament_leaf", laurel(), FILE)
add("yq_tournament_freebtn", button(210, 56, PINK).holding(gift(VIOLET), -76, -3, scale=.62)
    .holding(lettering("FREE REWARDS", 19, shadow=PINK.edge), 20, -3), FILE)
add("setting", side_tab(CREAM, icon("gear", 42, TEAL.face), -1), LOBBY)
add("loginbtn", side_tab(BLUE, at(0, -8, icon("person", 30)) + text("LOG IN", 15, WHITE, y=19), 1), LOBBY)
add("yq_ui_logged_in", side_tab(GREEN, icon("check", 40), 1), LOBBY)
add("headtoheadbtn", centred(104, 116, at(0, -6, circle(0, 0, 49, GREEN.face))), FILE)
add("headtohead_plate", plate(92, 26, GREEN.edge), FILE)
add("yq_rl_icon", centred(100, 104, at(0, -8, badge(84, BLUE, border=PAPER).as_drawing() + at(0, -4, book(), scale=.78))
                          + at(0, 37, plate(96, 26, INK).holding(text("RELEARN", 16, WHITE)).as_drawing())), FILE)

# The bar at the top
add("yarvel_power_yellowbtn", button(96, 50, CREAM._replace(edge=GOLD.edge), 16), FILE)
add("yarvel_power_bg", plate(96, 50, INK, 16), FILE)
add("yarvel_power_greenbtn", plate(96, 42, gradient("#d4f9b0", "#9be884"), 13), FILE)
add("yarvel_power_flare", Picture(60, 50, path("M22 4h20L24 46H4zM48 4h8L38 46h-8z", WHITE, opacity=.6)), FILE)
add("yarvel_power_powericon",
    square(50, badge(44, VIOLET, border=PAPER).as_drawing() + at(0, -2, star(14)), dx=3), FILE)
add("energy_popup_msg",
    centred(192, 80, speech_bubble(192, 68, VIOLET.face, border=WHITE, up=True).as_drawing(), dy=-5), FILE)
add("yq_unlimited_energy", plate(172, 20, CREAM.face), FILE)
add("invitefriendsfreechips_btn", button(96, 64, BLUE), FILE)
add("invitefriendsfreechips_text",
    centred(124, 44, text("ASK FRIENDS", 18, WHITE, y=-12) + text("FOR ENERGY", 18, WHITE, y=8)), FILE)
add("invitefriendsfreechips_icon", square(46, icon("friends", 42, shadow=BLUE.edge), dy=-3), FILE)
add("watchvideofreechips_btn", button(96, 64, GREEN), FILE)
add("watchvideofreechips_disabled_btn", button(96, 64, GREY), FILE)
add("freeenergy_active", free_energy_caption(WHITE), FILE)
add("freeenergy_disabled", free_energy_caption("#e6ecea"), FILE)
add("watchvideofreechips_icon", centred(64, 50, icon("video", 46, shadow=GREEN.edge), dy=-3), FILE)
add("watchvideofreechips_disabled_icon.png", centred(64, 50, icon("video", 46, "#e6ecea"), dy=-3), FILE)

# The buttons on the road in front of the town
for name, sign in (("share", "share"), ("alert", "bell"), ("leaderboard", "podium"), ("achievement", "trophy")):
    add(name, icon_button(84, TEAL, sign, colour=CREAM.face), LOBBY)
    add(f"{name}_pressed", icon_button(84, TEAL, sign, pressed=True, colour=YELLOW.face), LOBBY)
add("chatalert", icon_badge(32, RED, "exclaim", border=PAPER), LOBBY)

# Waiting for players
add("searchbarbg", plate(36, 10, INK, opacity=.3), LOBBY)
add("searchbarfill", plate(36, 10, WHITE), LOBBY)
add("ammountbg", plate(90, 36, CREAM.face, 12, border=GOLD.face), LOBBY)

# Bidding
add("yq_ui_bidding_amount", button(250, 62, CREAM._replace(edge=GOLD.edge), 20), LOBBY)
add("bootcollection", button(96, 66, TINTED), LOBBY)
add("dropbar", panel(CREAM, 16), LOBBY)
add("categories", panel(PAPER, 20, width=96, height=82), LOBBY)
add("categories_icon", badge(62, TEAL).holding(bulb(), dy=-2, scale=.7), LOBBY)
add("bidamnt9patch", button(96, 66, TEAL), LOBBY)
add("bidsele9patch", button(96, 66, GREEN), LOBBY)
add("undo", icon_badge(48, RED, "undo", border=PAPER), LOBBY)
add("undo_disabled", icon_badge(48, GREY, "undo", border=PAPER), LOBBY)
