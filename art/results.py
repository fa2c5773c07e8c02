"""The pictures of the result screen and of relearning."""
from kit import *

CHEST = Sheet("Treasure_Chest")


def chest_lid(opening):
    """Draws the front of the lid while it is less than half open, and the inside afterwards."""
    outline = "M-88 0v-22q0-44 44-44h88q44 0 44 44V0z"
    if opening < .5:
        boards = path(outline, BROWN.light) + line("M-86-24h172M-76-46h152", BROWN.face, 3)
        bands = both_sides(rect(48, -70, 20, 70, YELLOW.face)) + rect(-92, -13, 184, 13, GOLD.face)
        crack = rect(-84, -opening * 40, 168, opening * 40, YELLOW.light)
        return crack + at(0, -opening * 36, clipped(path(outline, INK), boards + bands), scale=(1, 1 - opening * 1.4))
    inside = path(outline, GOLD.face) + at(0, -2, path(outline, BROWN.edge), scale=.86)
    return at(0, 1, inside, scale=(1, opening * 1.9 - .6))


def chest(frame):
    """A frame of the animation: the chest shakes, is squeezed, and bursts open."""
    opening = (0, 0, 0, 0, 0, .2, .6, 1.05, .92, 1, 1, 1, 1)[frame]
    turn = (0, -5, 5, -4, 0, 0, 0, 0, 0, 0, 0, 0, 0)[frame]
    squash = (1, 1, 1, 1, .88, 1.08, 1.05, .96, 1, 1, 1, 1, 1)[frame]
    box = (rect(-86, 0, 172, 84, BROWN.face, 12) + line("M-84 34h168M-84 58h168", BROWN.edge, 3, opacity=.5)
           + both_sides(rect(48, 0, 20, 84, GOLD.face) + circle(58, 32, 3, GOLD.edge) + circle(58, 58, 3, GOLD.edge))
           + rect(-90, 74, 180, 13, GOLD.edge, 6) + rect(-91, -1, 182, 15, YELLOW.face, 5)
           + rect(-18, -2, 36, 44, GOLD.edge, 11) + rect(-18, -6, 36, 44, YELLOW.face, 11)
           + circle(0, 12, 6, BROWN.edge) + line("M0 14v11", BROWN.edge, 5))
    heap = ((-60, -2), (58, -3), (-34, -14), (32, -15), (0, -25), (-12, -2), (20, 0))
    gold = "".join(at(x, y * min(opening, 1), coin(), scale=.85, turn=x) for x, y in heap) if opening > .5 else ""
    light = rays(130 * min(opening, 1), turn=frame * 3) if opening else ""
    flight = (frame - 5) / 7
    sparkles = "".join(at(*polar(60 + 48 * flight, angle), sparkle(7 + 5 * ((frame + index) % 3)))
                       for index, angle in enumerate((195, 232, 275, 312, 345))) if opening > .5 else ""
    whole = chest_lid(opening) + gold + box
    body = at(0, 110, at(0, -86, whole), scale=(2 - squash, squash), turn=turn)
    return square(260, light + ellipse(0, 112, 98, 10, INK, opacity=.3) + body + sparkles)


def play_again_button(tone):
    return button(240, 90, tone).holding(bolt() if tone is ORANGE else bolt(PAPER, GREY.edge), 88, -3)


def meter_frame():
    """Covers the coloured parts of the meter. The corners have the background colour, so the parts look rounded."""
    hole = "M15 1.5h18q13.5 0 13.5 13.5v18q0 13.5-13.5 13.5h-18q-13.5 0-13.5-13.5v-18q0-13.5 13.5-13.5z"
    return Picture(48, 48, path("M0 0h48v48H0z" + hole, TEAL.face, fill_rule="evenodd") + line(hole, CREAM.face, 3))


def meter_categories():
    """The names below the six parts of the meter, in the order in which the server sends their values."""
    names = ("Geography", "History", "Science", "Nature", "Sport", "Arts")
    return Picture(578, 26, "".join(text(name, 17, CREAM.face, 578 * (index + .5) / 6, 12)
                                    for index, name in enumerate(names)))


