#include "app/device/monkey.h"

#include <limits>

#include "app/trial.h"
#include "app/visitor.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/screens/scenes.h"
#include "engine/drawing/drawing.h"
#include "practice/server.h"

using engine::director;
using engine::Vec2;
using practice::Surprise;

namespace {

using Texts = std::vector<std::string>;

const Texts kWords = {"1111",      "2222",     "7",    " ",        "Zoë 🎉",        "مرحبا", "%s%n%d",
                      "'; DROP--", "<a>&amp;", "\n\t", "\xff\xc3", "../../secret", ":)",    std::string(300, 'W')};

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
    const std::size_t begin = element.source.find('>') + 1;
    const std::size_t end = element.source.rfind('<');
    return end > begin ? element.source.substr(begin, end - begin) : "";
}

}  // namespace

const std::vector<Monkey::Deed>& Monkey::deeds() {
    static const std::vector<Deed> all = {
        {260, &Monkey::tapButton},    {70, &Monkey::tapThing},      {70, &Monkey::tapAnywhere},
        {90, &Monkey::moveFinger},    {50, &Monkey::drag},          {10, &Monkey::turnWheel},
        {30, &Monkey::pressKey},      {50, &Monkey::type},          {6, &Monkey::goAwayOrComeBack},
        {10, &Monkey::openLink},      {3, &Monkey::loseOrFindLine}, {10, &Monkey::springSurprise},
        {15, &Monkey::pushOutOfTurn}, {4, &Monkey::changeFortune},  {240, &Monkey::waitAFrame},
        {82, &Monkey::waitAWhile},    {40, &Monkey::lagOrCatchUp},  {4, &Monkey::turnRude},
    };
    return all;
}

void Monkey::step() {
    dice_ = practice::Chance(seeds_.between(0, std::numeric_limits<std::int32_t>::max()));
    if (isAway_ && dice_.happens(0.2)) goAwayOrComeBack();
    if (!hasNetwork_ && dice_.happens(0.03)) loseOrFindLine();
    if (isLagging_ && dice_.happens(0.08)) lagOrCatchUp();

    int weights = 0;
    for (const Deed& deed : deeds()) weights += deed.weight;
    auto lot = dice_.between(0, weights - 1);
    auto deed = deeds().begin();
    for (; lot >= deed->weight; ++deed) lot -= deed->weight;
    (this->*deed->perform)();

    if (dice_.happens(0.7)) world_.step(0);  // Otherwise two actions happen in the same frame.
    restartIfEnded();
}

void Monkey::letGo() {
    world_.stage().cancelTouch();
    if (isAway_) goAwayOrComeBack();
    if (!hasNetwork_) loseOrFindLine();
    if (isLagging_) lagOrCatchUp();
    world_.house().setMood({});
    world_.settle();
    restartIfEnded();
}

void Monkey::restartIfEnded() {
    if (!director().hasEnded()) return;
    trial::note("start again");
    world_.restart();
    world_.step(0);
    isAway_ = false;
    hasNetwork_ = true;
}

// --- Touches and keys. They do nothing while the game is in the background.

Vec2 Monkey::anyPoint() {
    const engine::Size screen = engine::visibleSize();
    return {static_cast<float>(dice_.between(0, static_cast<int>(screen.width))),
            static_cast<float>(dice_.between(0, static_cast<int>(screen.height)))};
}

void Monkey::tapAt(Vec2 point) {
    if (isAway_) return;
    trial::note("tap " + describe(point));
    world_.stage().tap(point);
}

// Prefers the buttons in front, because those behind are often covered.
void Monkey::tapButton() {
    if (!director().runningScene()) return;
    const std::vector<Vec2> buttons = buttonsOf(*director().runningScene());
    if (buttons.empty()) return tapAnywhere();
    const auto last = static_cast<std::int64_t>(buttons.size()) - 1;
    tapAt(buttons[dice_.between(dice_.happens(0.5) ? std::max<std::int64_t>(0, last - 3) : 0, last)]);
}

// Taps a node that has its own listener, such as a list row or an edit box.
void Monkey::tapThing() {
    if (!director().runningScene()) return;
    std::vector<Vec2> middles;
    const engine::DrawingOrder order(*director().runningScene());
    for (const engine::Drawn& drawn : order.nodes()) {
        if (!drawn.node->listeners().empty()) middles.push_back(engine::Stage::middleOf(*drawn.node));
    }
    if (!middles.empty()) tapAt(dice_.oneOf(middles));
}

void Monkey::tapAnywhere() { tapAt(anyPoint()); }

// Begins, moves or ends a touch, so that other actions can happen during the touch. The next tap ends a touch that is
// still active.
void Monkey::moveFinger() {
    if (isAway_ || !director().runningScene()) return;
    const std::vector<Vec2> buttons = buttonsOf(*director().runningScene());
    const Vec2 point = !buttons.empty() && dice_.happens(0.6) ? dice_.oneOf(buttons) : anyPoint();
    const auto move = dice_.between(0, 9);
    trial::note("finger " + std::to_string(move) + " at " + describe(point));
    if (move < 4) return world_.stage().touch(point);
    if (move < 7) return world_.stage().move(point);
    if (move < 9) return world_.stage().lift(point);
    world_.stage().cancelTouch();
}

