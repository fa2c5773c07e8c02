/*
 * Plays the game in place of a person: it finds what is on the screen, taps it, presses the back
 * key and lets game time pass. Waiting goes through waitUntil(), which advances the world in small
 * frames between two looks at a condition. returnToLobby() repeats tryToLeaveScreen() until the
 * lobby stays idle, while joinTable() requests a seat and waits until the game and the server name
 * the same table. The screen decides where to tap, but the right answer and the assigned table
 * come from the server. Random choices vary the path, and actions are logged so that a failure can
 * list the recent ones.
 */
#include "app/simulated_player.h"

#include <algorithm>
#include <sstream>

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/entry/deep_links.h"
#include "controller/overlays/panels.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/core/main_thread.h"
#include "engine/drawing/drawing_order.h"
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
constexpr float kFrameSeconds = 0.25f;
constexpr float kSecondsBetweenBackKeys = 4.5f;  // Two back keys within a shorter time end the program.
constexpr float kSecondsToLeaveATable = 12;
constexpr int kMaxAttempts = 40;

bool hasOpenOverlay(GameController& game) {
    for (int kind = 0; kind < kPanelKindCount; ++kind) {
        if (game.panels().isPanelOpen(static_cast<PanelKind>(kind))) return true;
    }
    return on_screen::findNode<Dialog>() || on_screen::findNode<ResultLayer>() || WebViewLayer::current();
}

// Leaves out digits, because some texts contain a countdown.
std::string textWithoutDigits(const engine::Node& root) {
    std::string text = collectTexts(root);
    // The parameter is unsigned because std::isdigit() is undefined for negative values, which the
    // bytes of non-ASCII letters can have. "Starts in 12 s" and "Starts in 9 s" become equal here.
    std::erase_if(text, [](unsigned char letter) { return std::isdigit(letter); });
    return text;
}

}  // namespace

// Works on the drawn nodes, so the result follows the drawing order. A button whose center lies
// outside the visible area, for example while it slides in, is left out because a tap could not
// reach it.
std::vector<engine::Vec2> enabledButtonCenters(const engine::Node& root) {
    std::vector<engine::Vec2> centers;
    const engine::DrawingOrder order(root);
    for (const engine::DrawItem& drawn : order.items()) {
        const auto* button = engine::as<const engine::MenuItem>(drawn.node);
        if (!button || !button->isEnabled()) continue;
        const engine::Vec2 middle = engine::TestStage::centerOf(*button);
        if (engine::Rect({}, engine::visibleSize()).contains(middle)) centers.push_back(middle);
    }
    return centers;
}

// A notice is a dialog that offers nothing to tap at the moment. Null therefore means either that
// no dialog is open or that the open one can be answered.
const engine::Node* findNotice() {
    const auto* dialog = engine::as<const engine::Node>(on_screen::findNode<Dialog>());
    return dialog && enabledButtonCenters(*dialog).empty() ? dialog : nullptr;
}

bool isNetworkQuestion(const Dialog* dialog) {
    const auto* question = engine::as<const MessageDialog>(dialog);
    return question && question->getPopUpType() == POPUP_TYPE::NetworkRetry;
}

// Each label is followed by a space, so two labels "Yes" and "No" give "Yes No ", and texts of
// neighbors do not run together.
std::string collectTexts(const engine::Node& root) {
    std::string text;
    const engine::DrawingOrder order(root);
    for (const engine::DrawItem& drawn : order.items()) {
        if (const auto* label = engine::as<const engine::Label>(drawn.node)) text += label->string() + " ";
    }
    return text;
}

void SimulatedPlayer::wait(float seconds) {
    (void)waitUntil([] { return false; }, seconds);
}

// Looks at the condition before each interval and once more at the end. The time is rounded up to
// whole intervals. With a limit of 0, the condition is checked once and no time passes.
bool SimulatedPlayer::waitUntil(const GameWorld::Condition& condition, float maxSeconds) {
    for (float waited = 0; waited < maxSeconds; waited += kLookInterval) {
        if (condition()) return true;
        for (float passed = 0; passed < kLookInterval; passed += kFrameSeconds) world_.step(kFrameSeconds);
        // Runs the functions posted during the frames, so that the next look at the condition sees
        // their effect.
        if (engine::hasPostedFunctions()) world_.processUntilIdle();
    }
    return condition();
}

void SimulatedPlayer::tap(const std::string& target) {
    world_.waitUntilTapsAreAccepted();
    // The search comes after the wait, because the screen may change in the meantime. A missing
    // target is skipped silently, so callers must check the result of the tap themselves.
    const engine::Node* node = on_screen::find(target);
    if (!node) return;
    stress_run::logAction("tap " + target);
    world_.stage().tap(engine::TestStage::centerOf(*node));
}

