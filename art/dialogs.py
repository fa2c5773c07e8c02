"""The pictures of dialogs: signing in, profile, asking friends, choosing a name, alerts and achievements."""
from common import DEEP_BLUE, DEEP_GREEN
from kit import *


def sign_in_button(pressed):
    """The game stretches the part between 90 points from the left edge and 15 points from the right edge."""
    key = plate(52, 52, WHITE, 11).holding(icon("key", 34, BLUE.edge)).as_drawing()
    return button(126, 72, DEEP_BLUE, 14, pressed).holding(key, dx=-22, dy=2 if pressed else -3)


def share_button(pressed):
    words = at(-62, 0, icon("share", 30)) + at(20, 0, lettering("SHARE", 28, shadow=GREEN.edge))
    return button(220, 64, GREEN, pressed=pressed).holding(words, dy=1 if pressed else -3)


def alert_icon(tone, thing):
    return plate(100, 100, gradient(tone.light, tone.face), 20).holding(thing, scale=1.2)


def badge_with_rays(tone, thing):
    glints = "".join(at(x, y, sparkle(size, GOLD.face))
                     for x, y, size in ((-96, -52, 14), (100, -30, 10), (84, 66, 13)))
    token = badge(150, tone, border=PAPER).holding(thing, dy=-4)
    return square(280, rays(140, colour=YELLOW.face) + glints + token.as_drawing())


# Signing in
add("login_energy", badge_with_rays(ORANGE, at(0, 0, bolt(), scale=2)), FILE)
add("login_needed", badge_with_rays(VIOLET, icon("lock", 84)), FILE)
add("btn_google_signin_dark_normal_xhdpi.91", sign_in_button(False), LOBBY)
add("btn_google_signin_dark_pressed_xhdpi.9", sign_in_button(True), LOBBY)
add("facebook-sign-in-button",
    centred(442, 142, button(397, 72, BLUE, 14).holding(icon("friends", 38), -156, -3).as_drawing()), LOW_RES)
add("yq_ui_login_rewards_google", panel_end(140, 64, TEAL, 18, top=False), LOBBY)
add("yq_ui_login_rewards_fb", panel_end(170, 58, TEAL, 18, top=False), LOBBY)
add("yq_ui_login_share", share_button(False), LOBBY)
add("yq_ui_login_share_pressed", share_button(True), LOBBY)

# The player's profile, with white and golden text
add("playerprofile_bg", panel(TEAL, 30, border=YELLOW), LOBBY)
add("whiteboxes", recess(75, 55, NIGHT), LOBBY)
add("line", plate(140, 3, TEAL.light), LOBBY)
add("line_2", plate(96, 3, TEAL.light), LOBBY)
add("acheivementsbox", square(76, circle(0, 0, 35, TEAL.edge) + icon("medal", 38, TEAL.face)), LOBBY)
add("tooltipbg", Picture(48, 48, rect(0, 0, 48, 48, ORANGE.edge, 5) + rect(0, 0, 48, 44, NIGHT.edge, 5)), LOBBY)

# Asking friends for energy
add("yq_ui_invite_invite_outerbg", panel(CREAM, 30, border=YELLOW), LOBBY)
add("yq_ui_invite_invite_innerbg", recess(60, 60, CREAM._replace(face="#f0e3b9"), 16), LOBBY)
add("yq_ui_invite_playerbg", panel(PAPER, 16), LOBBY)
add("yq_ui_invite_playermask", plate(70, 70, BLUE.light, 16).holding(icon("person", 46, BLUE.edge)), LOBBY)
add("yq_ui_invite_askbtn", button(96, 56, DEEP_GREEN), LOBBY)
add("yq_ui_invite_selectall_checkbox", check_box(36), LOBBY, FILE)
add("yq_ui_invite_selectall_checkmark", checked_box(36, GREEN), LOBBY, FILE)
add("yq_ui_invite_checkbox", check_box(30), LOBBY, FILE)
add("yq_ui_invite_checkmark", checked_box(30, GREEN), LOBBY, FILE)

# A guest's name and picture
add("yq_ui_guest_profile_border", disc(156, YELLOW.face), LOBBY)
add("yq_ui_guest_profile_mask", disc(134, BLUE.light, border=WHITE, border_width=7), LOBBY)
add("yq_ui_guest_arrowbg", plate(222, 72, VIOLET.face, border=VIOLET.edge), LOBBY)
add("yq_ui_guest_arrowbtn", disc(54, CREAM.light).holding(icon("right", 30, VIOLET.edge), dx=2), LOBBY)
add("yq_ui_guest_editbtn", half_rounded(58, 58, BROWN._replace(face=BROWN.edge), 16).holding(icon("pencil", 32)), LOBBY)
# The game writes the placeholder text in white and the name in dark brown.
add("yq_ui_guest_editbox", half_rounded(60, 58, GOLD._replace(face="#bb7430"), 16, round_left=False), LOBBY)
add("yq_ui_guest_gobtn", button(96, 68, GREEN), LOBBY)

# Alerts
add("yq_alert_tabs", panel(CREAM, 16), FILE)
add("yq_alert_clipper", plate(100, 100, BLUE.light, 20), FILE)
add("yq_alert_senderg", alert_icon(BLUE, bolt()), FILE)
add("yq_alert_coupon", alert_icon(VIOLET, gift()), FILE)
add("yq_alert_invite", alert_icon(TEAL, envelope()), FILE)
add("yq_alert_couponbg", button(72, 48, VIOLET), FILE)
add("yq_alert_close", icon_badge(34, RED, "cross", border=PAPER), FILE)
add("yq_alert_green", button(72, 48, DEEP_GREEN), LOBBY, FILE)
add("al_whitebtn", button(72, 48, PAPER), LOBBY)
add("al_timerbg", plate(72, 48, TEAL.face, 14), LOBBY)

# Achievements
add("claimbtn", centred(140, 58, button(120, 56, CREAM).as_drawing()), LOBBY)
add("check", icon_badge(54, GREEN, "check", border=PAPER), LOBBY)
add("lockicon", square(54, sticker("lock", 50, YELLOW.face, BROWN.edge)), LOBBY)
