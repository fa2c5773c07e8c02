#include "app/device/departures.h"

#include "app/trial.h"
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/screens/scenes.h"
#include "widgets/web/web_view_layer.h"

using practice::Rudeness;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr float kLongestGame = 90;

}  // namespace

// Leaves the table, unless the back key would do something else now: an open panel or page handles the key itself, and
// at the game selection the key ends the program.
void Departures::leave() {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    const bool isCovered = !world_.game().panels().openLayers().empty() || WebViewLayer::current();
    const bool isOnTheWay = lobby && lobby->isGameSeletionMenu();
    if (!referee_.isContent() || isCovered || isOnTheWay || !visitor_.isAtTheServersTable()) return;
    referee_.playerLeaves();  // The back key may leave the table without a question.
    const char* button = reachForTheExit();
    world_.awaitNewcomer();
    if (visitor_.seesTheEnd() && !world_.shows(button)) return;  // The result has closed the question.
    referee_.playerLeavesForGood();
    visitor_.tap(button);
}

// Leaves the table after the connection was lost. The server gets the request only after the next login.
void Departures::leaveWithoutALine() {
    if (!referee_.isContent() || !visitor_.isAtTheServersTable()) return;
    referee_.playerLeaves();  // The back key may leave the table without a question.
    const char* button = reachForTheExit();
    world_.awaitNewcomer();
    world_.house().cutLine();
    for (int frames = 0; frames < 100 && world_.game().me().isLoggedIn(); ++frames) world_.step(0);
    const engine::Node* exit = sight::find(button);
    if (!exit) return;
    // A notice takes all taps now, so the player may leave later.
    if (world_.game().me().isLoggedIn()) return referee_.playerLeaves();
    referee_.playerLeavesForGood();
    world_.tapAt(engine::Stage::middleOf(*exit));
}

// Leaves the table while the connection is dead and the game has not noticed that yet. The player may also request
// another table.
void Departures::leaveOnADeadLine() {
    if (!life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, kLongestGame)) return;
    life_.live(dice_.oneOf<float>({0, 2, 20}));
    world_.house().setMood({.rudeness = 1, .most = 1'000'000, .kinds = {Rudeness::Ignore}});
    leave();
    visitor_.wait(dice_.oneOf<float>({1, 12}));
    if (visitor_.isAtGameSelection() && dice_.happens(0.7)) visitor_.tap(kPlayButton);
    visitor_.wait(dice_.oneOf<float>({0, 1, 8}));
    world_.house().setMood({});
    world_.house().cutLine();
}

const char* Departures::reachForTheExit() {
    if (world_.shows("home.png")) return "home.png";
    world_.pressBack();
    return "Yes";
}

bool Departures::isInPlay() const {
    return world_.game().screen().runningPlay() && visitor_.isAtTheServersTable() && !visitor_.seesTheEnd();
}

// Accepts an invitation and leaves the table right after that. The server rejects both requests, perhaps with a delay.
void Departures::quitAfterInvitation() {
    if (!life_.liveUntil([this] { return isInPlay(); }, kLongestGame)) return;
    world_.house().send(practice::Surprise::Invitation);
    life_.live(2);  // The invitation is sliding in.
    if (!referee_.isContent() || !world_.shows("acceptbtn.png") || !isInPlay()) return;
    const auto seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000));
    world_.house().setDelays(static_cast<double>(dice_.between(4, 12)), seed);
    world_.house().setMood(
        {.rudeness = 1, .most = 2, .kinds = {Rudeness::JustRefuse}, .spares_all_but_seats = true, .seed = seed});
    referee_.playerAsksForSeat();
    visitor_.tap("acceptbtn.png");
    visitor_.wait(dice_.oneOf<float>({0.5, 1}));
    leave();
    life_.live(8);
    world_.house().setDelays(0);
}

