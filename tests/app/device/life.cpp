#include "app/device/life.h"

#include "app/trial.h"
#include "controller/screens/dialog.h"
#include "widgets/web/web_view_layer.h"

namespace {

constexpr float kLongestGame = 90;

}  // namespace

void Life::live(float seconds) {
    (void)liveUntil([] { return false; }, seconds);
}

bool Life::liveUntil(const GameWorld::Condition& condition, float atMostSeconds) {
    for (float lived = 0; lived < atMostSeconds && referee_.isContent(); lived += Visitor::kGlance) {
        if (condition()) return true;
        if (WebViewLayer::current() && dice_.happens(0.2)) closePage();
        if (dice_.happens(0.3)) answerDialog();
        visitor_.play();
        referee_.watch();
    }
    return false;
}

bool Life::reachGame() {
    const auto isInGame = [this] { return visitor_.isGameRunning() && visitor_.isAtTheServersTable(); };
    if (!liveUntil(isInGame, kLongestGame)) return false;
    live(static_cast<float>(dice_.between(0, 6)));
    return referee_.isContent() && isInGame();
}

void Life::reachSplash() {
    world_.restart();
    referee_.phoneIsAway();
    for (int frames = 0; frames < 100 && world_.house().online() == 0; ++frames) world_.step(0);
}

// Closes the page. At the end of a tournament, this also leaves the table.
void Life::closePage() {
    trial::note("close the page");
    referee_.playerLeaves();
    world_.pressBack();
}

// Answers the open dialog. It cannot be the question about quitting, because the player has not pressed the back key.
void Life::answerDialog() {
    Dialog* dialog = sight::findNode<Dialog>();
    if (!dialog) return;
    if (isAboutNetwork(dialog)) return visitor_.tap("Retry");  // The other button may end the program.
    // Closes these dialogs, because the checker would have to be told about a sign-in or a new party first.
    if (engine::as<LoginDialog>(dialog) || engine::as<PartyDialog>(dialog)) return world_.pressBack();
    visitor_.answer(*dialog);
}
