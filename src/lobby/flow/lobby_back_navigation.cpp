#include "lobby/flow/lobby_back_navigation.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/seat_manager.h"
#include "engine/scene/director.h"
#include "lobby/lobby_kit.h"

namespace lobby {
namespace {

constexpr int kSecondsForSecondPress = 4;

// Returns whether the player is joining a tournament, and the screen shows no other table. Returns false while the
// connection is lost.
bool isJoiningTournament() {
    return !currentGame() && controller().me().isLoggedIn() &&
           controller().table().seatState().isWaitingForTournament();
}

bool canLeaveWithoutAsking() {
    if (isTournament()) return tableState() >= TABLE_GAME_RESULT;  // the tournament is over
    if (controller().table().seatState().mayHaveMissedGameStart()) return false;
    return isPublicGame() && (tableState() < TABLE_GAME_INFO || tableState() == TABLE_DESTROYED);
}

const char* quitQuestionText() {
    if (isPartyOrPrivateGame() && tableState() <= TABLE_WAITING) return "Are you sure, you want to quit the party ?";
    if (isTournament()) return "Are you sure, you want to quit the tournament ?";
    return "Are you sure, you want to quit?";
}

}  // namespace

void LobbyBackNavigation::handleBackKey() {
    if (isJoiningTournament()) return askToLeaveTable(isJoiningTournament);
    // Cancels the request for a seat if its notice covers the screen.
    if (!currentGame() && controller().seatManager().leaveShownTableIfAny()) return pages_.resetBackToGameSelection();
    const bool isAtRest = scrollState_.currentMenu == MenuType::GameSelection && !scrollState_.isScrolling;
    if (currentGame() || !isAtRest) return gameBackButton();
    if (controller().dialogs().findDialog(DialogSlot::Party)) return controller().dialogs().removePartyDialog();
    quitAppOnSecondBackPress();
}

void LobbyBackNavigation::quitAppOnSecondBackPress() {
    const std::int64_t now = monotonicSeconds();
    if (now - std::exchange(lastBackPressTimeSeconds_, now) < kSecondsForSecondPress)
        return engine::director().closeApplication();
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Press Back Button again to Exit", 1);
}

void LobbyBackNavigation::gameBackButton() {
    playTapSound();
    if (!currentGame()) {
        controller().seatManager().leaveShownTableIfAny();
        if (controller().navigation().checkOnlineOrShowRetryDialog()) pages_.resetBackToGameSelection();
        return;
    }
    if (canLeaveWithoutAsking()) return leaveTable();
    askToLeaveTable(controller().table().makeSameTableCheck());
}

void LobbyBackNavigation::askToLeaveTable(const std::function<bool()>& isRelevant) {
    // The callback can use `this`, because the dialog is a child of the lobby's layer and is destroyed with it.
    controller().dialogs().askToQuit([this] { leaveTable(); }, isRelevant, quitQuestionText());
}

void LobbyBackNavigation::leaveTable() {
    controller().seatManager().leaveShownTableIfAny();
    pages_.resetBackToGameSelection();
}

}  // namespace lobby
