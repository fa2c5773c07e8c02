#include "app/device/player_routine.h"

#include "app/stress_run.h"
#include "controller/screens/dialog.h"
#include "widgets/web/web_view_layer.h"

namespace {

constexpr float kLongestGame = 90;

}  // namespace

void PlayerRoutine::playFor(float seconds) {
    (void)playUntil([] { return false; }, seconds);
}

bool PlayerRoutine::playUntil(const GameWorld::Condition& condition, float maxSeconds) {
    for (float lived = 0; lived < maxSeconds && checker_.hasNoError(); lived += SimulatedPlayer::kLookInterval) {
        if (condition()) return true;
        if (WebViewLayer::current() && random_.trueWithProbability(0.2)) closePage();
        if (random_.trueWithProbability(0.3)) answerDialog();
        player_.playOneStep();
        checker_.runChecks();
    }
    return false;
}

bool PlayerRoutine::reachRunningGame() {
    const auto isInGame = [this] { return player_.isGameRunning() && player_.isAtAssignedTable(); };
    if (!playUntil(isInGame, kLongestGame)) return false;
    playFor(static_cast<float>(random_.between(0, 6)));
    return checker_.hasNoError() && isInGame();
}

void PlayerRoutine::restartToSplash() {
    world_.restart();
    checker_.onPhoneInterrupted();
    for (int frames = 0; frames < 100 && world_.gameServer().onlinePlayerCount() == 0; ++frames) world_.step(0);
}

// Closes the page. At the end of a tournament, this also leaves the table.
void PlayerRoutine::closePage() {
    stress_run::logAction("close the page");
    checker_.allowLeave();
    world_.pressBack();
}

// Answers the open dialog. It cannot be the question about quitting, because the player has not pressed the back key.
void PlayerRoutine::answerDialog() {
    Dialog* dialog = on_screen::findNode<Dialog>();
    if (!dialog) return;
    if (isNetworkQuestion(dialog)) return player_.tap("Retry");  // The other button may end the program.
    // Closes these dialogs, because the checker would have to be told about a sign-in or a new party first.
    if (engine::as<LoginDialog>(dialog) || engine::as<PartyDialog>(dialog)) return world_.pressBack();
    player_.answer(*dialog);
}
