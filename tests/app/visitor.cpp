/*
 * Plays the game through its screen: it looks for nodes, taps them and lets the world run in
 * between. Time passes in waitUntil, on which wait and the longer operations rest. goHome repeats
 * backOut until isHome holds, sitDown asks for a seat until the game and the server agree on the
 * table, and play makes at most one move per call. Several checks ask the practice server as well
 * as the game, because the two can disagree for a while. Deeds go to the diary before they are
 * done, and whereabouts adds them to the message of a failure.
 */
#include "app/visitor.h"

#include <algorithm>
#include <sstream>

#include "app/trial.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/panels.h"
#include "controller/play/joining.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/core/main_thread.h"
#include "engine/drawing/drawing.h"
#include "engine/text/label.h"
#include "engine/widgets/menu_item.h"
#include "play/chat_emotions_layer.h"
#include "results/result_layer.h"
#include "session/jabber.h"
#include "table/yarvel_game.h"
#include "widgets/web/web_view_layer.h"

using testing::AssertionFailure;
using testing::AssertionResult;
using testing::AssertionSuccess;

namespace {

constexpr char kPlayButton[] = "yq_ui_main_playnow_text.png";
constexpr float kLongFrame = 0.25f;
constexpr float kSecondsBetweenBackKeys = 4.5f;  // Two back keys within a shorter time end the program.
constexpr float kSecondsToLeaveATable = 12;
constexpr int kMostWaysOut = 40;

bool isCovered(GameController& game) {
    // The loop turns each number into a PanelKind, so the kinds have to be numbered from 0 without
    // gaps.
    for (int kind = 0; kind < kPanelKinds; ++kind) {
        if (game.panels().isPanelOpen(static_cast<PanelKind>(kind))) return true;
    }
    return sight::findNode<Dialog>() || sight::findNode<ResultLayer>() || WebViewLayer::current();
}

// Leaves out digits, because some texts contain a countdown.
std::string wordsIn(const engine::Node& root) {
    std::string text = textIn(root);
    // The parameter is an unsigned char because std::isdigit is undefined for negative values,
    // which the bytes of UTF-8 text have where char is signed.
    std::erase_if(text, [](unsigned char letter) { return std::isdigit(letter); });
    return text;
}

}  // namespace

std::vector<engine::Vec2> buttonsOf(const engine::Node& root) {
    std::vector<engine::Vec2> middles;
    const engine::DrawingOrder order(root);
    for (const engine::Drawn& drawn : order.nodes()) {
        const auto* button = engine::as<const engine::MenuItem>(drawn.node);
        if (!button || !button->isEnabled()) continue;
        const engine::Vec2 middle = engine::Stage::middleOf(*button);
        // What counts is the middle, because that is where a tap goes. A button that only sticks
        // out onto the screen with its edge is left out.
        if (engine::Rect({}, engine::visibleSize()).contains(middle)) middles.push_back(middle);
    }
    return middles;
}

bool isAboutNetwork(const Dialog* dialog) {
    // The type of the pop-up decides, not its text, so the wording may change. Dialogs of other
    // classes fail the cast and give false.
    const auto* question = engine::as<const MessageDialog>(dialog);
    return question && question->getPopUpType() == POPUP_TYPE::NetworkRetry;
}

std::string textIn(const engine::Node& root) {
    std::string text;
    const engine::DrawingOrder order(root);
    for (const engine::Drawn& drawn : order.nodes()) {
        if (const auto* label = engine::as<const engine::Label>(drawn.node)) text += label->string() + " ";
    }
    return text;
}

void Visitor::wait(float seconds) {
    (void)waitUntil([] { return false; }, seconds);
}

bool Visitor::waitUntil(const GameWorld::Condition& condition, float atMostSeconds) {
    // The condition is checked once per glance, not after each frame. With 4.5 seconds the loop
    // makes up to nine checks, each followed by two frames of 0.25 seconds. The check after the
    // loop still counts what the last two frames have brought about.
    for (float waited = 0; waited < atMostSeconds; waited += kGlance) {
        if (condition()) return true;
        for (float passed = 0; passed < kGlance; passed += kLongFrame) world_.step(kLongFrame);
        if (engine::isPostedWaiting()) world_.settle();
    }
    return condition();
}

void Visitor::tap(const std::string& what) {
    world_.awaitNewcomer();
    const engine::Node* node = sight::find(what);
    // A missing target is no failure, so callers may tap on the off chance. The diary then gets no
    // entry, because nothing was tapped.
    if (!node) return;
    trial::note("tap " + what);
    world_.stage().tap(engine::Stage::middleOf(*node));
}

