/*
 * Turns an action name into a call of one of the small functions below. runServerAction looks the
 * name up in kServerActions, checks the connection if the entry asks for it, and hands the
 * controller and the caller's ActionSource to the entry's function. Functions that open a store or
 * the login dialog first leave the source's text with the store object, so the order of their
 * calls matters.
 */
#include "widgets/actions/server_actions.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/seat_manager.h"
#include "controller/social/leaderboards.h"
#include "controller/social/sharing.h"
#include "widgets/kit/style.h"

namespace {

void askToLogIn(GameController& game, const char* source, const std::string& text) {
    game.store().setLoginPopupSource(source);
    game.dialogs().showloginDialog(true, text);
}

void invite(GameController& game, const ActionSource& source) {
    // This action runs without the connection check, so the login is its only condition; the
    // `return` keeps the invite layer closed while the login dialog is shown.
    if (!game.me().isLoggedInViaFacebook()) return askToLogIn(game, source.screenName, "");
    game.panels().showInviteLayer();
}

void showLeaderboard(GameController& game, const ActionSource& source) {
    playTapSound();
    if (!game.me().isLoggedInViaFacebook())
        return askToLogIn(game, source.leaderboardLoginScreenName, "Login to get LeaderBoard");
    game.leaderboards().getLeaderBoard(true);
}

void showAchievements(GameController& game, const ActionSource&) {
    playTapSound();
    game.achievements().getAllAchievements(true);
}

void showEnergyStore(GameController& game, const ActionSource& source) {
    game.store().setEnergyStoreSource(source.screenName);
    game.store().getIAPListForEnergy();
}

void showCoinStore(GameController& game, const ActionSource& source) {
    game.store().setCoinStoreSource(source.screenName);
    game.store().getIAPListForChips();
}

void askFriendsForEnergy(GameController& game, const ActionSource& source) {
    game.store().setFreeEnergyPopupSource(source.screenName);
    game.dialogs().showGetEnergyByInviteLayer();
}

void showProfile(GameController& game, const ActionSource&) {
    game.profiles().showInfoDialog();
    game.profiles().getPlayerInfo("", "");
}

void playParty(GameController& game, const ActionSource&) { game.party().joinPartyDialog(); }
void playPublic(GameController& game, const ActionSource&) {
    game.seatManager().joinPublicTable(game_type::kPublic, "");
}
void writeToSupport(GameController& game, const ActionSource&) { game.sharing().shareViaMail(""); }

// All actions share one signature so that a plain function pointer can hold them; those that do
// not use the source leave that parameter unnamed.
struct ServerAction {
    std::string_view word;
    bool needsServer;
    void (*run)(GameController&, const ActionSource&);
};

// A new action needs a function above and a row here. Names are compared exactly, including case,
// and the first matching row wins.
constexpr ServerAction kServerActions[] = {
    {"invite", false, invite},
    {"leaderboard", true, showLeaderboard},
    {"playparty", false, playParty},
    {"achievements", true, showAchievements},
    {"energystore", true, showEnergyStore},
    {"coinstore", true, showCoinStore},
    {"help&support", false, writeToSupport},
    {"playpublic", true, playPublic},
    {"energybyinvite", false, askFriendsForEnergy},
    {"profileinfo", true, showProfile},
};

}  // namespace

void runServerAction(std::string_view actionName, const ActionSource& source) {
    for (const ServerAction& action : kServerActions) {
        if (action.word != actionName) continue;
        // The check can open the retry dialog, so `||` skips it for actions such as "playparty".
        // For "coinstore" it is called, and a false result means that `run` is not.
        if (!action.needsServer || controller().navigation().checkOnlineOrShowRetryDialog())
            action.run(controller(), source);
        return;
    }
}
