/*
 * Lets a link or an invitation to a table arrive at an awkward moment, such as on the splash,
 * without a connection or at a result. come() resets the server, picks a moment and runs its
 * function, which plays up to that moment or returns false. Then the call arrives, the player may
 * try to leave, and a lost connection returns. In some cases the player must finally reach the
 * party that has called. The referee is told before the player asks for a seat or leaves.
 */
#include "app/device/calls.h"

#include "app/trial.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/play/joining.h"
#include "practice/server.h"

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr char kHomeButton[] = "home.png";
constexpr char kAcceptButton[] = "acceptbtn.png";
constexpr char kParty[] = "1111";
constexpr float kLongestGame = 90;

}  // namespace

const std::vector<Calls::Moment> Calls::kMoments = {
    {"on the splash", &Calls::reachSplash},
    {"without a line", &Calls::missBeginning},
    {"during the search", &Calls::reachSearch},
    {"at the result", &Calls::reachResult},
    {"while the bolts fly", &Calls::reachBolts},
    {"while the bolts fly and a table comes back", &Calls::reachBoltsAndTable},
};

void Calls::come() {
    world_.house().setDelays(0);
    world_.house().setMood({});  // An earlier action may have left a server fault enabled.
    const Moment moment = dice_.oneOf(kMoments);
    trial::note("-- " + std::string(moment.name));
    if (!(this->*moment.reach)() || !referee_.isContent()) return;
    referee_.watch();
    world_.house().setEnergy(10);
    // This depends on the login and not on the chosen moment, so a splash without a finished login
    // counts as offline too.
    const bool isOffline = !world_.game().me().isLoggedIn();
    // The screen does not show yet that the game joins this party. So the player must get there even if they try to
    // leave the current screen.
    const bool mustArrive =
        (isOffline || moment.reach == &Calls::reachResult) && world_.house().person().party_code != kParty;
    const bool isCalledToParty = answerCall();
    if (dice_.happens(0.6)) lookForWayOut();
    if (isOffline) {
        trial::note("the line is back");
        world_.server().openDoor();
        world_.setNetwork(true);
        referee_.phoneIsAway();
    }
    const auto isThere = [this] {
        return world_.house().person().party_code == kParty && visitor_.isAtTheServersTable();
    };
    // liveUntil() stands first in the condition, so that play goes on after the call even if no
    // arrival is required.
    if (!life_.liveUntil(isThere, 20) && isCalledToParty && mustArrive)
        complain("rule 4: the party that has called is forgotten");
}

bool Calls::answerCall() {
    const struct {
        const char* name;
        roles::DeepLinks::Link link;
    } links[] = {{"a party's link", {{"message", kParty}}},
                 {"a link to any table", {{"join_table", "1"}}},
                 {"a tournament's link", {{"tournament", "start:open"}}},
                 {"a link to a new party", {{"create_party", "1"}}}};
    // Both limits are included: 0 to 3 choose a link, and 4, one past the last link, chooses the
    // invitation.
    const auto call = static_cast<std::size_t>(dice_.between(0, std::ssize(links)));
    if (call == std::size(links)) return acceptInvitation();
    trial::note(links[call].name);
    call == 0 ? referee_.playerFollowsPartyLink() : referee_.playerAsksForSeat();
    world_.game().deepLinks().onDataFromDeepIntegrationReceived(links[call].link);
    // The result tells come() whether to expect the player in kParty. Of the links, only the first
    // one names that party.
    return call == 0;
}

bool Calls::acceptInvitation() {
    world_.house().send(practice::Surprise::Invitation);
    visitor_.wait(1.5f);  // The invitation is sliding in.
    if (!world_.shows(kAcceptButton)) return false;
    referee_.playerAsksForSeat();
    visitor_.tap(kAcceptButton);
    return true;
}

