#include "widgets/errands/action_words.h"

#include "controller/game_controller.h"
#include "widgets/kit/style.h"

namespace {

void askToLogIn(GameController& game, const char* source, const std::string& text) {
    game.setLoginPopupSource(source);
    game.showloginDialog(true, text);
}

void invite(GameController& game, const ActionSource& source) {
    if (!game.isLoggedInViaFacebook()) return askToLogIn(game, source.screen, "");
    game.showInviteLayer(game_type::kPrivate);
}

void showLeaderboard(GameController& game, const ActionSource& source) {
    playTapSound();
    if (!game.isLoggedInViaFacebook()) return askToLogIn(game, source.leaderboardLogin, "Login to get LeaderBoard");
    game.getLeaderBoard(true);
}

void showAchievements(GameController& game, const ActionSource&) {
    playTapSound();
    game.getAllAchievements(true);
}

void showEnergyStore(GameController& game, const ActionSource& source) {
    game.setEnergyStoreSource(source.screen);
    game.getIAPListForEnergy();
}

void showCoinStore(GameController& game, const ActionSource& source) {
    game.setCoinStoreSource(source.screen);
    game.getIAPListForChips();
}

void askFriendsForEnergy(GameController& game, const ActionSource& source) {
    game.setFreeEnergyPopupSource(source.screen);
    game.showGetEnergyByInviteLayer();
}

void showProfile(GameController& game, const ActionSource&) {
    game.showInfoDialog("home");
    game.getPlayerInfo("", "");
}

void playParty(GameController& game, const ActionSource&) { game.joinPartyDialog(); }
void playPublic(GameController& game, const ActionSource&) { game.joinPublicTable(game_type::kPublic, ""); }
void writeToSupport(GameController& game, const ActionSource&) { game.shareViaMail(""); }

struct ActionWord {
    std::string_view word;
    bool needsServer;
    void (*run)(GameController&, const ActionSource&);
};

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
        if (!action.needsServer || controller().requireOnline()) action.run(controller(), source);
        return;
    }
}