// Taps only a label inside a button. The text of an option may also appear elsewhere, for example the option "A" among
// the penalty letters of the player.
void SimulatedPlayer::answer(const std::string& option) {
    if (!engine::director().runningScene()) return;
    const engine::DrawingOrder order(*engine::director().runningScene());
    for (const engine::DrawItem& drawn : order.items()) {
        const auto* label = engine::as<const engine::Label>(drawn.node);
        if (!label || label->string() != option || !engine::as<const engine::MenuItem>(label->parent())) continue;
        stress_run::logAction("answer " + option);
        return world_.stage().tap(engine::TestStage::centerOf(*label));
    }
}

void SimulatedPlayer::answer(Dialog& dialog) {
    // The reference keeps the node alive while the wait below lets the game run, which may close
    // the dialog. A dialog that has left the stage yields no buttons and is not answered.
    const engine::Ref<engine::Node> node = &dialog.node();
    world_.waitUntilTapsAreAccepted();
    const auto buttons = node->isOnStage() ? enabledButtonCenters(*node) : std::vector<engine::Vec2>();
    if (buttons.empty()) return;
    stress_run::logAction("tap a button of the dialog");
    // The texts are collected before the tap, since the tap may close the dialogs. Only those
    // present at the latest answer are remembered.
    answeredDialogs_.clear();
    for (const auto& child : engine::mainLayer()->directChildren()) {
        if (engine::as<const Dialog>(child)) answeredDialogs_.push_back(textWithoutDigits(*child));
    }
    world_.tapAt(random_.pickOne(buttons));
}

// Compares the wording without digits, not the object. A dialog whose countdown has moved on is
// still recognized, but so is a new dialog with the same words.
bool SimulatedPlayer::hasAnswered(const engine::Node& dialog) const {
    return std::ranges::count(answeredDialogs_, textWithoutDigits(dialog)) != 0;
}

bool SimulatedPlayer::isAtGameSelection() const {
    const LobbyScreen* lobby = world_.game().screen().runningLobby();
    return lobby && lobby->isGameSeletionMenu() && world_.shows(kPlayButton);
}

bool SimulatedPlayer::isIdleInLobby() const {
    return isAtGameSelection() && !hasOpenOverlay(world_.game()) && isOnline();
}

// Also asks the server, because the game notices a silently lost connection only when a ping or a request times out.
bool SimulatedPlayer::isOnline() const {
    return world_.game().me().isLoggedIn() && world_.gameServer().playerInfo().online;
}

// Being idle counts only if it lasts through a further wait. The waits also keep the back keys of
// successive attempts far enough apart not to end the program. If the lobby never becomes idle,
// the 40 attempts take at least 40 * 4.5 = 180 s of game time.
AssertionResult SimulatedPlayer::returnToLobby() {
    for (int attempt = 0; attempt < kMaxAttempts; ++attempt) {
        if (engine::director().hasProgramEnded())
            return AssertionFailure() << "the program has ended" << stress_run::recentActions();
        if (isIdleInLobby()) wait(kSecondsBetweenBackKeys);  // Buttons slide in, and another dialog may open.
        if (isIdleInLobby()) return AssertionSuccess();
        tryToLeaveScreen();
        (void)waitUntil([this] { return isIdleInLobby(); }, kSecondsBetweenBackKeys);
    }
    return AssertionFailure() << "the player cannot return to the lobby" << describeSituation();
}

void SimulatedPlayer::tryToLeaveScreen() {
    Dialog* dialog = WebViewLayer::current() ? nullptr : on_screen::findNode<Dialog>();  // A page covers all dialogs.
    if (dialog && random_.trueWithProbability(0.2)) dialog = nullptr;  // A panel may cover the dialog.
    if (isNetworkQuestion(dialog)) return tap("Retry");
    if (dialog && world_.shows("quit") && world_.shows("Yes")) return answerQuitQuestion();

    const bool mayAnswer = dialog && !engine::as<PartyDialog>(dialog);  // Its buttons would open a party.
    const auto buttons =
        mayAnswer ? enabledButtonCenters(*engine::as<engine::Node>(dialog)) : std::vector<engine::Vec2>();
    // An ordinary dialog with buttons is answered in 0.8 * 0.4 = 32% of the attempts. The others
    // mostly use the back key, so a dialog that reacts to only one of the two ways does not block
    // the player forever.
    if (!buttons.empty() && random_.trueWithProbability(0.4)) return answer(*dialog);
    if (!dialog && on_screen::findNode<ChatEmotionsLayer>()) return closeEmoticons();
    stress_run::logAction("back key");
    world_.pressBack();
}

// The emoticon picker ignores the back key, but a tap beside the picker closes it.
void SimulatedPlayer::closeEmoticons() {
    stress_run::logAction("tap beside the emoticons");
    // The tap must come first. The back key then acts on the screen behind the picker.
    world_.tapAt({engine::visibleSize().width / 2, engine::visibleSize().height - 1});
    world_.pressBack();
}