def reading_owl():
    """The picture for the banner of the meter, which crops the height to the available space."""
    return centred(560, 440, at(0, 0, rays(270, 16, BLUE.light), scale=(1, .8))
                   + at(0, 8, owl(look=(0, 6), wings=(35, 35)) + at(0, 56, book(), scale=1.5), scale=1.15)
                   + at(-180, 10, bulb(), turn=-14, scale=1.3) + at(180, 10, star(36), turn=12))


# The player's own result
add("xpfillerbg", disc(152, NIGHT.light), RESULTS)
add("yq_win_badge", square(68, rosette(34, TINTED)), RESULTS)
add("yq_win_trophybg", disc(110, TEAL.face, border=WHITE, border_width=7), RESULTS)
add("yq_win_trophy", square(88, trophy(), scale=1.4), RESULTS)
add("player_left1", glyph("exit", 44), RESULTS)
add("yarvelstamp",
    disc(64, RED.face, border=RED.edge, border_width=3).holding(
        text("YARVEL", 14, WHITE) + line("M-18-12h36M-18 12h36", WHITE, 2), turn=-16), RESULTS)
add("yq_unlimited_light", centred(150, 16, plate(150, 16, VIOLET.face, 5).as_drawing()), RESULTS, FILE)
add_frames("yarvelquiz_treasurechest_", map(chest, range(13)), CHEST)

# The ranking
add("yq_win_bg", panel(CREAM, 20), RESULTS)
add("yq_topbg", panel_end(96, 48, YELLOW._replace(face=YELLOW.light, light=CREAM.light, edge=YELLOW.face)), RESULTS)
add("yq_gamestats", centred(220, 48, ribbon(220, 38, VIOLET).as_drawing(), dy=3), RESULTS)
add("yq_win_seprater", plate(30, 2, CREAM.edge, 0), RESULTS)

# The buttons that leave the result screen
add("home", icon_button(90, TEAL, "home", colour=CREAM.face), RESULTS)
add("home_pressed", icon_button(90, TEAL, "home", pressed=True, colour=YELLOW.face), RESULTS)
add("yq_win_playagain_btn", play_again_button(ORANGE), RESULTS)
add("yq_win_playagain_btn_disabled", play_again_button(GREY), RESULTS)
add("yq_win_autoreplay_bg", panel(CREAM, 20, width=440, height=85), RESULTS)
add("yq_win_autoreplaytimer", plate(72, 80, ORANGE.face, 16), RESULTS)
add("yq_win_autoreplay_box", check_box(45), RESULTS)
add("yq_win_autoreplay_checked", checked_box(45, GREEN), RESULTS)

# A new level
add("result_flare", square(360, rays(180)), LOW_RES)
add("result_star", square(120, star(58)), RESULTS)
add("leveluptext", centred(340, 84, lettering("LEVEL UP!", 62, YELLOW.face, outline=INK)), RESULTS)
add("coins_levelup", centred(150, 100, coin_pile((3, 6, 4)), dy=34, scale=1.3), RESULTS)

# Relearning
add("yq_rl_topbanner", Picture(60, 60, rect(0, 0, 60, 80, BLUE.face, 14)), FILE)
add("yq_rl_reading_owl", reading_owl(), FILE)
add("yq_rl_bottom9patch", panel_end(60, 60, TEAL, 14, top=False), FILE)
add("yq_rl_meter", meter_frame(), FILE)
add("yq_rl_category", meter_categories(), FILE)
add("yq_rl_scorebtn", plate(54, 54, WHITE, 16, border=CREAM.edge, border_width=2), FILE)
add("yq_rl_scorebtn_thumb", button(96, 90, GREEN), FILE)
add("yq_rl_popup", panel(VIOLET, 26, border=PAPER), FILE)
add("yq_rl_button", button(96, 62, YELLOW), FILE)
add("yq_rl_red_box", plate(96, 60, RED.face, 18), FILE)
add("yq_rl_green_box", plate(96, 60, GREEN.face, 18), FILE)
add("yq_rl_question_bg", panel(VIOLET, 22), FILE, RESULTS)
add("yq_rl_timer_bg", panel(TEAL, 18), FILE, RESULTS)
add("yq_rl_unlimited-icon", badge(72, VIOLET, border=YELLOW).holding(icon("unlimited", 44), dy=-2), FILE)

# The particles of the effects in assets/particleeffects. The effects colour the star.
add("coin", square(48, coin()), PARTICLES)
add("star", square(44, star(21, TINTED)), PARTICLES)
