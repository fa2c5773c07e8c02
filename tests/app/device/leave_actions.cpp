#include "app/device/leave_actions.h"

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/scenes.h"
#include "widgets/web/web_view_layer.h"

using practice::Fault;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr float kLongestGame = 90;

}  // namespace

// Leaves the table, unless the back key would do something else now: an open panel or page handles the key itself, the
// clouds before a game block it, and at the game selection it ends the program.
void LeaveActions::leave() {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    const bool isCovered = !world_.game().panels().getOpenLayers().empty() || WebViewLayer::current();
    const auto isGameOpening = [this] {
        return world_.game().screen().runningLobby() && world_.game().screen().isCloudsAnimating();
    };
    const bool isOnTheWay = lobby && lobby->isGameSeletionMenu();
    if (!checker_.hasNoError() || isCovered || isGameOpening() || isOnTheWay || !player_.isAtAssignedTable()) return;
    checker_.allowLeave();  // The back key may leave the table without a question.
    const char* button = openLeaveQuestion();
    world_.waitUntilTapsAreAccepted();
    if (player_.isResultShown() && !world_.shows(button)) return;  // The result has closed the question.
    if (isGameOpening() || findNotice()) return;                   // The button is covered.
    checker_.expectFinalLeave();
    player_.tap(button);
}

// Leaves the table after the connection was lost. The server gets the request only after the next login.
void LeaveActions::leaveWhileOffline() {
    if (!checker_.hasNoError() || !player_.isAtAssignedTable()) return;
    checker_.allowLeave();  // The back key may leave the table without a question.
    const char* button = openLeaveQuestion();
    world_.waitUntilTapsAreAccepted();
    world_.gameServer().disconnect();
    for (int frames = 0; frames < 100 && world_.game().me().isLoggedIn(); ++frames) world_.step(0);
    const engine::Node* exit = on_screen::find(button);
    if (!exit) return;
    // A notice takes all taps now, so the player may leave later.
    if (world_.game().me().isLoggedIn() || findNotice()) return checker_.allowLeave();
    checker_.expectFinalLeave();
    world_.tapAt(engine::TestStage::centerOf(*exit));
}

// Leaves the table while the connection is dead and the game has not noticed that yet. The player may also request
// another table.
void LeaveActions::leaveOnDeadConnection() {
    if (!routine_.playUntil([this] { return player_.isAtAssignedTable(); }, kLongestGame)) return;
    routine_.playFor(random_.pickOne<float>({0, 2, 20}));
    world_.gameServer().setFaultMode({.probability = 1, .max_count = 1'000'000, .faults = {Fault::IgnoreRequest}});
    leave();
    player_.wait(random_.pickOne<float>({1, 12}));
    if (player_.isAtGameSelection() && random_.trueWithProbability(0.7)) player_.tap(kPlayButton);
    player_.wait(random_.pickOne<float>({0, 1, 8}));
    world_.gameServer().setFaultMode({});
    world_.gameServer().disconnect();
}

const char* LeaveActions::openLeaveQuestion() {
    if (world_.shows("home.png")) return "home.png";
    world_.pressBack();
    return "Yes";
}

bool LeaveActions::isInPlay() const {
    return world_.game().screen().runningPlay() && player_.isAtAssignedTable() && !player_.isResultShown();
}

// Accepts an invitation and leaves the table right after that. The server rejects both requests, perhaps with a delay.
void LeaveActions::quitAfterInvitation() {
    if (!routine_.playUntil([this] { return isInPlay(); }, kLongestGame)) return;
    world_.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    routine_.playFor(2);  // The invitation is sliding in.
    if (!checker_.hasNoError() || !world_.shows("acceptbtn.png") || !isInPlay()) return;
    const auto seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000));
    world_.gameServer().setMessageDelays(static_cast<double>(random_.between(4, 12)), seed);
    world_.gameServer().setFaultMode({.probability = 1,
                                      .max_count = 2,
                                      .faults = {Fault::RefuseWithoutEffect},
                                      .affects_only_seat_requests = true,
                                      .seed = seed});
    checker_.allowSeatRequest();
    player_.tap("acceptbtn.png");
    player_.wait(random_.pickOne<float>({0.5, 1}));
    leave();
    routine_.playFor(8);
    world_.gameServer().setMessageDelays(0);
}

