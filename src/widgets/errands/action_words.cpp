/*
 * Runs what a word from the server stands for. runActionWord finds the word's row in kActionWords,
 * and the row decides whether the player must be online and which function is called. Each
 * function passes the request on to one part of the controller; invitations and the leaderboard
 * turn to askToLogIn when the player is not logged in via Facebook.
 */
#include "widgets/errands/action_words.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/economy/achievements.h"
#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/social/leaderboards.h"
#include "controller/social/sharing.h"
#include "widgets/kit/style.h"

namespace {

void askToLogIn(GameController& game, const char* source, const std::string& text) {
    // Set before the dialog opens, so the source is already in place when the player answers it.
    game.store().setLoginPopupSource(source);
    game.dialogs().showloginDialog(true, text);
}

void invite(GameController& game, const ActionSource& source) {
    if (!game.me().isLoggedInViaFacebook()) return askToLogIn(game, source.screen, "");
    game.panels().showInviteLayer();
}

void showLeaderboard(GameController& game, const ActionSource& source) {
    // Comes before the login check, so the tap is heard even if only the login dialog opens.
    playTapSound();
    // `leaderboardLogin` takes the value of `screen` when the caller leaves it out, so a source is
    // passed on either way.
    if (!game.me().isLoggedInViaFacebook())
        return askToLogIn(game, source.leaderboardLogin, "Login to get LeaderBoard");
    game.leaderboards().getLeaderBoard(true);
}

void showAchievements(GameController& game, const ActionSource&) {
    playTapSound();
    game.achievements().getAllAchievements(true);
}

void showEnergyStore(GameController& game, const ActionSource& source) {
    game.store().setEnergyStoreSource(source.screen);
    game.store().getIAPListForEnergy();
}

void showCoinStore(GameController& game, const ActionSource& source) {
    game.store().setCoinStoreSource(source.screen);
    game.store().getIAPListForChips();
}

void askFriendsForEnergy(GameController& game, const ActionSource& source) {
    game.store().setFreeEnergyPopupSource(source.screen);
    game.dialogs().showGetEnergyByInviteLayer();
}

void showProfile(GameController& game, const ActionSource&) {
    game.profiles().showInfoDialog();
    game.profiles().getPlayerInfo("", "");
}

void playParty(GameController& game, const ActionSource&) { game.party().joinPartyDialog(); }
void playPublic(GameController& game, const ActionSource&) { game.joining().joinPublicTable(game_type::kPublic, ""); }
void writeToSupport(GameController& game, const ActionSource&) { game.sharing().shareViaMail(""); }

// `needsServer` is checked by runActionWord, not by the function in `run`, so calling that
// function directly would bypass the check.
struct ActionWord {
    std::string_view word;
    bool needsServer;
    void (*run)(GameController&, const ActionSource&);
};

// The rows can be constexpr because they hold only literals, flags and function addresses; `word`
// points to a literal and never dangles.
constexpr ActionWord kActionWords[] = {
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

void runActionWord(std::string_view word, const ActionSource& source) {
    for (const ActionWord& action : kActionWords) {
        if (action.word != word) continue;
        // For "invite" the left side is already true and requireOnline is not called. For
        // "playpublic" its result decides whether the action runs.
        if (!action.needsServer || controller().navigation().requireOnline()) action.run(controller(), source);
        // Ends the search even if the action was held back, since the word has been found.
        return;
    }
}
