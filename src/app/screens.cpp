#include "app/screens.h"

#include "play/game_play_scene.h"

// A function for each room of screens.
namespace {

void addShell([[maybe_unused]] ScreenFactory& screens) {
    // splash, panels[Settings], banners, userTapOnRateButton
}

void addWidgets([[maybe_unused]] ScreenFactory& screens) {
    // openWebView, showSpinner, hideSpinner
}

void addLobby([[maybe_unused]] ScreenFactory& screens) {
    // lobby
}

void addPlay(ScreenFactory& screens) { screens.play = &GamePlayScene::createScene; }

void addResults([[maybe_unused]] ScreenFactory& screens) {
    // panels[Relearning], panels[RelearningPopup]
}

void addDialogs([[maybe_unused]] ScreenFactory& screens) {
    // dialog, panels[Alerts], panels[Achievements]
}

void addSocial([[maybe_unused]] ScreenFactory& screens) {
    // panels[Chat], panels[Invite], panels[LeaderBoard], panels[HeadToHead], panels[Nearby]
}

void addStore([[maybe_unused]] ScreenFactory& screens) {
    // panels[CoinStore], panels[EnergyStore], panels[PowerUpStore], panels[Paywall], panels[DailyBonus]
}

}  // namespace

ScreenFactory gameScreens() {
    ScreenFactory screens;
    for (const auto add : {addShell, addWidgets, addLobby, addPlay, addResults, addDialogs, addSocial, addStore}) {
        add(screens);
    }
    return screens;
}