// Leaves the table while a link to a party is changing the scene.
void Departures::quitAfterLink() {
    if (!life_.liveUntil([this] { return isInPlay(); }, kLongestGame)) return;
    trial::note("link to a party");
    const std::string before = world_.house().person().party_code;
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", before == "1111" ? "2222" : "1111"}});
    world_.step();
    world_.pressBack();
    world_.awaitNewcomer();
    if (!world_.shows("Yes")) return referee_.playerFollowsPartyLink();
    referee_.playerLeaves();
    visitor_.tap("Yes");
}

void Departures::comeBackBy(Way way) {
    if (!joinOthers(way)) return;
    // Waits only for a short time if the player will return by Play. A public game begins after some seconds, and Play
    // leads only to tables that have not begun.
    life_.live(dice_.oneOf<float>({0, 1, way == Way::Play ? 2.f : 10.f, way == Way::Play ? 2.f : 45.f}));
    const practice::Person seat = world_.house().person();
    meetTrouble();
    dice_.happens(0.25) ? leaveWithoutALine() : leave();
    cutLineAtTimes();
    life_.live(dice_.oneOf<float>({0, 0.5, 2, 8}));
    if (referee_.isContent() && !seat.table.empty()) returnTo(seat, way);
    life_.live(dice_.oneOf<float>({0, 0.5, 2}));
    cutLineAtTimes();
}

bool Departures::joinOthers(Way way) {
    EXPECT_TRUE(visitor_.goHome());
    referee_.playerAsksForSeat();
    life_.live(1);  // Runs the checker, which has not seen the return to the lobby.
    if (way == Way::Play) {
        visitor_.tap(kPlayButton);
    } else {
        world_.game().joining().joinPublicTable("party", dice_.oneOf<std::string>({"1111", "2222", ""}));
    }
    return life_.liveUntil([this] { return visitor_.isAtTheServersTable() && !world_.house().person().others.empty(); },
                           15);
}

void Departures::meetTrouble() {
    const auto seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000));
    if (dice_.happens(0.6)) world_.house().setDelays(static_cast<double>(dice_.between(1, 6)), seed);
    if (dice_.happens(0.4)) return;
    world_.house().setMood(
        {.rudeness = 1,
         .kinds = {dice_.oneOf<Rudeness>({Rudeness::JustRefuse, Rudeness::AnswerLate, Rudeness::DoAndRefuse})},
         .spares_all_but_seats = true,
         .seed = seed});
}

void Departures::cutLineAtTimes() {
    if (!referee_.isContent() || !dice_.happens(0.2)) return;
    trial::note("cut the line");
    world_.house().cutLine();
    if (dice_.happens(0.5)) (void)life_.liveUntil([this] { return visitor_.isOnline(); }, 20);
}

void Departures::returnTo(const practice::Person& seat, Way way) {
    trial::note("come back to " + seat.table);
    if (way == Way::Invitation) return acceptInvitationTo(seat);
    if (way == Way::Link) {
        referee_.playerFollowsPartyLink();
        return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", seat.party_code}});
    }
    if (!life_.liveUntil([this] { return visitor_.isAtGameSelection(); }, 5)) return;
    referee_.playerAsksForSeat();
    if (way == Way::Play) return visitor_.tap(kPlayButton);
    world_.game().joining().joinPublicTable("party", seat.party_code);
}

void Departures::acceptInvitationTo(const practice::Person& seat) {
    const auto field = [](const char* name, const std::string& text) {
        return "<" + std::string(name) + ">" + text + "</" + name + ">";
    };
    world_.house().push("yarvel:iq:invitation", field("table_id", seat.table) + field("tabletype", "party") +
                                                    field("table_invite_password", seat.party_code) +
                                                    field("sender", seat.others.front()) +
                                                    field("sendername", "Pixel") + field("msg", "Come back"));
    if (!life_.liveUntil([this] { return world_.shows("acceptbtn.png"); }, 10)) return;
    referee_.playerAsksForSeat();
    visitor_.tap("acceptbtn.png");
}
