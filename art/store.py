"""The pictures of the stores for coins, energy and power-ups, and of the daily bonus."""
from kit import *

LEAF = GREEN._replace(face="#43b649", edge="#237a35", light="#8fdc6a")


def carrot():
    leaves = "".join(at(0, -16, path("M0 0q-9-13 0-24q9 11 0 24z", colour), turn=turn)
                     for turn, colour in ((-32, LEAF.edge), (32, LEAF.edge), (0, LEAF.face)))
    root = path("M-14-10q0-9 14-9t14 9Q11 18 2 38h-4Q-11 18-14-10z", ORANGE.face, rounding=2)
    return at(0, 0, leaves + root + line("M-13-4h10M12 6H3M-9 16h7", ORANGE.edge, 2.5), turn=35)


def almonds():
    nut = (path("M0-30C14-16 20 0 18 12q-3 16-18 16t-18-16C-20 0-14-16 0-30z", BROWN.light, stroke=BROWN.face,
                stroke_width=3) + line("M0-16v36M-7-8q-5 14-2 25M7-8q5 14 2 25", BROWN.face, 2))
    return at(-12, -2, nut, turn=-24, scale=.88) + at(12, 4, nut, turn=22, scale=.95)


def spinach():
    def leaf(tone):
        return (path("M0-4C-26-10-20-42 0-54C20-42 26-10 0-4z", tone)
                + line("M0 12v-54M0-14l-9-9M0-14l9-9M0-26l-7-8M0-26l7-8", LEAF.light, 2.6))

    return "".join(at(0, 20, leaf(tone), turn=turn, scale=size)
                   for turn, tone, size in ((-34, LEAF.edge, .88), (34, LEAF.edge, .88), (0, LEAF.face, 1)))


def broccoli():
    florets = ((-21, -4, 13), (21, -4, 13), (-11, -18, 14), (11, -19, 14), (0, -5, 14))
    return (path("M-17 2L-7 18l-2 14h18L7 18L17 2z", LEAF.light, rounding=4)
            + "".join(circle(x, y + 3, size, LEAF.edge) for x, y, size in florets)
            + "".join(circle(x, y - 1, size - 1.5, LEAF.face) + circle(x - 4, y - 5, 2, LEAF.light)
                      for x, y, size in florets))


def power_ups():
    return at(-19, 14, second_chance(), scale=.8) + at(19, 14, poll(), scale=.8) + at(0, -15, fifty_fifty(), scale=.85)


def money_bag():
    return (path("M-12-20l-8-14q10 4 20-1q10 5 20 1l-8 14z", BROWN.light, rounding=3)
            + path("M-11-20C-40 0-38 32-14 32h28C38 32 40 0 11-20z", BROWN.light) + line("M-13-19h26", RED.face, 5)
            + at(0, 9, coin(), scale=.65))


def offer_head():
    sparkles = both_sides(at(84, 0, sparkle(13, YELLOW.face)) + at(112, 20, sparkle(8)))
    return Picture(550, 170).holding(ribbon(550, 82, RED).as_drawing(), dy=50) \
        .holding(power_ups(), dy=-30, scale=1.25).holding(sparkles, dy=-44)


# Pictures that the stores share. The game colours the first two.
add("yq_ui_shop_ui_flip_bg", panel_end(78, 78, TINTED, 24), STORE)
add("yq_ui_shop_ui_bg", panel_end(78, 78, TINTED, 24, top=False), STORE)
add("yq_ui_shop_ui_holder", panel(TEAL, 20, width=90, height=116), STORE, FILE)
add("yq_ui_shop_ui_item_holder", disc(96, TEAL.edge), STORE)
add("yq_ui_shop_ui_holder_btn", button(140, 62, GREEN), STORE)
add("yq_ui_shop_ui_offer", panel(VIOLET, 22, border=YELLOW, width=96, height=140), STORE)
add("yq_ui_shop_ui_offer_btn", button(150, 60, ORANGE), STORE)
add("shop_t_btn", panel_end(190, 76, GREEN, 22, top=False), STORE)
add("coinstack", centred(84, 64, coin_pile((3, 6, 4)), dy=23, scale=.8), STORE)
# Each heap has rows of coin stacks, the front row last. The numbers are the heights of the stacks.
HEAPS = ([(3,)], [(2, 3)], [(3, 5, 2)], [(5, 6), (3, 4, 3)], [(5, 8, 6), (3, 4, 5, 3)])
add_frames("coinstack",
           [centred(84, 64, "".join(at(0, 4 * max(rows[0]) - 8 * (len(rows) - 1 - place), coin_pile(row))
                                    for place, row in enumerate(rows)), scale=.64) for rows in HEAPS], STORE)

