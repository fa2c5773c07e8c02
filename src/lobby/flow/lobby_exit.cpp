#include "lobby/flow/lobby_exit.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/joining.h"
#include "engine/scene/director.h"
#include "lobby/lobby_kit.h"

namespace lobby {
namespace {

constexpr int kSecondsForSecondPress = 4;

bool isLeftWithoutAsking() {
    if (isTournament()) return tableState() >= TABLE_GAME_RESULT;  // the tournament is over
    // If the seat is not confirmed, the displayed state may be outdated: the game may have begun while the connection
    // was lost. So the player must confirm.
    if (!controller().table().seat().isCertain) return false;
    return isPublicGame() && (tableState() < TABLE_GAME_INFO || tableState() == TABLE_DESTROYED);
}

const char* questionAboutQuitting() {
    if (isPartyOrPrivate() && tableState() <= TABLE_WAITING) return "Are you sure, you want to quit the party ?";
    if (isTournament()) return "Are you sure, you want to quit the tournament ?";
    return "Are you sure, you want to quit?";
}

}  // namespace

void LobbyExit::backKey() {
    // Cancels the request for a seat if its notice covers the screen. The player has no other way to close that notice.
    if (!currentGame() && controller().joining().leave()) return pages_.resetBackToGameSelection();
    const bool isAtRest = travel_.currentMenu == MenuType::GameSelection && !travel_.isScrolling;
    if (currentGame() || !isAtRest) return gameBackButton();
    if (controller().dialogs().findDialog(DialogSlot::Party)) return controller().dialogs().removePartyDialog();
    quitAtSecondPress();
}

void LobbyExit::quitAtSecondPress() {
    const std::int64_t now = steadySeconds();
    if (now - std::exchange(backbuttonTimer_, now) < kSecondsForSecondPress) return engine::director().close();
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Press Back Button again to Exit", 1);
}

void LobbyExit::gameBackButton() {
    playTapSound();
    if (!currentGame()) {
        controller().joining().leave();
        if (controller().navigation().requireOnline()) pages_.resetBackToGameSelection();
        return;
    }
    if (isLeftWithoutAsking()) return leaveTable();
    // The callback can use `this`, because the dialog is a child of the lobby's layer and is destroyed with it.
    controller().dialogs().askToQuit([this] { leaveTable(); }, controller().table().presence(),
                                     questionAboutQuitting());
}

void LobbyExit::leaveTable() {
    controller().joining().leave();
    pages_.resetBackToGameSelection();
}

}  // namespace lobby
