/*
 * Brings the player to a moment at which the game is between tables or offline, follows a link or
 * an invitation there, and checks that a call to a party is not lost. inviteAtRandomMoment() runs
 * the whole action: it picks the moment, makes the call, may try to leave, restores the connection
 * and plays on. The reach methods return false if their moment did not come, and the action then
 * ends early. The checker is told in advance of a seat request or an exit. Delays set for one
 * moment last until the next action clears them.
 */
#include "app/device/invitation_actions.h"

#include "app/stress_run.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/play/seat_manager.h"
#include "practice/server.h"

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kHomeButton[] = "home.png";
constexpr char kAcceptButton[] = "acceptbtn.png";
constexpr char kParty[] = "1111";
constexpr float kLongestGame = 90;

}  // namespace

const std::vector<InvitationActions::Moment> InvitationActions::kMoments = {
    {"on the splash screen", &InvitationActions::reachSplash},
    {"while offline", &InvitationActions::missGameStart},
    {"while the game looks for its table", &InvitationActions::reachSearch},
    {"on the result screen", &InvitationActions::reachResult},
    {"during the search for opponents", &InvitationActions::reachOpponentSearch},
    {"during the search for opponents, with a late reply of another table",
     &InvitationActions::reachOpponentSearchWithLateTable},
};

void InvitationActions::inviteAtRandomMoment() {
    world_.gameServer().setMessageDelays(0);
    world_.gameServer().setFaultMode({});  // An earlier action may have left a server fault enabled.
    const Moment moment = random_.pickOne(kMoments);
    stress_run::logAction("-- " + std::string(moment.name));
    if (!(this->*moment.reach)() || !checker_.hasNoError()) return;
    checker_.runChecks();
    world_.gameServer().setEnergy(10);
    // Taken from the login and not from the chosen moment, and read before the call, because the
    // steps below restore the connection only if it was missing here.
    const bool isOffline = !world_.game().me().isLoggedIn();
    // The screen does not show yet that the game joins this party. So the player must get there even if they try to
    // leave the current screen.
    const bool mustArrive = (isOffline || moment.reach == &InvitationActions::reachResult) &&
                            world_.gameServer().playerInfo().party_code != kParty;
    const bool isCalledToParty = followLinkOrInvitation();
    if (random_.trueWithProbability(0.6)) tryToLeave();
    if (isOffline) {
        stress_run::logAction("the connection is back");
        world_.xmppServer().acceptConnections();
        world_.setNetwork(true);
        checker_.onPhoneInterrupted();
    }
    // playUntil() stands first, so the story goes on for up to 20 seconds after any call, even if
    // no arrival is demanded. An error needs all three: the time ran out, the call led to the
    // party, and the moment demands arrival.
    if (!routine_.playUntil([this] { return isAtParty(); }, 20) && isCalledToParty && mustArrive)
        reportError("rule 4: the player did not reach the party of the link");
}

bool InvitationActions::isAtParty() const {
    return world_.gameServer().playerInfo().party_code == kParty && player_.isAtAssignedTable();
}

bool InvitationActions::followLinkOrInvitation() {
    const struct {
        const char* name;
        roles::DeepLinks::Link link;
    } links[] = {{"link to a party", {{"message", kParty}}},
                 {"link to a public table", {{"join_table", "1"}}},
                 {"link to a tournament", {{"tournament", "start:open"}}},
                 {"link to create a party", {{"create_party", "1"}}}};
    // The upper bound is included. With four links, the values 0 to 3 choose a link and 4 chooses
    // the invitation.
    const auto choice = static_cast<std::size_t>(random_.between(0, std::ssize(links)));
    if (choice == std::size(links)) return acceptInvitation();
    stress_run::logAction(links[choice].name);
    choice == 0 ? checker_.allowPartyLink() : checker_.allowSeatRequest();
    world_.game().deepLinks().onDataFromDeepIntegrationReceived(links[choice].link);
    return choice == 0;
}

bool InvitationActions::acceptInvitation() {
    world_.gameServer().triggerEvent(practice::ServerEvent::Invitation);
    player_.wait(1.5f);  // The invitation is sliding in.
    if (!world_.shows(kAcceptButton)) return false;
    checker_.allowSeatRequest();
    player_.tap(kAcceptButton);
    return true;
}

void InvitationActions::tryToLeave() {
    player_.wait(random_.pickOne<float>({0, 0.5}));
    world_.waitUntilTapsAreAccepted();
    if (isAtParty()) return;  // The new table has already opened.
    stress_run::logAction("try to leave the screen");
    checker_.allowLeave();
    world_.shows(kHomeButton) ? player_.tap(kHomeButton) : world_.pressBack();
    if (world_.shows("quit") && world_.shows("Yes"))
        random_.trueWithProbability(0.5) ? player_.answerQuitQuestion() : player_.tap("No");
}

