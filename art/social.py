"""The pictures of chat, invitations and the leaderboard."""
from kit import *

SLOT = 104  # the size of a friend in the grid, whose picture has a radius of 47
OWN_BUBBLE = YELLOW._replace(face=YELLOW.light)


def bubble_tip(tone):
    return Picture(15, 20, path("M-2 1L13 10L-2 19z", tone.face, rounding=2))


def presence_dot(tone):
    """Has the size of a whole slot, with a dot in the corner."""
    return square(SLOT, circle(35, 35, 13, WHITE) + circle(35, 35, 9.5, tone.face))


def tab(tone):
    """The left tab, whose outer corner is round like that of the box. The game mirrors it for the right tab."""
    return Picture(60, 60, rect(0, 0, 80, 80, tone.face, 14) + rect(0, 56, 60, 4, tone.edge))


add("social_foot", panel_end(96, 60, CREAM, 14, top=False), PARTY)

# Chat
add("chat_addpdm", icon_button(64, VIOLET, "list"), PARTY)
add("chat_pdmcrossbtn", icon_button(64, VIOLET, "cross"), PARTY)
add("chat_inputbox", recess(96, 60, NIGHT), PARTY)
add("chat_sendbtn", button(96, 62, GREEN), PARTY)
add("chat_ybubble", panel(OWN_BUBBLE, 18), PARTY)
add("chat_wbubble", panel(PAPER, 18), PARTY)
add("chat_yarrow", bubble_tip(OWN_BUBBLE), PARTY)
add("chat_warrow", bubble_tip(PAPER), PARTY)
add("chat_playerborder", ring(74, 4, WHITE), PARTY)
add("gp_crossbtn", icon_badge(48, RED, "cross", border=PAPER), PARTY)
add("chat_addmessagebtn", button(96, 60, YELLOW), PARTY)
add("chat_pdmbox", panel(CREAM, 12), PARTY)

# Inviting
add("topbtn_active", tab(CREAM), PARTY)
add("topbtn_deactive", tab(TEAL._replace(face=TEAL.edge, edge=NIGHT.edge)), PARTY)
add("invitegobtn", word_button(72, 64, GREEN, "GO"), PARTY)
add("invitegobtn_disabled", word_button(72, 64, GREY, "GO"), PARTY)
add("searchbar9patch", plate(96, 47, CREAM.light, 15, border=GOLD.edge, border_width=2), PARTY)
add("searchbg_9", plate(39, 39, CREAM.light, 10), PARTY)
add("magni_icon", square(46, icon("search", 27, ORANGE.edge)), PARTY)
add("selectallbg", plate(104, 43, TEAL.edge, 13), PARTY)
add("invitecheckbox", check_box(28), PARTY)
add("invite_overlay", disc(SLOT, BLUE.light, border=WHITE, border_width=5), PARTY)
add("inviteplayerbg",
    Picture(SLOT, SLOT).holding(circle(0, 0, 48, GREEN.face, fill_opacity=.55, stroke=GREEN.edge, stroke_width=6)
                                + sticker("check", 56, outline=GREEN.edge)), PARTY)
add("invite_online", presence_dot(GREEN), PARTY)
add("invite_offline", presence_dot(GREY), PARTY)
add("party_gamefriend_icon", badge(34, VIOLET, border=PAPER).holding(owl_face(), dy=2, scale=.23), PARTY)
add("party_fb_icon", icon_badge(34, BLUE, "friends", border=PAPER), PARTY)

# The leaderboard
add("lb_createparty_ebl", button(96, 62, VIOLET), LOBBY)
add("lb_createparty_dbl", button(96, 62, GREY), LOBBY)
add("yq_lb_btn_trophy", square(42, trophy(), scale=.62, dy=-2), PARTY)
add("yq_lb_trophy", square(48, circle(0, 0, 23.5, TEAL.edge) + at(0, 1, trophy(), scale=.52)), PARTY)
add("challenge_box", check_box(44), PARTY)
add("checkbox", checked_box(44, GREEN), PARTY)
add("online_patch", plate(33, 98, GREEN.edge, 0), PARTY)
add("offline_patch", plate(33, 98, GREY.edge, 0), PARTY)
add("sdf", disc(80, BLUE.light, border=WHITE, border_width=5), PARTY)
