/*
 * Performs one random action per step on the game or its surroundings: touches, keys, typed text,
 * links, network loss, server events and faults, or just the passing of time. step draws the
 * action from the weighted table in actions, and the actions log what they do. Three flags
 * remember the background, a lost network and a server that does not read, because these states
 * outlast a step. step may end them at random, and restoreNormalState ends them all.
 */
#include "app/device/monkey.h"

#include <limits>

#include "app/simulated_player.h"
#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/screens/scenes.h"
#include "engine/drawing/drawing_order.h"
#include "practice/server.h"

using engine::director;
using engine::Vec2;
using practice::ServerEvent;

namespace {

using Texts = std::vector<std::string>;

// Input for type. Besides plain words, it has text that runs from right to left, format
// specifiers, markup, control characters, bytes that are not valid UTF-8 and a word of 300
// letters.
const Texts kWords = {"1111",      "2222",     "7",    " ",        "Zoë 🎉",        "مرحبا", "%s%n%d",
                      "'; DROP--", "<a>&amp;", "\n\t", "\xff\xc3", "../../secret", ":)",    std::string(300, 'W')};

// openLink adds the question mark and replaces SITE with the address of the test server.
const Texts kLinks = {
    "message=1111",
    "message=2222",
    "message=nobody%27s",
    "message=",
    "join_table=1",
    "create_party=1",
    "open_product_store=1",
    "open_energy_store=1",
    "open_powerup_store=1",
    "coin_sku=com.quobi.chips.500",
    "energy_sku=com.quobi.energy.carrots",
    "coin_sku=%00%ff",
    "logintype=google",
    "logintype=fb",
    "open_window=leaderboard",
    "open_window=invite",
    "open_window=achievement",
    "open_window=alert",
    "tournament=start:open",
    "tournament=start:gold",
    "tournament=start",
    "tournament_sku=:",
    "whatsapp=a%26msg%3Db",
    "show_mail_composer=true",
    "delete_account_request=1",
    "delete_account_request_cancel=1",
    "openweb=internal&url=SITE/tournaments",
    "openweb=internal&url=SITE/help",
    "openweb=external&url=SITE/help",
    "openweb=internal&url=file:///etc/passwd",
    "&&=%",
};

std::string describe(Vec2 point) {
    return std::to_string(static_cast<int>(point.x)) + ", " + std::to_string(static_cast<int>(point.y));
}

// Returns the text between the start tag and the end tag of the element.
std::string contentOf(const practice::Element& element) {
    // Searches from both ends, so nested elements stay whole. In an element that is closed within
    // its own start tag, the last opening bracket comes before the first closing one, and the
    // result is empty.
    const std::size_t begin = element.source.find('>') + 1;
    const std::size_t end = element.source.rfind('<');
    return end > begin ? element.source.substr(begin, end - begin) : "";
}

}  // namespace

// The weights count relative to their sum, now 1044, so tapButton gets about a quarter of the
// draws. A new or moved entry changes what an old seed replays.
const std::vector<Monkey::Action>& Monkey::actions() {
    static const std::vector<Action> all = {
        {260, &Monkey::tapButton},
        {70, &Monkey::tapListeningNode},
        {70, &Monkey::tapAnywhere},
        {90, &Monkey::moveFinger},
        {50, &Monkey::drag},
        {10, &Monkey::turnWheel},
        {30, &Monkey::pressKey},
        {50, &Monkey::type},
        {6, &Monkey::toggleBackground},
        {10, &Monkey::openLink},
        {3, &Monkey::toggleNetwork},
        {10, &Monkey::sendRandomEvent},
        {15, &Monkey::repeatEarlierPush},
        {4, &Monkey::changeBalances},
        {240, &Monkey::runShortFrame},
        {82, &Monkey::runLongFrames},
        {40, &Monkey::toggleServerLag},
        {4, &Monkey::enableServerFaults},
    };
    return all;
}

void Monkey::step() {
    // Each step takes one number from stepSeeds_ and builds its own generator from it. So an
    // action that draws more or fewer numbers than before does not shift the random choices of
    // later steps.
    random_ = practice::RandomSource(stepSeeds_.between(0, std::numeric_limits<std::int32_t>::max()));
    // Left to these draws alone, the states last about 5, 33 and 12 steps on average. An action
    // from the table may end them sooner.
    if (isInBackground_ && random_.trueWithProbability(0.2)) toggleBackground();
    if (!hasNetwork_ && random_.trueWithProbability(0.03)) toggleNetwork();
    if (isLagging_ && random_.trueWithProbability(0.08)) toggleServerLag();

    int weights = 0;
    for (const Action& action : actions()) weights += action.weight;
    auto choice = random_.between(0, weights - 1);
    auto action = actions().begin();
    // Walks along the table and subtracts the weights. A choice of 300 passes tapButton (260),
    // leaves 40, and stops at tapListeningNode (70). The choice is below the sum, so the loop
    // stops before the end of the table.
    for (; choice >= action->weight; ++action) choice -= action->weight;
    (this->*action->perform)();

    if (random_.trueWithProbability(0.7)) world_.step(0);  // Otherwise two actions happen in the same frame.
    restartIfEnded();
}