// --- The moments

bool InvitationActions::reachSplash() {
    // Needs a running game first, so that the program restarts with a table to return to.
    if (!routine_.reachRunningGame()) return false;
    routine_.restartToSplash();
    return true;
}

// Joins a public table and loses the connection before its game begins.
bool InvitationActions::missGameStart() {
    if (!returnToLobby()) return false;
    player_.tap(kPlayButton);
    if (!routine_.playUntil([this] { return player_.isAtAssignedTable(); }, 10)) return false;
    stress_run::logAction("the connection is lost");
    world_.xmppServer().refuseConnections();
    world_.setNetwork(false);
    // On success the connection is still refused. inviteAtRandomMoment() restores it after the
    // call, and reachSearch() does so itself.
    return player_.waitUntil([this] { return player_.isGameRunning() && !world_.game().me().isLoggedIn(); }, 15);
}

bool InvitationActions::reachSearch() {
    if (!missGameStart()) return false;
    checker_.runChecks();
    // The delay must be in place before the line returns, or the first question about the table
    // could be answered at once. It gives the search 3 to 10 seconds, in which the call can
    // arrive.
    delayRepliesAbout("game:iq:activetable", static_cast<double>(random_.between(3, 10)));
    world_.xmppServer().acceptConnections();
    world_.setNetwork(true);
    checker_.onPhoneInterrupted();
    return player_.waitUntil([this] { return world_.shows("Checking for any previous games"); }, 15);
}

bool InvitationActions::reachResult() {
    return routine_.playUntil([this] { return world_.shows(kHomeButton); }, kLongestGame);
}

bool InvitationActions::reachOpponentSearch() {
    if (!returnToLobby()) return false;
    player_.tap(kPlayButton);
    player_.wait(random_.pickOne<float>({0, 0.5, 1}));
    return true;
}

// Starts a search for opponents just before an earlier table replies. That table has delayed the player's return for a
// long time.
bool InvitationActions::reachOpponentSearchWithLateTable() {
    constexpr double kLate = 18;
    if (!returnToLobby()) return false;
    world_.game().seatManager().joinPublicTable("party", "");
    if (!routine_.playUntil([this] { return player_.isAtAssignedTable(); }, 10)) return false;
    const std::string table = world_.gameServer().playerInfo().table;
    // Set before the restart, so that it catches the request with which the game returns to its
    // table.
    delayRepliesAbout("game:iq:joinactivetable", kLate);
    routine_.restartToSplash();
    const auto isAnswerNear = [&] {
        const auto faults = world_.gameServer().injectedFaults();
        // True from one second before the late reply is due. A request delayed at second 100 is
        // due at 118, so this holds from just after 117.
        return !faults.empty() && world_.gameServer().now() > faults.back().time + kLate - 1;
    };
    if (!routine_.playUntil(isAnswerNear, kLate + 10) || !player_.isIdleInLobby()) return false;
    checker_.allowSeatRequest();
    player_.tap(kPlayButton);
    // No table within a second means that the search is still running, which is the moment wanted.
    // A table this soon has to be the earlier one, and three seconds later it must still be the
    // player's table.
    if (!player_.waitUntil([this] { return player_.isAtAssignedTable(); }, 1)) return true;
    player_.wait(3);
    if (world_.gameServer().playerInfo().table != table)
        reportError("rule 4: the Play button has replaced the table that the player returned to");
    return true;
}

// Allows two changes of the seat, because an earlier invitation may still lead to a table.
bool InvitationActions::returnToLobby() {
    checker_.allowSeatRequest();
    const bool isHome = static_cast<bool>(player_.returnToLobby());
    checker_.allowLeavingUnseenTable();  // The player may have seen and left a game since the last check.
    // Covers the seat that the callers take next, as they tap Play or join a table without asking
    // the checker again.
    checker_.allowSeatRequest();
    return isHome;
}

// Probability 1 and equal bounds delay each request on the topic by exactly the given time. The
// setting stays after the moment is reached, so it still applies during the call.
void InvitationActions::delayRepliesAbout(const char* topic, double seconds) {
    stress_run::logAction("the server delays its replies about the table");
    world_.gameServer().setFaultMode({.probability = 1,
                                      .faults = {practice::Fault::DelayRequest},
                                      .topic = topic,
                                      .min_request_delay_seconds = seconds,
                                      .max_request_delay_seconds = seconds});
}