void Monkey::drag() {
    if (isAway_) return;
    const Vec2 from = anyPoint();
    const Vec2 to = anyPoint();
    trial::note("drag from " + describe(from) + " to " + describe(to));
    world_.stage().drag(from, to);
}

void Monkey::turnWheel() {
    if (isAway_) return;
    trial::note("wheel");
    const Vec2 point = anyPoint();
    director().input().wheelTurned(point, static_cast<float>(dice_.between(-900, 900)));
}

// Presses keys less often at the game selection, because two back keys end the program there.
void Monkey::pressKey() {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    if (isAway_ || (lobby && lobby->isGameSeletionMenu() && dice_.happens(0.7))) return;
    const int key = dice_.happens(0.8) ? engine::kBackKey : static_cast<int>(dice_.between(0, 200));
    trial::note("key " + std::to_string(key));
    world_.stage().releaseKey(key);
}

void Monkey::type() {
    if (isAway_) return;
    trial::note("type");
    if (dice_.happens(0.6)) return world_.type(dice_.oneOf(kWords));
    director().input().pressed(static_cast<engine::EditKey>(dice_.between(0, static_cast<int>(engine::EditKey::End))));
}

// --- The phone

void Monkey::goAwayOrComeBack() {
    isAway_ = !isAway_;
    trial::note(isAway_ ? "to the background" : "to the foreground");
    isAway_ ? director().toBackground() : director().toForeground();
}

void Monkey::openLink() {
    std::string link = "?" + dice_.oneOf(kLinks);
    if (dice_.happens(0.2)) link += "&" + dice_.oneOf(kLinks);
    trial::note("link " + link);
    if (const auto site = link.find("SITE"); site != link.npos) link.replace(site, 4, world_.house().address(""));
    phone_.fire("Helper.deepIntegratedMessageRecieved", {link});
}

void Monkey::loseOrFindLine() {
    if (hasNetwork_ && dice_.happens(0.5)) {
        trial::note("the line is cut unnoticed");
        return world_.house().cutLine();
    }
    hasNetwork_ = !hasNetwork_;
    trial::note(hasNetwork_ ? "network found" : "network lost");
    world_.setNetwork(hasNetwork_);
}

// --- The server

void Monkey::lagOrCatchUp() {
    isLagging_ = !isLagging_;
    trial::note(isLagging_ ? "the server lags" : "the server catches up");
    world_.server().setListening(!isLagging_);
}

void Monkey::turnRude() {
    trial::note("the server turns rude");
    world_.house().setMood({.rudeness = 0.3,
                            .most = static_cast<int>(dice_.between(1, 4)),
                            .seed = static_cast<std::uint64_t>(dice_.between(0, 1'000'000))});
}

void Monkey::springSurprise() {
    const auto surprise = dice_.between(0, static_cast<int>(Surprise::TableClosed));
    trial::note("surprise " + std::to_string(surprise));
    world_.house().send(static_cast<Surprise>(surprise));
}

// Repeats an earlier push, sometimes without its fields. The description of a table always keeps its fields. Without
// them, the game would believe that the player sits there, and wait until the next login.
void Monkey::pushOutOfTurn() {
    for (const practice::Element& push : world_.house().told()) {
        if (const std::string fields = contentOf(push); !fields.empty()) pushes_[push.space] = fields;
    }
    world_.house().forget();
    if (pushes_.empty()) return;
    const auto& [space, fields] = *std::next(pushes_.begin(), dice_.between(0, std::ssize(pushes_) - 1));
    const bool isEmpty = dice_.happens(0.15) && space != "yarvel:iq:tableinfo";
    trial::note("push " + space + (isEmpty ? " without fields" : ""));
    world_.house().push(space, isEmpty ? "" : fields);
}

void Monkey::changeFortune() {
    trial::note("fortune");
    world_.house().setCoins(dice_.oneOf<std::int64_t>({0, 49, 5000, 5000, 9'000'000'000}));
    world_.house().setEnergy(dice_.oneOf<int>({0, 10, 10, 500}));
    world_.house().setExperience(static_cast<int>(dice_.between(0, 2000)));
}

// --- Time

void Monkey::waitAFrame() {
    trial::note("a frame");
    world_.step(static_cast<float>(dice_.between(16, 250)) / 1000);
}

// Waits longer at a table. Otherwise the monkey would always leave it before the first question.
void Monkey::waitAWhile() {
    const auto frames =
        dice_.between(1, world_.game().table().currentGame() && world_.game().screen().runningLobby() ? 10 : 3);
    trial::note("wait for " + std::to_string(frames) + " long frames");
    for (int frame = 0; frame < frames; ++frame) world_.step(0.6f);
    world_.settle();
}