// The toggles are called only while their flag shows a disturbance, so here they can only end it.
// The faults are switched off before processUntilIdle, so that they do not affect the remaining
// work. That work may still end the program, so the check for a restart comes last.
void Monkey::restoreNormalState() {
    world_.stage().cancelTouch();
    if (isInBackground_) toggleBackground();
    if (!hasNetwork_) toggleNetwork();
    if (isLagging_) toggleServerLag();
    world_.gameServer().setFaultMode({});
    world_.processUntilIdle();
    restartIfEnded();
}

void Monkey::restartIfEnded() {
    if (!director().hasProgramEnded()) return;
    stress_run::logAction("restart the program");
    world_.restart();
    world_.step(0);
    // isLagging_ keeps its value, because it describes the server and not the program.
    isInBackground_ = false;
    hasNetwork_ = true;
}

// --- Touches and keys. They do nothing while the game is in the background.

Vec2 Monkey::randomPoint() {
    const engine::Size screen = engine::visibleSize();
    return {static_cast<float>(random_.between(0, static_cast<int>(screen.width))),
            static_cast<float>(random_.between(0, static_cast<int>(screen.height)))};
}

void Monkey::tapAt(Vec2 point) {
    if (isInBackground_) return;
    stress_run::logAction("tap " + describe(point));
    world_.stage().tap(point);
}

// Prefers the buttons in front, because those behind are often covered.
void Monkey::tapButton() {
    if (!director().runningScene()) return;
    const std::vector<Vec2> buttons = enabledButtonCenters(*director().runningScene());
    if (buttons.empty()) return tapAnywhere();
    // Signed, because last - 3 may be negative. With ten buttons, half of the draws choose among
    // the last four (6 to 9), the others among all (0 to 9).
    const auto last = static_cast<std::int64_t>(buttons.size()) - 1;
    tapAt(buttons[random_.between(random_.trueWithProbability(0.5) ? std::max<std::int64_t>(0, last - 3) : 0, last)]);
}

// Taps a node that has its own listener, such as a list row or an edit box.
void Monkey::tapListeningNode() {
    if (!director().runningScene()) return;
    std::vector<Vec2> centers;
    const engine::DrawingOrder order(*director().runningScene());
    for (const engine::DrawItem& drawn : order.items()) {
        if (!drawn.node->listeners().empty()) centers.push_back(engine::TestStage::centerOf(*drawn.node));
    }
    if (!centers.empty()) tapAt(random_.pickOne(centers));
}

void Monkey::tapAnywhere() { tapAt(randomPoint()); }

// Begins, moves or ends a touch, so that other actions can happen during the touch. The next tap ends a touch that is
// still active.
void Monkey::moveFinger() {
    if (isInBackground_ || !director().runningScene()) return;
    const std::vector<Vec2> buttons = enabledButtonCenters(*director().runningScene());
    const Vec2 point = !buttons.empty() && random_.trueWithProbability(0.6) ? random_.pickOne(buttons) : randomPoint();
    const auto move = random_.between(0, 9);
    stress_run::logAction("touch event " + std::to_string(move) + " at " + describe(point));
    if (move < 4) return world_.stage().touch(point);
    if (move < 7) return world_.stage().moveTouch(point);
    if (move < 9) return world_.stage().endTouch(point);
    world_.stage().cancelTouch();
}

void Monkey::drag() {
    if (isInBackground_) return;
    // Two statements, because C++ does not fix the order in which arguments are evaluated, and a
    // seed must give the same drag again.
    const Vec2 from = randomPoint();
    const Vec2 to = randomPoint();
    stress_run::logAction("drag from " + describe(from) + " to " + describe(to));
    world_.stage().drag(from, to);
}

void Monkey::turnWheel() {
    if (isInBackground_) return;
    stress_run::logAction("turn the mouse wheel");
    const Vec2 point = randomPoint();
    director().input().onWheelTurned(point, static_cast<float>(random_.between(-900, 900)));
}

// Presses keys less often at the game selection, because two back keys end the program there.
void Monkey::pressKey() {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    if (isInBackground_ || (lobby && lobby->isGameSeletionMenu() && random_.trueWithProbability(0.7))) return;
    const int key = random_.trueWithProbability(0.8) ? engine::kBackKey : static_cast<int>(random_.between(0, 200));
    stress_run::logAction("key " + std::to_string(key));
    world_.stage().releaseKey(key);
}