// Answers the question about quitting and waits until the lobby is open. If the table does not reply, the game opens
// the lobby after some seconds. Another answer would restart that delay.
void SimulatedPlayer::answerQuitQuestion() {
    // "Yes" would end the program, and returnToLobby() would fail.
    if (world_.game().screen().runningSplash()) return tap("No");  // The question is about ending the program.
    // Stored before the tap, because leaving may change the current table.
    lastQuitTable_ = world_.game().table().currentTableId();
    tap("Yes");
    (void)waitUntil([this] { return world_.game().screen().runningLobby() != nullptr; }, kSecondsToLeaveATable);
}

// Sets the energy first and lets the game process the change, so that a lack of energy does not
// prevent the seat. Mode::Public needs the play button on the screen. Without it, nothing is
// tapped and the wait runs out.
AssertionResult SimulatedPlayer::joinTable(Mode mode) {
    world_.gameServer().setEnergy(10);
    world_.processUntilIdle();
    requestSeat(mode);
    if (waitUntil([this] { return isAtAssignedTable(); }, 10)) return AssertionSuccess();
    return AssertionFailure() << "the player got no seat" << describeSituation();
}

// Only sends the request and does not wait for the seat. It does not inform a Referee either, so a
// test that uses one must announce the request beforehand.
void SimulatedPlayer::requestSeat(Mode mode) {
    stress_run::logAction("request a seat in mode " + std::to_string(static_cast<int>(mode)));
    switch (mode) {
        case Mode::Public:
            return tap(kPlayButton);
        case Mode::Party:
            return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"message", "1111"}});
        case Mode::Tournament:
            return world_.game().deepLinks().onDataFromDeepIntegrationReceived({{"tournament", "start:open"}});
        case Mode::Relearning:
            return world_.game().seatManager().joinPublicTable("relearning", "");
    }
}

// The game may hold a table object while the lobby is still displayed, so matching IDs alone are
// not enough.
bool SimulatedPlayer::isAtAssignedTable() const {
    const YarvelGame* table = world_.game().table().currentGame();
    return table && table->getTableId() == world_.gameServer().playerInfo().table && !isAtGameSelection();
}

// Uses the server's state, not the game's. Any state not excluded here counts as running, so a new
// idle state must be added to the condition.
bool SimulatedPlayer::isGameRunning() const {
    const std::string state = world_.gameServer().playerInfo().table_state;
    return !state.empty() && state != "wait_for_players" && state != "results";
}

void SimulatedPlayer::playOneStep() {
    if (world_.game().screen().runningLobby()) {
        if (world_.game().screen().getGlobalState() == YarvelGlobalState::Bidding && random_.trueWithProbability(0.1))
            tap("categories.png");
    } else if (const auto question = world_.gameServer().currentQuestion();
               question && random_.trueWithProbability(0.5)) {
        // Per step with an open question, this gives the right answer in 0.5 * 0.7 = 35% of the
        // cases, the wrong one in 15% and none in 50%.
        answer(random_.trueWithProbability(0.7) ? question->right_answer : question->wrong_answer);
    }
    // Time passes even if nothing was tapped, so a loop around this function always makes
    // progress.
    wait(kLookInterval);
}

// A tournament ends with a page, and a relearning game with its panel.
bool SimulatedPlayer::isResultShown() const {
    return on_screen::findNode<ResultLayer>() || WebViewLayer::current() ||
           world_.game().panels().isPanelOpen(PanelKind::Relearning) ||
           world_.game().panels().isPanelOpen(PanelKind::RelearningPopup);
}

// Puts the views of the screen, the game and the server side by side, which shows where they
// disagree. The text starts with a line break so that it can follow a failure message. Each call
// also saves a picture.
std::string SimulatedPlayer::describeSituation() const {
    GameController& game = world_.game();
    const practice::PlayerInfo person = world_.gameServer().playerInfo();
    const YarvelGame* table = game.table().currentGame();
    std::ostringstream text;
    text << "\nscreen: " << (game.screen().runningPlay() ? "play " : "") << testing::PrintToString(world_.texts());
    if (game.screen().runningLobby())
        text << " on lobby page " << static_cast<int>(game.screen().getCurrentMenuOfParallax());
    if (const auto* page = on_screen::findNode<engine::WebView>()) text << " behind the web page " << page->url();
    text << "\ngame: logged " << (game.me().isLoggedIn() ? "in" : "out") << ", session in state "
         << CJabber::getInstance()->GetJabberState();
    if (table) text << ", at " << table->getTableId() << " in state " << static_cast<int>(table->getGameState());
    text << "\nserver: " << (person.online ? "online " : "offline ") << person.table << " " << person.table_state;
    world_.savePicture("failure");
    return text.str() + stress_run::recentActions();
}
