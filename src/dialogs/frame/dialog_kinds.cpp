#include "dialogs/frame/dialog_kinds.h"

#include <iterator>

#include "engine/scene/director.h"

namespace {

using enum DialogKind::MessagePlace;

constexpr engine::Vec2 kQuestion{0.65f, 0.35f};

// By the number of the type.
constexpr DialogKind kKinds[] = {
    {},  // Message
    {.fontSize = 22},
    {.icon = "caution.png"},                                                    // Error
    {.icon = "loggedout_yarvel.png"},                                           // LoggedOut
    {.icon = "loggedin_yarvel.png", .spins = true},                             // Connecting
    {},                                                                         // Profile
    {},                                                                         // PartyInfo
    {},                                                                         // ShortNotice
    {.icon = "loggedout_yarvel.png"},                                           // NetworkRetry
    {.icon = "buychips.png", .share = kQuestion, .messagePlace = WithButtons},  // BuyCoins
    {.share = kQuestion, .messagePlace = WithButtons},
    {},  // LateJoin
    {.icon = "timedout.png"},
    {.icon = "invitefriends.png"},
    {.icon = "quit.png", .share = kQuestion, .messagePlace = WithButtons},    // Confirm
    {.icon = "rateus.png", .share = kQuestion, .messagePlace = WithButtons},  // RateUs
    {.messagePlace = High},                                                   // OneButton
    {.icon = "yq_login_yarvel.png", .share = {0.86f, 0.67f}, .spins = true},  // Login
    {},
    {},  // GuestName
};
static_assert(std::size(kKinds) == static_cast<std::size_t>(POPUP_TYPE::GuestName) + 1);

}  // namespace

const DialogKind& kindOf(POPUP_TYPE type) {
    const auto number = static_cast<std::size_t>(type);
    return kKinds[number < std::size(kKinds) ? number : 0];
}

engine::Size panelSizeOf(POPUP_TYPE type) {
    const engine::Size screen = engine::visibleSize();
    const engine::Vec2 share = kindOf(type).share;
    return {share.x * screen.width, share.y * screen.height};
}