void Calls::lookForWayOut() {
    visitor_.wait(dice_.oneOf<float>({0, 0.5}));
    trial::note("look for the way out");
    referee_.playerLeaves();
    world_.shows(kHomeButton) ? visitor_.tap(kHomeButton) : world_.pressBack();
    // The player may also answer No and stay, although the referee has already been told that they
    // leave.
    if (world_.shows("quit") && world_.shows("Yes"))
        dice_.happens(0.5) ? visitor_.answerAboutQuitting() : visitor_.tap("No");
}

// --- The moments

bool Calls::reachSplash() {
    if (!life_.reachGame()) return false;
    life_.reachSplash();
    return true;
}

// Joins a public table and loses the connection before its game begins.
bool Calls::missBeginning() {
    if (!goHome()) return false;
    visitor_.tap(kPlayButton);
    if (!life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, 10)) return false;
    trial::note("the line is lost");
    // The server stays closed when this function returns, so the game begins without the player.
    // come() or reachSearch() opens it again.
    world_.server().closeDoor();
    world_.setNetwork(false);
    return visitor_.waitUntil([this] { return visitor_.isGameRunning() && !world_.game().me().isLoggedIn(); }, 15);
}

bool Calls::reachSearch() {
    if (!missBeginning()) return false;
    referee_.watch();
    // Set before the connection returns, so that the reply about the table stays open long enough
    // for the search notice to be seen.
    makeServerLate("game:iq:activetable", static_cast<double>(dice_.between(3, 10)));
    world_.server().openDoor();
    world_.setNetwork(true);
    referee_.phoneIsAway();
    return visitor_.waitUntil([this] { return world_.shows("Checking for any previous games"); }, 15);
}

bool Calls::reachResult() {
    return life_.liveUntil([this] { return world_.shows(kHomeButton); }, kLongestGame);
}

bool Calls::reachBolts() {
    if (!goHome()) return false;
    visitor_.tap(kPlayButton);
    visitor_.wait(dice_.oneOf<float>({0, 0.5, 1}));
    return true;
}

// Starts a search for opponents just before an earlier table replies. That table has delayed the player's return for a
// long time.
bool Calls::reachBoltsAndTable() {
    constexpr double kLate = 18;
    if (!goHome()) return false;
    world_.game().joining().joinPublicTable("party", "");
    if (!life_.liveUntil([this] { return visitor_.isAtTheServersTable(); }, 10)) return false;
    const std::string table = world_.house().person().table;
    // Set only once the player has a table, so that the delay meets the return after the splash
    // and not the first joining.
    makeServerLate("game:iq:joinactivetable", kLate);
    life_.reachSplash();
    const auto isAnswerNear = [&] {
        const auto deeds = world_.house().rudeDeeds();
        // Becomes true one second before the reply is due. If the delay began at 100, the reply is
        // due at 118, and Play can be tapped after 117.
        return !deeds.empty() && world_.house().now() > deeds.back().time + kLate - 1;
    };
    if (!life_.liveUntil(isAnswerNear, kLate + 10) || !visitor_.isHome()) return false;
    referee_.playerAsksForSeat();
    visitor_.tap(kPlayButton);
    // Without a table after one second, the moment counts as reached. If a table does appear, it
    // has to be the earlier one.
    if (!visitor_.waitUntil([this] { return visitor_.isAtTheServersTable(); }, 1)) return true;
    visitor_.wait(3);
    if (world_.house().person().table != table) complain("rule 4: Play has given up the table that came back");
    return true;
}

// Allows two changes of the seat, because an earlier invitation may still lead to a table.
bool Calls::goHome() {
    referee_.playerAsksForSeat();
    const bool isHome = static_cast<bool>(visitor_.goHome());
    referee_.playerAsksForSeat();
    return isHome;
}

void Calls::makeServerLate(const char* topic, double seconds) {
    trial::note("the server is late to tell of the table");
    // Equal limits make the delay exact, which reachBoltsAndTable() needs to foresee the reply.
    // The mood lasts until it is set again, for example at the next come().
    world_.house().setMood({.rudeness = 1,
                            .kinds = {practice::Rudeness::AnswerLate},
                            .topic = topic,
                            .shortest_delay = seconds,
                            .longest_delay = seconds});
}
