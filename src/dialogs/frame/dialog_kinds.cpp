/*
 * Answers from a constant table how a kind of dialog looks. An entry names just what differs, and
 * its other fields keep the defaults of DialogKind; a type without an entry gets `kPlain`.
 */
#include "dialogs/frame/dialog_kinds.h"

#include <utility>

#include "engine/scene/director.h"

namespace {

using enum DialogKind::MessagePlace;

constexpr engine::Vec2 kQuestion{0.65f, 0.35f};

constexpr DialogKind kPlain;

// Those that differ from the plain one. Nothing shows the kinds that have only a number.
constexpr std::pair<POPUP_TYPE, DialogKind> kKinds[] = {
    {POPUP_TYPE{1}, {.fontSize = 22}},
    {POPUP_TYPE::Error, {.icon = "caution.png"}},
    {POPUP_TYPE::LoggedOut, {.icon = "loggedout_yarvel.png"}},
    {POPUP_TYPE::Connecting, {.icon = "loggedin_yarvel.png", .spins = true}},
    {POPUP_TYPE::NetworkRetry, {.icon = "loggedout_yarvel.png"}},
    {POPUP_TYPE::BuyCoins, {.icon = "buychips.png", .share = kQuestion, .messagePlace = WithButtons}},
    {POPUP_TYPE{10}, {.share = kQuestion, .messagePlace = WithButtons}},
    {POPUP_TYPE{12}, {.icon = "timedout.png"}},
    {POPUP_TYPE{13}, {.icon = "invitefriends.png"}},
    {POPUP_TYPE::Confirm, {.icon = "quit.png", .share = kQuestion, .messagePlace = WithButtons}},
    {POPUP_TYPE::RateUs, {.icon = "rateus.png", .share = kQuestion, .messagePlace = WithButtons}},
    {POPUP_TYPE::OneButton, {.messagePlace = High}},
    {POPUP_TYPE::Login, {.icon = "yq_login_yarvel.png", .share = {0.86f, 0.67f}, .spins = true}},
};

}  // namespace

// The reference points to a constant that lives as long as the program, so callers may keep it.
// The first matching entry wins.
const DialogKind& kindOf(POPUP_TYPE type) {
    for (const auto& [listed, kind] : kKinds) {
        if (listed == type) return kind;
    }
    return kPlain;
}

// On a screen of 1000 by 600, Confirm with its share {0.65, 0.35} gets 650 by 210, and a kind with
// the default share gets 470 by 162.
engine::Size panelSizeOf(POPUP_TYPE type) {
    const engine::Size screen = engine::visibleSize();
    const engine::Vec2 share = kindOf(type).share;
    return {share.x * screen.width, share.y * screen.height};
}