// Leaves the table while a link to a party is changing the scene.
void LeaveActions::quitAfterLink() {
    if (!routine_.playUntil([this] { return isInPlay(); }, kLongestGame)) return;
    stress_run::logAction("link to a party");
    const std::string before = world_.gameServer().playerInfo().party_code;
    world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", before == "1111" ? "2222" : "1111"}});
    world_.step();
    world_.pressBack();
    world_.waitUntilTapsAreAccepted();
    checker_.allowPartyLink();
    if (!world_.shows("Yes")) return;
    // The game is returning to the table after a login. It follows the link when the player is in the lobby.
    checker_.allowLeave();
    player_.tap("Yes");
    if (!player_.waitUntil([this] { return player_.isResultShown(); }, 12)) return;
    player_.wait(1);
    world_.pressBack();
}

void LeaveActions::leaveAndReturnBy(ReturnMethod method) {
    if (!joinTableWithOthers(method)) return;
    // Waits only for a short time if the player will return by Play. A public game begins after some seconds, and Play
    // leads only to tables that have not begun.
    routine_.playFor(random_.pickOne<float>(
        {0, 1, method == ReturnMethod::Play ? 2.f : 10.f, method == ReturnMethod::Play ? 2.f : 45.f}));
    const practice::PlayerInfo seat = world_.gameServer().playerInfo();
    enableSeatFaults();
    random_.trueWithProbability(0.25) ? leaveWhileOffline() : leave();
    cutConnectionAtRandom();
    routine_.playFor(random_.pickOne<float>({0, 0.5, 2, 8}));
    if (checker_.hasNoError() && !seat.table.empty()) returnTo(seat, method);
    routine_.playFor(random_.pickOne<float>({0, 0.5, 2}));
    cutConnectionAtRandom();
}

bool LeaveActions::joinTableWithOthers(ReturnMethod method) {
    EXPECT_TRUE(player_.returnToLobby());
    checker_.allowSeatRequest();
    routine_.playFor(1);  // Runs the checker, which has not seen the return to the lobby.
    if (method == ReturnMethod::Play) {
        player_.tap(kPlayButton);
    } else {
        world_.game().seatManager().joinPublicTable("party", random_.pickOne<std::string>({"1111", "2222", ""}));
    }
    return routine_.playUntil(
        [this] { return player_.isAtAssignedTable() && !world_.gameServer().playerInfo().other_player_ids.empty(); },
        15);
}

void LeaveActions::enableSeatFaults() {
    const auto seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000));
    if (random_.trueWithProbability(0.6))
        world_.gameServer().setMessageDelays(static_cast<double>(random_.between(1, 6)), seed);
    if (random_.trueWithProbability(0.4)) return;
    world_.gameServer().setFaultMode(
        {.probability = 1,
         .faults = {random_.pickOne<Fault>({Fault::RefuseWithoutEffect, Fault::DelayRequest, Fault::ExecuteButRefuse})},
         .affects_only_seat_requests = true,
         .seed = seed});
}

void LeaveActions::cutConnectionAtRandom() {
    if (!checker_.hasNoError() || !random_.trueWithProbability(0.2)) return;
    stress_run::logAction("cut the connection");
    world_.gameServer().disconnect();
    if (random_.trueWithProbability(0.5)) (void)routine_.playUntil([this] { return player_.isOnline(); }, 20);
}

void LeaveActions::returnTo(const practice::PlayerInfo& seat, ReturnMethod method) {
    stress_run::logAction("return to " + seat.table);
    if (method == ReturnMethod::Invitation) return acceptInvitationTo(seat);
    if (method == ReturnMethod::Link) {
        checker_.allowPartyLink();
        return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", seat.party_code}});
    }
    if (!routine_.playUntil([this] { return player_.isAtGameSelection(); }, 5)) return;
    checker_.allowSeatRequest();
    if (method == ReturnMethod::Play) return player_.tap(kPlayButton);
    world_.game().seatManager().joinPublicTable("party", seat.party_code);
}

void LeaveActions::acceptInvitationTo(const practice::PlayerInfo& seat) {
    const auto field = [](const char* name, const std::string& text) {
        return "<" + std::string(name) + ">" + text + "</" + name + ">";
    };
    world_.gameServer().push("yarvel:iq:invitation", field("table_id", seat.table) + field("tabletype", "party") +
                                                         field("table_invite_password", seat.party_code) +
                                                         field("sender", seat.other_player_ids.front()) +
                                                         field("sendername", "Pixel") + field("msg", "Come back"));
    if (!routine_.playUntil([this] { return world_.shows("acceptbtn.png"); }, 10)) return;
    checker_.allowSeatRequest();
    player_.tap("acceptbtn.png");
}