// Taps only a label inside a button. The text of an option may also appear elsewhere, for example the option "A" among
// the penalty letters of the player.
void Visitor::answer(const std::string& option) {
    // Without a running scene there is no root to search, and the next line would dereference
    // null.
    if (!engine::director().runningScene()) return;
    const engine::DrawingOrder order(*engine::director().runningScene());
    for (const engine::Drawn& drawn : order.nodes()) {
        const auto* label = engine::as<const engine::Label>(drawn.node);
        if (!label || label->string() != option || !engine::as<const engine::MenuItem>(label->parent())) continue;
        trial::note("answer " + option);
        // Returning here limits the answer to one tap, even if several buttons carry the same
        // text.
        return world_.stage().tap(engine::Stage::middleOf(*label));
    }
}

void Visitor::answer(Dialog& dialog) {
    const engine::Ref<engine::Node> node = &dialog.node();
    world_.awaitNewcomer();
    // Whether the dialog is on the stage is asked only after awaitNewcomer, because it may have
    // gone by then. In that case the list stays empty and nothing is tapped.
    const auto buttons = node->isOnStage() ? buttonsOf(*node) : std::vector<engine::Vec2>();
    if (buttons.empty()) return;
    trial::note("tap a button of the dialog");
    // The tap goes to a point on the screen and may hit another dialog that lies in front of this
    // one. So the words of all open dialogs are kept, and they are read before the tap, which may
    // close some of them.
    answered_.clear();
    for (const auto& child : engine::mainLayer()->ownChildren()) {
        if (engine::as<const Dialog>(child)) answered_.push_back(wordsIn(*child));
    }
    world_.tapAt(dice_.oneOf(buttons));
}

bool Visitor::hasAnswered(const engine::Node& dialog) const {
    // Because digits are left out on both sides, a countdown that went from 9 to 8 since the tap
    // does not make the dialog look new. Another dialog with the same words also counts as
    // answered.
    return std::ranges::count(answered_, wordsIn(dialog)) != 0;
}

bool Visitor::isAtGameSelection() const {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    // The state of the menu alone does not show that the play button can be tapped, and askForSeat
    // depends on that button.
    return lobby && lobby->isGameSeletionMenu() && world_.shows(kPlayButton);
}

bool Visitor::isHome() const { return isAtGameSelection() && !isCovered(world_.game()) && isOnline(); }

// Also asks the server, because the game notices a silently lost connection only when a ping or a request times out.
bool Visitor::isOnline() const { return world_.game().me().isLoggedIn() && world_.house().person().online; }

AssertionResult Visitor::goHome() {
    for (int attempt = 0; attempt < kMostWaysOut; ++attempt) {
        // Back keys can end the program, so this is checked before anything else in each attempt.
        if (engine::director().hasEnded()) return AssertionFailure() << "the program has ended" << trial::diary();
        if (isHome()) wait(kSecondsBetweenBackKeys);  // Buttons slide in, and another dialog may open.
        // Home has to hold both before and after the wait. If something has opened meanwhile, the
        // attempt goes on with backOut.
        if (isHome()) return AssertionSuccess();
        // At least 4.5 seconds pass before the next back key. Either the wait below runs to its
        // end, or it stops early at home and the wait above follows.
        backOut();
        (void)waitUntil([this] { return isHome(); }, kSecondsBetweenBackKeys);
    }
    return AssertionFailure() << "there is no way home" << whereabouts();
}

// Makes one attempt to leave whatever is in front. The order matters: the questions about the
// network and about quitting need a certain answer, so they are handled before a button is chosen
// at random.
void Visitor::backOut() {
    Dialog* dialog = WebViewLayer::current() ? nullptr : sight::findNode<Dialog>();  // A page covers all dialogs.
    if (dialog && dice_.happens(0.2)) dialog = nullptr;                              // A panel may cover the dialog.
    // Home includes being online, so a random button would not do here.
    if (isAboutNetwork(dialog)) return tap("Retry");
    if (dialog && world_.shows("quit") && world_.shows("Yes")) return answerAboutQuitting();

    const bool mayAnswer = dialog && !engine::as<PartyDialog>(dialog);  // Its buttons would open a party.
    const auto buttons = mayAnswer ? buttonsOf(*engine::as<engine::Node>(dialog)) : std::vector<engine::Vec2>();
    // An ordinary dialog with buttons is answered in 0.8 * 0.4 = 32% of the attempts. The other
    // attempts try to leave without it, so a dialog that cannot be answered does not block the way
    // for good.
    if (!buttons.empty() && dice_.happens(0.4)) return answer(*dialog);
    if (!dialog && sight::findNode<ChatEmotionsLayer>()) return closeEmoticons();
    trial::note("back key");
    world_.pressBack();
}

