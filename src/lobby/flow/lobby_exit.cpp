#include "lobby/flow/lobby_exit.h"

#include "controller/base/current_table.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/joining.h"
#include "lobby/lobby_kit.h"
#include "lobby/waiting/party_name_box.h"
#include "lobby/waiting/party_panel.h"

namespace lobby {
namespace {

constexpr int kSecondsForSecondPress = 4;

bool isLeftWithoutAsking() {
    if (isGameType(game_type::kTournament)) return tableState() >= TABLE_GAME_RESULT;  // nothing more will come
    return isGameType(game_type::kPublic) && (tableState() < TABLE_GAME_INFO || tableState() == TABLE_DESTROYED);
}

void askToQuit(bool isParty, std::function<void()> whenSure) {
    const char* text = isParty ? "Are you sure, you want to quit the party ?" : "Are you sure, you want to quit?";
    const auto onAnswer = [whenSure = std::move(whenSure)](bool sure) {
        if (sure) whenSure();
    };
    controller().dialogs().confirm(POPUP_TYPE::Confirm, text, "Yes", "No", onAnswer, controller().table().presence());
}

void quitTableAndGame() {
    controller().joining().leave();
    controller().table().clearCurrentGame();
    controller().navigation().quit();
}

}  // namespace

void LobbyExit::backKey() {
    // On the way to a table that never comes, this key is the only way back.
    if (!table() && controller().joining().leave()) return pages_.resetBackToGameSelection();
    const bool isTravelling = travel_.isScrolling && !table();
    if (travel_.currentMenu != MenuType::GameSelection || isTravelling) return gameBackButton();
    if (PartyPanel* panel = parts_.party.panel()) panel->nameBox().editBoxReturn();
    if (controller().dialogs().findDialog(DialogSlot::Party)) return controller().dialogs().removePartyDialog();

    if (!table()) return quitAtSecondPress();
    if (isLeftWithoutAsking()) return leaveTable();
    askToQuit(tableState() == TABLE_WAITING, quitTableAndGame);
}

void LobbyExit::quitAtSecondPress() {
    const std::int64_t now = steadySeconds();
    if (now - std::exchange(backbuttonTimer_, now) < kSecondsForSecondPress) return controller().navigation().quit();
    controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Press Back Button again to Exit", 1);
}

void LobbyExit::gameBackButton() {
    playTapSound();
    if (!table()) {
        controller().joining().leave();
        if (controller().navigation().requireOnline()) pages_.resetBackToGameSelection();
        return;
    }
    if (isLeftWithoutAsking()) return leaveTable();
    const bool isParty = isGameType(game_type::kParty) || isGameType(game_type::kPrivate);
    // The question is a child of the lobby's layer, and so ends before this does.
    askToQuit(isParty && tableState() <= TABLE_WAITING, [this] { leaveTable(); });
}

void LobbyExit::leaveTable() {
    controller().joining().leave();
    pages_.resetBackToGameSelection();
}

}  // namespace lobby
