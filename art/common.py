"""Pictures that several screens share."""
from kit import *

PORTRAIT = 132  # the frame around a player's picture, which has a radius of 60
# Darker tones, on which the thin white letters of the game can be read.
EMBER = Tone("#ec7412", "#e06609", "#b84706")
DEEP_GREEN = Tone("#3cbf6c", "#1fa151", "#14703a")
DEEP_RED = Tone("#f4616d", "#e23b4b", "#a22232")
DEEP_BLUE = Tone("#4fa6e4", "#1b75bf", "#124f85")

add("board_9patch", panel(BLUE._replace(face="#1257b8"), 24, border=PAPER), STARTUP, FILE)
add("topheader_bg",
    Picture(640, 67, rect(0, 0, 640, 67, gradient(TEAL.face, "#236c69")) + rect(0, 63, 640, 4, TEAL.edge)), LOBBY)
add("invitebg9patch", panel(TINTED, 14), LOBBY)
add("popopbg", panel(CREAM, 30, border=YELLOW), STARTUP)
add("green_btn", button(96, 58, DEEP_GREEN), STARTUP)
add("red_btn", button(96, 58, DEEP_RED), STARTUP)
add("cross_btn", icon_badge(54, RED, "cross", border=PAPER), STARTUP)
add("backtolobbybtn", centred(76, 64, icon("left", 40, CREAM.face, shadow=TEAL.edge), dy=-2), LOBBY)
add("pc_infoicon", centred(68, 64, icon_badge(44, ORANGE, "info", border=PAPER).as_drawing(), dy=-1), LOBBY)
add("loadingicon",
    square(60, "".join(circle(*polar(22, 40 * index), 3.4 + .42 * index, mix(YELLOW.face, ORANGE.face, index / 8),
                              stroke=ORANGE.edge, stroke_width=1) for index in range(9))), FILE, STARTUP)

# Players
add_frames("avtar_", map(face, PEOPLE), LOBBY, FILE)
add("defaultplayericon", silhouette(), FILE)
add("playericon", silhouette(), FILE)
add("player_gl", ring(PORTRAIT, 7, WHITE), LOBBY)  # hollow, because it is also the ring that shows experience
add("player_gl_black", disc(PORTRAIT, NIGHT.edge), LOBBY)
add("playersearching", disc(PORTRAIT, BLUE.light, border=WHITE), LOBBY)
add("player", disc(80, TEAL.edge, border=TEAL.face, border_width=5).holding(icon("person", 42, TEAL.light), dy=-1),
    LOBBY)
add("partcountbg", plate(116, 78, YELLOW.face, 20).with_overlay(rect(0, 39, 116, 39, YELLOW.face)), LOBBY)
add("levelstar", square(54, star(27, BLUE), dy=-1), LOBBY)

# Coins and energy
add("coins", square(50, coin()), LOBBY)
add("yq_ui_main_coin", square(50, coin()), LOBBY)
add("yq_ui_main_count", disc(44, GOLD.edge), LOBBY)
add("yq_ui_main_coin_count", button(96, 50, CREAM._replace(edge=GOLD.edge), 16), LOBBY)
add("yq_ui_main_plus_btn", centred(44, 44, icon_button(36, GREEN, "plus").as_drawing(), dy=-1), LOBBY)
add("energy_bar_base", plate(96, 50, INK, 16), LOBBY)
add("shadow_bg", plate(96, 50, NIGHT.edge, 16, opacity=.35), LOBBY)
add("energy_bar_fill", centred(126, 44, bar(122, 34, EMBER, 10).as_drawing(), dx=-2), LOBBY)
add("yq_ui_energybar_circle", disc(46, NIGHT.edge, border=ORANGE.face, border_width=3), LOBBY)
add("yq_ui_top_energy", centred(38, 50, bolt()), LOBBY)
add("yq_unlimited_circle", badge(48, VIOLET, border=YELLOW).holding(icon("unlimited", 29), dy=-1), FILE, LOBBY)
add("yq_mainscreen_trophy", square(30, trophy(), scale=.48), FILE)

# The countdown, with a ring that shows the remaining time
add("yq_ui_bidding_Bgtimer", disc(78, INK, border=CREAM.edge, border_width=10), LOBBY)
add("yq_ui_bidding_fillertimer", ring(78, 10, ORANGE.face), LOBBY)
add("yq_ui_bidding_textbg", Picture(96, 88, rect(0, 0, 96, 88, CREAM.face) + rect(0, 84, 96, 4, CREAM.edge)), LOBBY)

# The banner that slides in from the top
add("unlockedbg", panel(CREAM, 24, border=YELLOW, width=120, height=140), LOBBY)
add("circle", disc(124, YELLOW.light, border=GOLD.face, border_width=3), LOBBY)
# The transparent sides keep the tick away from the border of the banner.
add("checkmark_achievement", centred(72, 60, icon_badge(60, GREEN, "check").as_drawing()), LOBBY)

# Signs with an outline, for light and dark backgrounds
add("checkmark", square(48, sticker("check", 46, GREEN.face, WHITE)), GAMEPLAY)
add("cross", square(48, sticker("cross", 46, RED.face, WHITE)), GAMEPLAY)
add("lock", square(48, sticker("lock", 42, INK, WHITE)), GAMEPLAY)