// The emoticon picker ignores the back key, but a tap beside the picker closes it.
void Visitor::closeEmoticons() {
    trial::note("tap beside the emoticons");
    // One unit less than the height keeps the point within the screen.
    world_.tapAt({engine::visibleSize().width / 2, engine::visibleSize().height - 1});
    // This comes after the tap, since the key would have no effect while the picker is open.
    world_.pressBack();
}

// Answers the question about quitting and waits until the lobby is open. If the table does not reply, the game opens
// the lobby after some seconds. Another answer would restart that delay.
void Visitor::answerAboutQuitting() {
    if (world_.game().screen().runningSplash()) return tap("No");  // The question is about ending the program.
    // The id is read before the tap, because the game may forget the table as soon as the player
    // leaves it.
    tableQuit_ = world_.game().table().currentTableId();
    tap("Yes");
    (void)waitUntil([this] { return world_.game().screen().runningLobby() != nullptr; }, kSecondsToLeaveATable);
}

AssertionResult Visitor::sitDown(Mode mode) {
    world_.house().setEnergy(10);
    world_.settle();
    askForSeat(mode);
    // The request itself returns nothing, so success is judged by the state of the game and the
    // server, for up to 10 seconds.
    if (waitUntil([this] { return isAtTheServersTable(); }, 10)) return AssertionSuccess();
    return AssertionFailure() << "there is no seat" << whereabouts();
}

void Visitor::askForSeat(Mode mode) {
    trial::note("ask for a seat in mode " + std::to_string(static_cast<int>(mode)));
    // Only Public depends on the screen. If the play button is not visible, the tap does nothing
    // and sitDown fails after its wait. The other modes call the game directly.
    switch (mode) {
        case Mode::Public:
            return tap(kPlayButton);
        case Mode::Party:
            return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        case Mode::Tournament:
            return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"tournament", "start:open"}});
        case Mode::Relearning:
            return world_.game().joining().joinPublicTable("relearning", "");
    }
}

bool Visitor::isAtTheServersTable() const {
    const YarvelGame* table = world_.game().table().currentGame();
    // The game may still hold an earlier table, or none, while the server has already assigned a
    // seat. Equal ids rule that out.
    return table && table->getTableId() == world_.house().person().table && !isAtGameSelection();
}

bool Visitor::isGameRunning() const {
    const std::string state = world_.house().person().table_state;
    // Only these states are excluded, so any other state that the server reports counts as a
    // running game.
    return !state.empty() && state != "wait_for_players" && state != "results";
}

void Visitor::play() {
    if (world_.game().screen().runningLobby()) {
        if (world_.game().screen().getGlobalState() == YarvelGlobalState::Bidding && dice_.happens(0.1))
            tap("categories.png");
    } else if (const auto question = world_.house().question(); question && dice_.happens(0.5)) {
        // With a question open, a step taps the right option in 0.5 * 0.7 = 35% of cases and a
        // wrong one in 15%. The options come from the server, but answer taps nothing unless a
        // button on the screen shows that text.
        answer(dice_.happens(0.7) ? question->right : question->wrong);
    }
    // Time passes even if nothing was tapped, so a loop around play always moves the game on.
    wait(kGlance);
}

// A tournament ends with a page, and a relearning game with its panel.
bool Visitor::seesTheEnd() const {
    return sight::findNode<ResultLayer>() || WebViewLayer::current() ||
           world_.game().panels().isPanelOpen(PanelKind::Relearning) ||
           world_.game().panels().isPanelOpen(PanelKind::RelearningPopup);
}

std::string Visitor::whereabouts() const {
    GameController& game = world_.game();
    // The person is fetched once, so that the connection, the table and its state in the text
    // belong to the same moment.
    const practice::Person person = world_.house().person();
    const YarvelGame* table = game.table().currentGame();
    std::ostringstream text;
    text << "\nthe screen: " << (game.screen().runningPlay() ? "play " : "") << testing::PrintToString(world_.texts());
    if (game.screen().runningLobby())
        text << " on the lobby's page " << static_cast<int>(game.screen().getCurrentMenuOfParallax());
    if (const auto* page = sight::findNode<engine::WebView>()) text << " under the page " << page->address();
    text << "\nthe game: logged " << (game.me().isLoggedIn() ? "in" : "out") << " with the session in state "
         << CJabber::getInstance()->GetJabberState();
    if (table) text << ", at " << table->getTableId() << " in state " << static_cast<int>(table->getGameState());
    text << "\nthe server: " << (person.online ? "online " : "offline ") << person.table << " " << person.table_state;
    // Besides returning text, each call saves a picture, always under this name.
    world_.savePicture("whereabouts");
    return text.str() + trial::diary();
}