# Energy
add("yq_ui_shop_timer_left", plate(84, 52, TEAL.face), STORE)
add("yq_ui_shop_timer_right", plate(84, 52, WHITE, border=TEAL.face, border_width=5), STORE)
add("yq_ui_shop_ui_enventory", panel(CREAM, 20, width=150, height=184), STORE)
add("yq_ui_shop_ui_circle_inventory", disc(96, YELLOW.light, border=GOLD.face, border_width=4), STORE)
add("yq_ui_shop_ui_count_inventory", disc(46, RED.face, border=WHITE, border_width=3), STORE)
add("yq_ui_shop_ui_carrot", square(84, carrot(), scale=.95), STORE)
for name, food in (("carrot", carrot), ("almond", almonds), ("spinach", spinach), ("brokai", broccoli)):
    add(f"yq_energy_{name}", square(96, food()), STORE)

# Power-ups
add("yq_ui_power_ui_enventory", panel(CREAM, 20, width=150, height=184), FILE)
add("yq_ui_power_ui_circle_inventory", disc(96, YELLOW.light, border=GOLD.face, border_width=4), FILE)
add("yq_ui_power_ui_count_inventory", disc(40, RED.face), FILE, STORE)
add("yq_ui_power_ui_item_holder", disc(100, TEAL.edge), FILE, STORE)
add("yq_ui_power_ui_offer", panel(VIOLET, 18, border=YELLOW, width=96, height=104), FILE)
add("yq_power_offer", square(76, power_ups(), scale=.8), FILE)
for name, sign in (("50", fifty_fifty), ("chance", second_chance), ("poll", poll)):
    add(f"yq_power_{name}", square(80, sign(), scale=1.42), FILE)
add("yq_powerups_popup_head", offer_head(), FILE)
add("yq_powerups_onlyforyou_tag",
    ribbon(300, 58, VIOLET).holding(lettering("ONLY FOR YOU", 25, shadow=VIOLET.edge), dy=-6), FILE)

# The daily bonus. The game colours the boxes of the days.
add("db_bg", plate(96, 96, GOLD.light, 26, border=GOLD.edge, border_width=4), STORE)
add("db_topheader", button(120, 96, RED), STORE)
add("db_flare", square(220, rays(110)), LOW_RES)
add("db_title", centred(420, 80, lettering("DAILY BONUS", 54, YELLOW.face, outline=RED.edge), dy=-5), STORE)
add("db_getmore", button(96, 50, GREEN._replace(face="#9be04f", light="#d4f9a0", edge="#5a9e1e")), STORE)
add("db_buymore", button(96, 50, YELLOW), STORE)
add("db_mainbox", plate(60, 60, WHITE, 14), STORE)
for name, tone in (("brown", BROWN._replace(face="#84491d")), ("green", GREEN), ("red", RED)):
    add(f"db_{name}box", plate(60, 60, tone.face, 14), STORE)
# The game uses the width of this picture as its distance from the right edge. The transparent margin keeps the check
# mark away from the coins.
add("db_check", centred(140, 56, sticker("check", 44, outline=GREEN.edge)), STORE)
add("db_redshape", square(82, rosette(41, RED)), STORE)
PILES = ((1,), (3,), (2, 4), (3, 5, 2), (4, 6, 5))
add_frames("db_coins_day",
           [centred(96, 72, at(0, 4 * max(pile) - 1, coin_pile(pile)), scale=1.42 - .21 * len(pile))
            for pile in PILES] + [
                centred(96, 72, money_bag()),
                centred(96, 72,
                        money_bag() + both_sides(at(30, 27, coin_pile((4, )), scale=.8)) + at(34, -22, sparkle(9)))
            ], STORE)
