#include "app/device/returns.h"

#include "app/trial.h"
#include "controller/entry/deep_links.h"
#include "controller/screens/scenes.h"

using practice::Rudeness;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kError[] = "Error Joining Active Game";
constexpr float kLongestGame = 90;
constexpr float kPromptly = 8;  // with the way through a curtain
constexpr float kSecondsUntilAnError = 16;
constexpr int kForEver = 1'000'000;

}  // namespace

// One that has begun.
bool Returns::reachGame() {
    const auto isInGame = [this] {
        const std::string state = world_.house().person().table_state;
        return visitor_.isAtTheServersTable() && state != "wait_for_players" && state != "results";
    };
    if (!life_.liveUntil(isInGame, kLongestGame)) return false;
    life_.live(static_cast<float>(dice_.between(0, 6)));
    return referee_.isContent() && isInGame();
}

void Returns::restart() {
    world_.restart();
    referee_.phoneIsAway();
}

void Returns::makeServerSlowToTell() {
    const bool isLate = dice_.happens(0.5);
    trial::note(isLate ? "the server is late to tell of the game" : "the server refuses to tell of the game");
    world_.house().setMood({.rudeness = 1,
                            .most = isLate ? 1 : static_cast<int>(dice_.between(2, 6)),
                            .kinds = {isLate ? Rudeness::AnswerLate : Rudeness::JustRefuse},
                            .topic = "game:iq:activetable",
                            .shortest_delay = 5,
                            .longest_delay = 20,
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Returns::startUninformed() {
    if (!reachGame()) return;
    makeServerSlowToTell();
    restart();
    if (!life_.liveUntil([this] { return visitor_.isAtGameSelection(); }, 15)) return;
    life_.live(dice_.oneOf<float>({0, 1, 3, 8}));
    if (!referee_.isContent() || !visitor_.isAtGameSelection()) return;
    if (dice_.happens(0.5)) {
        referee_.playerAsksForSeat();
        visitor_.tap(kPlayButton);
    } else {
        trial::note("back key");
        world_.pressBack();
    }
    life_.live(25);
}

void Returns::startByCreatingParty() {
    if (!reachGame()) return;
    if (dice_.happens(0.3)) makeServerSlowToTell();
    restart();
    trial::note("link to create a party");
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"create_party", "1"}});
    life_.live(15);
}

// The player has left the auto replay on.
void Returns::sleepThroughResult() {
    const auto isAtResult = [this] {
        return world_.house().person().table_state == "results" && visitor_.seesTheEnd();
    };
    if (!life_.liveUntil(isAtResult, kLongestGame)) return;
    life_.live(static_cast<float>(dice_.between(0, 4)));
    if (!referee_.isContent() || !isAtResult()) return;
    engine::director().toBackground();
    const auto hasNextBegun = [this] { return world_.house().person().table_state != "results"; };
    const bool isNext = visitor_.waitUntil(hasNextBegun, 60);
    visitor_.wait(dice_.oneOf<float>({0, 2, 10, 20}));
    const bool isByLink = dice_.happens(0.4);
    if (isByLink) {
        trial::note("link to a party");
        referee_.playerFollowsLink();
        world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
    }
    engine::director().toForeground();
    referee_.phoneIsAway();
    trial::note("the player is back");
    const bool isSeated = isByLink || !world_.house().person().table.empty();
    const auto isThere = [&] {
        return visitor_.isAtTheServersTable() && (!isByLink || world_.house().person().party_code == "1111");
    };
    if (!isNext || !isSeated || life_.liveUntil(isThere, kPromptly) || !referee_.isContent()) return;
    ADD_FAILURE() << "the way to the next game is long" << visitor_.whereabouts();
}

// The server has the player in the game, and its table refuses them or says nothing.
void Returns::beKeptOut() {
    if (!reachGame()) return;
    const bool isRefused = dice_.happens(0.6);
    const bool isRestart = dice_.happens(0.6);
    trial::note(std::string("the table ") + (isRefused ? "refuses" : "ignores") + " the player");
    world_.house().setMood({.rudeness = 1,
                            .most = kForEver,
                            .kinds = {isRefused ? Rudeness::JustRefuse : Rudeness::Ignore},
                            .topic = "game:iq:joinactivetable"});
    isRestart ? restart() : world_.house().cutLine();
    const auto isAsked = [this] { return !world_.house().rudeDeeds().empty(); };
    (void)isAsked;
    const auto isTold = [this] { return world_.shows(kError) || world_.house().person().table.empty(); };
    if (!life_.liveUntil(isTold, 30) && referee_.isContent())
        ADD_FAILURE() << "nobody tells of the failure" << visitor_.whereabouts();
    if (!isRestart || !isRefused || !referee_.isContent()) return;
    const auto isFree = [this] { return visitor_.isHome(); };
    if (!life_.liveUntil(isFree, kPromptly) && referee_.isContent())
        ADD_FAILURE() << "the game selection is not free" << visitor_.whereabouts();
}