void Monkey::type() {
    if (isInBackground_) return;
    stress_run::logAction("type text or press an editing key");
    if (random_.trueWithProbability(0.6)) return world_.type(random_.pickOne(kWords));
    // Draws from the enumeration up to End, so a key declared after End would not be pressed.
    director().input().onEditKeyPressed(
        static_cast<engine::EditKey>(random_.between(0, static_cast<int>(engine::EditKey::End))));
}

// --- The phone

void Monkey::toggleBackground() {
    isInBackground_ = !isInBackground_;
    stress_run::logAction(isInBackground_ ? "put the game in the background" : "bring the game to the foreground");
    isInBackground_ ? director().enterBackground() : director().enterForeground();
}

void Monkey::openLink() {
    std::string link = "?" + random_.pickOne(kLinks);
    if (random_.trueWithProbability(0.2)) link += "&" + random_.pickOne(kLinks);
    stress_run::logAction("link " + link);
    // Replaced after logging, so the log shows the placeholder and not an address that may differ
    // between runs.
    if (const auto site = link.find("SITE"); site != link.npos) link.replace(site, 4, world_.gameServer().url(""));
    phone_.callNative("Helper.deepIntegratedMessageRecieved", {link});
}

void Monkey::toggleNetwork() {
    // A cut without a network event leaves hasNetwork_ true, as there is nothing to switch back.
    // While the network is lost, the draw is skipped and the call always restores it. step and
    // restoreNormalState rely on that.
    if (hasNetwork_ && random_.trueWithProbability(0.5)) {
        stress_run::logAction("the connection is cut without a network event");
        return world_.gameServer().disconnect();
    }
    hasNetwork_ = !hasNetwork_;
    stress_run::logAction(hasNetwork_ ? "the network is back" : "the network is lost");
    world_.setNetwork(hasNetwork_);
}

// --- The server

void Monkey::toggleServerLag() {
    isLagging_ = !isLagging_;
    stress_run::logAction(isLagging_ ? "the server stops reading" : "the server reads again");
    world_.xmppServer().setReceiving(!isLagging_);
}

void Monkey::enableServerFaults() {
    stress_run::logAction("enable server faults");
    world_.gameServer().setFaultMode({.probability = 0.3,
                                      .max_count = static_cast<int>(random_.between(1, 4)),
                                      .seed = static_cast<std::uint64_t>(random_.between(0, 1'000'000))});
}

void Monkey::sendRandomEvent() {
    const auto event = random_.between(0, static_cast<int>(ServerEvent::TableClosed));
    stress_run::logAction("server event " + std::to_string(event));
    world_.gameServer().triggerEvent(static_cast<ServerEvent>(event));
}

// Repeats an earlier push, sometimes without its fields. The description of a table always keeps its fields. Without
// them, the game would believe that the player sits there, and wait until the next login.
void Monkey::repeatEarlierPush() {
    // Keeps the last fields seen for each namespace. pushes_ outlives the cleared history, so a
    // push can come again much later.
    for (const practice::Element& push : world_.gameServer().sentPushes()) {
        if (const std::string fields = contentOf(push); !fields.empty()) pushes_[push.namespace_uri] = fields;
    }
    world_.gameServer().clearHistory();
    if (pushes_.empty()) return;
    // Picks among the namespaces, not the pushes, so a rare kind is as likely as a frequent one.
    const auto& [space, fields] = *std::next(pushes_.begin(), random_.between(0, std::ssize(pushes_) - 1));
    const bool isEmpty = random_.trueWithProbability(0.15) && space != "yarvel:iq:tableinfo";
    stress_run::logAction("push " + space + (isEmpty ? " without fields" : ""));
    world_.gameServer().push(space, isEmpty ? "" : fields);
}

void Monkey::changeBalances() {
    stress_run::logAction("change coins, energy and experience");
    // A value listed twice is twice as likely, so 5000 coins come in two of five cases. The
    // largest amount does not fit into 32 bits.
    world_.gameServer().setCoins(random_.pickOne<std::int64_t>({0, 49, 5000, 5000, 9'000'000'000}));
    world_.gameServer().setEnergy(random_.pickOne<int>({0, 10, 10, 500}));
    world_.gameServer().setExperience(static_cast<int>(random_.between(0, 2000)));
}

// --- Time

void Monkey::runShortFrame() {
    stress_run::logAction("run a frame");
    world_.step(static_cast<float>(random_.between(16, 250)) / 1000);
}

// Waits longer at a table. Otherwise the monkey would always leave it before the first question.
void Monkey::runLongFrames() {
    // At a table, up to ten frames of 0.6 s run, which makes 6 s at most. Elsewhere it is 1.8 s at
    // most.
    const auto frames =
        random_.between(1, world_.game().table().currentGame() && world_.game().screen().runningLobby() ? 10 : 3);
    stress_run::logAction("run " + std::to_string(frames) + " long frames");
    for (int frame = 0; frame < frames; ++frame) world_.step(0.6f);
    world_.processUntilIdle();
}
