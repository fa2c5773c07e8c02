"""The pictures of the splash screen, the settings, the banners and the tutorial."""
import math

from kit import *

INTRO = Sheet("Yarvel_Splash_Animation")
LOADING = Sheet("Yarvel_Character_Loading")

# The letters of the two titles. Each has an x position and an SVG path, which is drawn as a thick line.
TITLE = ((-208, "M-27-36L0 2L27-36M0 2v34"), (-132, "M-31 36L0-36L31 36M-22 23h44"),
         (-42, "M-22 36v-72h20a21 21 0 0 1 0 42h-20M2 8l21 28"), (41, "M-28-36L0 36L28-36"),
         (127, "M20-36h-40v72h40M-20 0h32"), (208, "M-18-36v72h40"))
MAKER = ((-92, circle_path(0, 0, 16) + "M16-16v48"), (-40, "M-15-16v17a15 15 0 0 0 30 0v-17v32"),
         (11, circle_path(0, 0, 16)), (63, circle_path(0, 0, 16) + "M-16-34v50"), (100, "M0-16v32"))


def title():
    def word(colour, width, dx=0, dy=0):
        return "".join(at(x + dx, dy + (x / 208) ** 2 * 12, line(strokes, colour, width), turn=x / 42)
                       for x, strokes in TITLE)

    # Fills small gaps between the letters, in which the sky and the owl's feet would be visible.
    backing = line("M-170 22Q0 4 170 24", INK, 76) + rect(-96, 20, 198, 54, INK) + rect(-40, -54, 56, 50, INK)
    outline = backing + word(INK, 46, dy=9) + word(INK, 46, dy=4.5) + word(INK, 46)
    letters = outline + word(GOLD.edge, 25, dy=4) + word(YELLOW.face, 25) + word(YELLOW.light, 5, -4, -5)
    quiz = ribbon(210, 54, ORANGE).holding(lettering("Q U I Z", 31, shadow=ORANGE.edge), dy=-6).as_drawing()
    sparkles = at(-150, -78, sparkle(15)) + at(-118, -104, sparkle(8)) + at(160, -80, sparkle(11))
    mascot = at(0, -78, owl(wings=(20, 135)), scale=.92)
    return centred(540, 336, mascot + sparkles + at(0, 32, letters) + at(0, 120, quiz), dy=-18)


def spring(time):
    """Returns the size of something that grows from 0 to 1 and overshoots, while time goes from 0 to 1."""
    time = min(max(time, 0), 1)
    return 1 - math.cos(time * 2.5 * math.pi) * (1 - time) ** 2


def maker_logo(frame):
    """A frame of the animation: a letter appears wherever a hopping ball lands. The ball becomes the dot on the i."""
    hop = 7
    drawing = ""
    for index, (x, strokes) in enumerate(MAKER):
        size = spring((frame - index * hop - 2) / 13)
        if size > 0:
            drawing += at(x, 22, at(0, -13, line(strokes, INK, 12)) + at(0, -16, line(strokes, WHITE, 12)), scale=size)
    hops = min(frame / hop, len(MAKER))
    index = min(int(hops), len(MAKER) - 1)
    start, end = MAKER[index][0], MAKER[min(index + 1, len(MAKER) - 1)][0]
    share = hops - index
    ball = circle(0, 2, 8, ORANGE.edge) + circle(0, 0, 8, ORANGE.face) + circle(-2.5, -2.5, 2.2, ORANGE.light)
    drawing += at(start + (end - start) * share, -28 - 64 * share * (1 - share), ball)
    return centred(186, 94, drawing, dy=-8, scale=.72)  # the game writes a word below it


def flying_owl(progress):
    flap = 25 + 115 * progress
    shadow = ellipse(0, 96, 34 + 14 * progress, 6, INK, opacity=.16)
    return centred(230, 210, shadow + at(0, -18 + 22 * progress, owl(look=(4, -2), wings=(flap, flap))))


def switch(on):
    tone = GREEN if on else GREY
    return recess(84, 44, tone, 22).holding(badge(38, PAPER).as_drawing(), dx=20 if on else -20, dy=1) \
        .holding(text("ON" if on else "OFF", 15, WHITE), dx=-18 if on else 19, dy=1)


add("icon", square(64, owl_head(), scale=.52), FILE)  # the icon of the window on the desktop
add("yarvelgametitle", title(), STARTUP)
add_frames("quobi_logo_", map(maker_logo, range(70)), INTRO)
add_frames("yarvel_loading", (flying_owl(frame / 6) for frame in range(7)), LOADING)
add("loading_bg", plate(96, 36, INK), STARTUP)
add("loading_filler", bar(564, 24, GREEN), STARTUP)
add("dyk_bg", panel(NIGHT, 24), STARTUP)
add("dyk_header", centred(288, 80, ribbon(288, 54, ORANGE).as_drawing(), dy=5), STARTUP)

add("yq_ui_settings_top", panel_end(96, 76, ORANGE, 26), LOBBY)
add("yq_ui_settings_bottom", panel_end(96, 66, ORANGE, 22, top=False), LOBBY)
add("yq_ui_settings_seprater", plate(30, 2, CREAM.edge), LOBBY)
add("oneye_btn", switch(True), LOBBY)
add("offeye_btn", switch(False), LOBBY)

add("acceptbtn", icon_button(68, GREEN, "check"), LOBBY)
add("declinebtn", icon_button(68, RED, "cross"), LOBBY)
add("back_btn", icon_badge(54, ORANGE, "left", border=PAPER), FILE)
add("tut_gotit", word_button(200, 68, GREEN, "GOT IT"), FILE)
add("tut_skipall", word_button(200, 68, TEAL, "SKIP ALL"), FILE)
add("button-green", word_button(200, 68, GREEN, "NEXT"), FILE)
add("glossy-red-button", word_button(200, 68, RED, "SKIP"), FILE)
