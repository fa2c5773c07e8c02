#include "app/consistency_checker.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "app/stress_run.h"
#include "controller/base/current_screen.h"
#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/seat_manager.h"
#include "controller/screens/dialog.h"
#include "controller/screens/scenes.h"
#include "engine/drawing/drawing_order.h"
#include "engine/text/bitmap_label.h"
#include "engine/text/label.h"
#include "lobby/bidding/category_row.h"
#include "platform/deployment_config.h"
#include "play/penalty_word_frame.h"
#include "results/auto_replay_panel.h"
#include "results/result_layer.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"
#include "widgets/players/yarvel_page_view.h"
#include "widgets/readouts/coin_display.h"
#include "widgets/readouts/energy_bar.h"
#include "widgets/web/web_view_layer.h"

using testing::AssertionFailure;
using testing::AssertionResult;
using testing::AssertionSuccess;

namespace {

constexpr std::int64_t kTicket = 100;
constexpr double kSecondsForAnEffect = 30;
constexpr double kSecondsUntilGrownEnergyIsShown = 65;
constexpr double kSecondsUntilSeatRequestIsRepeated = 10;  // The pauses between the requests may grow.
constexpr double kSecondsUntilRequestTimeout = 35;
constexpr double kSecondsToRecoverFromAFault = 20;
constexpr double kSecondsUntilALateResult = 3;  // after the next question has been asked
constexpr float kMaxSecondsInTransit = 9;       // for the messages that the game and the server exchange
constexpr double kSecondsOfANotice = 15;
constexpr double kSecondsForTheBackKey = 5;
constexpr double kSecondsOfAFrame = 3;
constexpr double kSecondsBetweenLooks = 5;
constexpr char kQuestionCheck[] = "rule 3, question";
constexpr char kWaitingNoticeCheck[] = "rule 5, waiting notice";
constexpr char kCoinsWhileBidding[] = "yq_ui_bidding_amount.png";

// Parses an amount such as "5,000". Returns nullopt for other texts, such as "1.5 Lakh".
std::optional<std::int64_t> parseNumber(std::string text) {
    std::erase_if(text, [](char letter) { return letter == ',' || letter == ' '; });
    if (text.empty() || text.size() > 15 ||
        !std::ranges::all_of(text, [](char letter) { return std::isdigit(letter); }))
        return {};
    return std::stoll(text);
}

std::int64_t sumShownBids() {
    std::int64_t sum = 0;
    const engine::DrawingOrder order(*engine::director().runningScene());
    for (const engine::DrawItem& drawn : order.items()) {
        if (!engine::as<const lobby::CategoryRow>(drawn.node)) continue;
        const std::string text = collectTexts(*drawn.node);
        const std::size_t digits = text.find_first_of("0123456789");
        if (digits != text.npos) sum += parseNumber(text.substr(digits)).value_or(0);
    }
    return sum;
}

std::string inQuotes(const std::string& text) { return "\"" + text + "\""; }

// Finds a notice that stays until a reply arrives. Leaves out timed notices, because they disappear by themselves.
const engine::Node* findWaitingNotice() {
    const engine::Node* notice = findNotice();
    const auto* message = engine::as<const MessageDialog>(notice);
    const bool isTimed = message && message == controller().dialogs().findDialog(DialogSlot::TimedMessage);
    return message && message->getPopUpType() == POPUP_TYPE::Message && !isTimed ? notice : nullptr;
}

// Removes the oldest valid permission. Returns false if there is none. Each permission allows one action.
bool consumePermission(std::deque<double>& permissionTimes, double time) {
    while (!permissionTimes.empty() && permissionTimes.front() < time - kSecondsForAnEffect)
        permissionTimes.pop_front();
    if (permissionTimes.empty()) return false;
    permissionTimes.pop_front();
    return true;
}

// Returns whether the event belongs to a request for a table at which the player already had a seat. The game repeats a
// request if its reply was lost. The server then replaces the seat.
bool isFromRepeatedRequest(const std::vector<practice::SeatEvent>& events, std::size_t index) {
    using enum practice::SeatEvent::Kind;
    const auto isReplacedSeat = [&](std::size_t at) {
        if (at + 1 >= events.size()) return false;
        const practice::SeatEvent &leave = events[at], &join = events[at + 1];
        return leave.kind == GaveUpSeat && join.kind == SatDown && leave.table == join.table && leave.time == join.time;
    };
    return isReplacedSeat(index) || (index > 0 && isReplacedSeat(index - 1));
}

}  // namespace

const ConsistencyChecker::Check ConsistencyChecker::kChecks[] = {
    {"rule 1, login", 12, &ConsistencyChecker::checkLogin},
    {"rule 1, account", 4, &ConsistencyChecker::checkAccount},
    {"rule 1, login button", 8, &ConsistencyChecker::checkLoginButton},
    {"rule 2, coins", 4, &ConsistencyChecker::checkCoins},
    {"rule 2, energy", 6, &ConsistencyChecker::checkEnergy},
    {"rule 3, table", 10, &ConsistencyChecker::checkTable},
    {"rule 3, type of game", 3, &ConsistencyChecker::checkGameType},
    {kQuestionCheck, 9, &ConsistencyChecker::checkQuestion},
    {"rule 3, players", 8, &ConsistencyChecker::checkPlayers},
    {"rule 3, penalty letters", 2, &ConsistencyChecker::checkPenaltyLetters},
    {"rule 3, latecomer", 20, &ConsistencyChecker::checkLateJoinQuestion},
    {"rule 4, left table", 5, &ConsistencyChecker::checkLeftTable},
    {"rule 4, search notice", 4, &ConsistencyChecker::checkSearchNotice, false},
    {kWaitingNoticeCheck,
     roles::SeatManager::kSeatCheckWaitSeconds + roles::SeatManager::kTableWaitSeconds + kMaxSecondsInTransit,
     &ConsistencyChecker::checkWaitingNotice, false},
    {"rule 5, needless notice", 5, &ConsistencyChecker::checkNeedlessWaitingNotice},
    {"rule 5, frame time", 0, &ConsistencyChecker::checkFrameTime},
    {"rule 7, content files", 60, &ConsistencyChecker::checkContentFiles},
    {"rule 7, question picture", 1, &ConsistencyChecker::checkQuestionPicture},
    {"rule 8, owner", 3, &ConsistencyChecker::checkOwnership},
    {"rule 8, party dialog", 1, &ConsistencyChecker::checkPartyDialog, false},
    {"rule 8, player name", 6, &ConsistencyChecker::checkNames},
    {"rule 8, migration question", 15, &ConsistencyChecker::checkMigrationQuestion},
    // After five rejections, the game pauses for half a minute before it tries again.
    {"rule 9, purchase", 70, &ConsistencyChecker::checkPurchases},
};

ConsistencyChecker::ConsistencyChecker(ScreenWorld& world, SimulatedPlayer& player) : world_(world), player_(player) {
    if (world_.gameServer().onlinePlayerCount() == 0) return;
    readFaultCount_ = world_.gameServer().injectedFaults().size();
    readSeatEntryCount_ = world_.gameServer().seatEvents().size();
    readLedgerEntryCount_ = world_.gameServer().ledger().size();
    // The player may already have a seat to which the game has not returned yet. Its ticket will be paid later.
    if (const std::string table = world_.gameServer().playerInfo().table; !table.empty()) ++unpaidTickets_[table];
}

void ConsistencyChecker::allowSeatRequest() {
    leftTable_.clear();
    seatRequestTimes_.push_back(world_.gameServer().now());
    allowLeave();  // A new seat replaces the old one.
}

void ConsistencyChecker::allowPartyLink() {
    unseenTable_.clear();
    allowSeatRequest();
}

// Keeps all permissions valid, because the actions that they allow may still have an effect.
void ConsistencyChecker::onPhoneInterrupted() {
    if (!engine::director().runningScene()) {  // The program was restarted and has shown nothing yet.
        unseenTable_ = world_.gameServer().playerInfo().table;
        isSearchNoticeShown_ = false;
        for (AllowedLeave& leave : allowedLeaves_) leave.unseenTable = unseenTable_;
    }
    errorStartTimes_.clear();
    leftTable_.clear();       // After a restart, the game does not know that the player has left this table.
    blockingScreen_.clear();  // A notice may have been open during the interruption.
    observer_.clearExpectedNotices();
    downloadCheckStart_ = world_.gameServer().now();
    for (auto& [energy, time] : recentEnergyValues_) time = world_.gameServer().now();
    std::ranges::fill(seatRequestTimes_, world_.gameServer().now());
    if (unshownSeat_) unshownSeat_->time = world_.gameServer().now();
    for (AllowedLeave& leave : allowedLeaves_) leave.time = world_.gameServer().now();
}

void ConsistencyChecker::expectNotice(const ServerNotice& notice) {
    if (world_.gameServer().playerInfo().online) observer_.expectNotice(notice);
}

void ConsistencyChecker::allowLeave() { allowedLeaves_.push_back({world_.gameServer().now(), unseenTable_}); }

// Does nothing if the latest permission has already expired.
void ConsistencyChecker::extendLatestAllowedLeave(double time) {
    if (!allowedLeaves_.empty() && allowedLeaves_.back().time >= time - kSecondsForAnEffect)
        allowedLeaves_.back().time = time;
}

void ConsistencyChecker::expectFinalLeave() {
    allowLeave();
    leftTable_ = world_.gameServer().playerInfo().table;
}

void ConsistencyChecker::expectAccount(const std::string& id) {
    expectedAccount_ = id;
    allowLeavingUnseenTable();  // The player leaves the running game together with the account.
}

void ConsistencyChecker::allowLeavingUnseenTable() {
    unseenTable_.clear();
    for (AllowedLeave& leave : allowedLeaves_) leave.unseenTable.clear();
}

void ConsistencyChecker::allowAccountDeletion() { ownership_.allowDeletion(); }

void ConsistencyChecker::expectPurchaseCredit(const std::string& buyer) { ownership_.expectPurchase(buyer); }

void ConsistencyChecker::runChecks() {
    if (!hasNoError() || engine::director().hasProgramEnded()) return;
    const practice::PlayerInfo before = std::exchange(person_, world_.gameServer().playerInfo());
    if (person_.energy < before.energy || person_.id != before.id) recentEnergyValues_.clear();
    if (person_.id != before.id) {
        leftTable_.clear();
        observer_.clearExpectedNotices();
    }
    recentEnergyValues_[person_.energy] = world_.gameServer().now();
    if (person_.coins != before.coins) {
        const bool mayBeHeardAgain = person_.id == before.id && world_.gameServer().pendingMessageCount() > 0;
        previousCoins_ = mayBeHeardAgain ? std::optional(before.coins) : std::nullopt;
    }
    // The server announces the price at the beginning of a game, so coins that the player gets later do not change it.
    if (person_.table_state != "bid_on_category" && person_.table_state != "broadcast_bid")
        ticketPrice_ = std::min(kTicket, person_.coins);
    if (person_.penalty_letters != before.penalty_letters) previousLetters_.first = before.penalty_letters;
    if (person_.table_state == "handle_question_feedback") previousLetters_.second = world_.gameServer().now();
    readFaults();
    checkSeatEntries();
    updateUnseenTable();
    checkAccountRecords();
    checkLedgerEntries();
    const double now = world_.gameServer().now();
    // Too much may have happened since the last check.
    if (now - std::exchange(lastCheckTime_, now) > kSecondsBetweenLooks) errorStartTimes_.clear();
    const bool isWaiting = isServerBusy();
    for (const Check& check : kChecks) {
        const std::string fault = isWaiting && check.isPausedWhileServerIsBusy ? "" : (this->*check.findError)();
        if (fault.empty()) {
            errorStartTimes_.erase(check.name);
        } else if (now - errorStartTimes_.try_emplace(check.name, now).first->second > check.maxSeconds) {
            return reportError(std::string(check.name) + ": " + fault);
        }
    }
    leaveBlockingScreen(isWaiting ? "" : findBlockingScreen());
    if (!observer_.firstError().empty()) reportError("rule 6: " + observer_.firstError());
}

void ConsistencyChecker::clearRecords() {
    world_.gameServer().clearHistory();
    readFaultCount_ = readSeatEntryCount_ = readLedgerEntryCount_ = 0;
    unpaidTickets_.clear();
}

AssertionResult ConsistencyChecker::result() const {
    return hasNoError() ? AssertionSuccess() : AssertionFailure() << error_;
}

bool ConsistencyChecker::isInPlay() const {
    return !person_.table.empty() && world_.game().screen().runningPlay() && !player_.isResultShown();
}

bool ConsistencyChecker::isWaitingForTournament() const {
    return person_.table.starts_with("tournament") && person_.table_state == "wait_for_players";
}

void ConsistencyChecker::reportError(const std::string& description) {
    if (hasNoError()) error_ = description + player_.describeSituation();
}

void ConsistencyChecker::readFaults() {
    using enum practice::Fault;
    static constexpr const char* kNames[] = {"request rejected and seat freed",
                                             "request delayed",
                                             "seat granted without a table",
                                             "stream ended",
                                             "stream ended with an error",
                                             "table closed",
                                             "coins granted",
                                             "players announced again",
                                             "round result delayed",
                                             "round result repeated",
                                             "request rejected",
                                             "request rejected, but executed",
                                             "table changed immediately",
                                             "new table closed",
                                             "request ignored"};
    static_assert(std::size(kNames) == practice::fault_kind_count);
    const auto faults = world_.gameServer().injectedFaults();
    for (; readFaultCount_ < faults.size(); ++readFaultCount_) {
        const practice::InjectedFault& injected = faults[readFaultCount_];
        const bool isRefusal = injected.fault == RefuseWithoutEffect || injected.fault == ExecuteButRefuse;
        const bool isAboutSeat = injected.is_seat_request || injected.topic == "game:iq:activetable";
        if (isAboutSeat && (isRefusal || injected.fault == IgnoreRequest)) extendSeatFaultPeriod(injected);
        if (isAboutSeat && isRefusal) errorStartTimes_.erase(kWaitingNoticeCheck);  // The game needs further replies.
        // The server has given the player the seat in spite of its rejection, so the game may give it back.
        if (isAboutSeat && injected.fault == ExecuteButRefuse) allowLeave();
        // The game will repeat the request or leave the old seat, so the player's decision to leave stays valid.
        if (injected.fault == RefuseWithoutEffect && isAboutSeat) extendLatestAllowedLeave(injected.time);
        lastFaultTime_ = injected.time;
        if (injected.fault == ExecuteButRefuse && injected.topic == "rbz:iq:deletedata")
            ownership_.expectDeletionNotice();
        const bool isAnswer = injected.topic == "yarvel:iq:answer";
        if (isAnswer && !isRefusal) questionWithLostAnswer_ = questionId_;
        if (isAnswer && isRefusal) errorStartTimes_.erase(kQuestionCheck);  // The game will repeat the answer.
        stress_run::logAction("(server fault at " + injected.topic + ": " + kNames[static_cast<int>(injected.fault)] +
                              ")");
    }
}

// Extends the time in which the checks ignore errors about the seat. After each rejection, the game waits longer before
// it repeats a request. Without a reply, it waits until it considers the connection dead.
void ConsistencyChecker::extendSeatFaultPeriod(const practice::InjectedFault& injected) {
    if (injected.time > seatFaultsEnd_) seatFaultsStart_ = injected.time;
    const double silence = injected.fault == practice::Fault::IgnoreRequest ? kSecondsUntilRequestTimeout : 0;
    seatFaultsEnd_ = injected.time + silence + kSecondsUntilSeatRequestIsRepeated + (injected.time - seatFaultsStart_);
}

bool ConsistencyChecker::isServerBusy() const {
    return world_.gameServer().pendingMessageCount() > 0 || world_.gameServer().now() < seatFaultsEnd_;
}

// --- Rules 1 and 2

std::string ConsistencyChecker::checkLogin() {
    // After several failed logins, the game waits longer than this check allows.
    const bool isLongDelay = g_mainApp->GetJabber().LoginDelayMilliseconds() > 8'000;
    return player_.isOnline() || isLongDelay ? "" : "the player is not logged in";
}

std::string ConsistencyChecker::checkAccount() {
    if (!player_.isOnline()) return "";
    if (expectedAccount_.empty()) expectedAccount_ = person_.id;
    return person_.id == expectedAccount_
               ? ""
               : "the game uses the account " + person_.id + " instead of " + expectedAccount_;
}

// Only guests have a login button.
std::string ConsistencyChecker::checkLoginButton() {
    if (!player_.isIdleInLobby()) return "";
    const bool isGuest = person_.id.ends_with("@" + quobi::deploymentConfig().text("domains", "guest"));
    if (isGuest == world_.shows("loginbtn.png")) return "";
    return isGuest ? "the login button is missing for a guest" : "the login button is shown to " + person_.id;
}

std::string ConsistencyChecker::checkCoins() {
    const auto boards = on_screen::findPictures(kCoinsWhileBidding);
    const engine::Node* board = boards.empty() ? on_screen::findNode<CoinDisplay>() : boards.front();
    const auto shown = board ? parseNumber(collectTexts(*board)) : std::nullopt;
    // A result screen does not update its amounts.
    if (!shown || !player_.isOnline() || player_.isResultShown()) return "";
    // The game may not know yet that the player has lost the seat. checkTable() limits the time.
    if (person_.table.empty() && *shown == person_.coins - sumShownBids()) return "";
    const std::int64_t bids = person_.table_state == "broadcast_bid" ? sumShownBids() : 0;
    if (previousCoins_ && *shown == *previousCoins_ - bids) return "";
    if (*shown == person_.coins - bids) {
        const std::int64_t ticket = person_.party_code.empty() ? ticketPrice_ : 0;
        const bool isTicketBid = bids > 0 && *shown < std::min(ticket, person_.coins);
        return isTicketBid ? "the bids leave only " + std::to_string(*shown) + " coins for the ticket" : "";
    }
    return "the screen shows " + std::to_string(*shown) + " coins, but the server has " +
           std::to_string(person_.coins) + ", with bids of " + std::to_string(bids);
}

std::string ConsistencyChecker::checkEnergy() {
    const engine::Node* board = on_screen::findNode<EnergyBar>();
    const std::string text = board ? collectTexts(*board) : "";
    const auto shown = parseNumber(text.substr(0, text.find('/')));
    if (!shown || !player_.isOnline() || player_.isResultShown()) return "";
    const auto had = recentEnergyValues_.find(static_cast<int>(*shown));
    if (had != recentEnergyValues_.end() && world_.gameServer().now() < had->second + kSecondsUntilGrownEnergyIsShown)
        return "";
    return "the screen shows the energy " + text + ", but the server has " + std::to_string(person_.energy);
}

// --- Rule 3

std::string ConsistencyChecker::checkTable() {
    if (!player_.isOnline() || person_.table_state == "results" || findNotice()) return "";
    if (player_.isResultShown()) {
        if (person_.table.empty() || !on_screen::findNode<ResultLayer>())
            return "";  // A page may cover a running game.
        return "the screen still shows the last result, but the next game has begun at " + inQuotes(person_.table);
    }
    const YarvelGame* table = world_.game().table().currentGame();
    const bool showsNone = !table || (player_.isAtGameSelection() && !isWaitingForTournament());
    if (!table && !world_.game().table().seatState().isJoiningOrReturningToTable() &&
        world_.game().screen().runningPlay())
        return "the play scene is open, but there is no table and no request for one";
    const std::string shown = showsNone ? "" : table->getTableId();
    if (shown == person_.table) return "";
    const bool showsDeadGame = shown.empty() && world_.game().screen().runningPlay();
    return "on the server, the player is at " + inQuotes(person_.table) + " in state " + person_.table_state +
           ", but the game shows " + (showsDeadGame ? "the end of another game" : inQuotes(shown));
}

std::string ConsistencyChecker::checkGameType() {
    const bool asTournament = world_.shows("TOURNAMENT!!!!!") || world_.shows("YOUR RANK");
    const bool asRelearning = world_.shows("RELEARNING!!!!!");
    if (!asTournament && !asRelearning) return "";
    if (person_.table.empty() || person_.table.starts_with(asTournament ? "tournament" : "relearning")) return "";
    return "the game at " + inQuotes(person_.table) + " is shown as " +
           (asTournament ? "a tournament" : "a relearning game");
}

std::string ConsistencyChecker::checkQuestion() {
    const auto question = world_.gameServer().currentQuestion();
    if (!question || !question->player_needs_to_answer || !player_.isOnline() || !world_.game().screen().runningPlay())
        return "";
    if (WebViewLayer::current()) return "";  // The player has opened a page over the question.
    if (std::exchange(questionId_, question->id) != question->id || question->id == questionWithLostAnswer_) return "";
    return "the player cannot answer question " + std::to_string(question->number);
}

std::string ConsistencyChecker::checkPlayers() {
    const auto* strip = on_screen::findNode<YarvelPageView>();
    if (!strip || !player_.isOnline() || !isInPlay()) return "";
    std::vector<std::string> shown;
    for (int index = 0; index < strip->getPlayerCount(); ++index) {
        const PlayerInfoHolderStruct* holder = strip->getPlayerAtPageViewIdx(index);
        if (holder->status != STATUS_LEFT) shown.push_back(holder->playerId);
    }
    std::ranges::sort(shown);
    std::ranges::sort(person_.other_player_ids);
    if (shown == person_.other_player_ids) return "";
    return "the game shows the players " + testing::PrintToString(shown) + ", but at the table are " +
           testing::PrintToString(person_.other_player_ids);
}

std::string ConsistencyChecker::checkPenaltyLetters() {
    const auto* word = on_screen::findNode<PenaltyWordFrame>();
    // The results do not contain players who only watch. So a late result can leave them with old letters.
    const bool isInResults = person_.state == "playing" || person_.state == "yarvel";
    if (!word || !player_.isOnline() || !isInPlay() || !isInResults) return "";
    std::string shown;
    for (const auto& child : word->directChildren()) {
        const auto* letter = engine::as<const engine::BitmapLabel>(child.get());
        if (letter && letter->color() == engine::colors::white) shown += letter->string();
    }
    const auto& [earlier, until] = previousLetters_;
    const bool isToldLate = shown == earlier && world_.gameServer().now() < until + kSecondsUntilALateResult;
    if (shown == person_.penalty_letters || isToldLate) return "";
    return "the screen shows the letters " + inQuotes(shown) + ", but the player has " +
           inQuotes(person_.penalty_letters);
}

std::string ConsistencyChecker::checkLateJoinQuestion() {
    const bool isAsked = on_screen::findNode<Dialog>() || person_.state != "not-playing";
    if (isAsked || !player_.isOnline() || !isInPlay()) return "";
    // If the server has rejected the choice to watch, the player watches all the same, so the game does not ask again.
    const auto choices = world_.gameServer().receivedStanzas("activatepartyjoin");
    const bool hasChosenToWatch = !choices.empty() && choices.back().attribute("to") == person_.table &&
                                  choices.back()["query"]["activate"].text == "false";
    return hasChosenToWatch ? "" : "the game does not ask the latecomer whether to play";
}

// --- Rule 4

std::string ConsistencyChecker::checkLeftTable() {
    if (!player_.isOnline() || leftTable_.empty() || person_.table != leftTable_) return "";
    return "the player has left " + inQuotes(leftTable_) + ", but still has a seat there";
}

// Finds out whether the player knows at which table they sit. A notice about the search for the table counts only in
// the lobby, because the splash is closed by then.
void ConsistencyChecker::updateUnseenTable() {
    if (!world_.game().me().isLoggedIn() && isGameUnseen()) {
        unseenTable_ = person_.table;
        isSearchNoticeShown_ = true;  // Only a restart needs this notice.
    }
    if (unseenTable_.empty()) return;
    const bool isTold = world_.shows("Joining active game") || world_.shows("Fetching game information") ||
                        world_.shows("Error Joining Active Game") ||
                        (world_.game().table().isCurrentTable(unseenTable_) && !isGameUnseen());
    if (isTold || person_.table != unseenTable_) unseenTable_.clear();
    if (world_.game().screen().runningLobby() && findWaitingNotice()) isSearchNoticeShown_ = true;
}

// Returns whether the game has begun, but the screen still shows the table's waiting room or the previous result.
bool ConsistencyChecker::isGameUnseen() const {
    if (!player_.isGameRunning()) return false;
    const YarvelGame* shown = world_.game().table().currentGame();
    return shown && shown->getTableId() == person_.table &&
           (shown->getGameState() < TABLE_GAME_INFO || shown->getGameState() >= TABLE_GAME_RESULT);
}

// Removes a permission to leave this table. Returns false if there is none. A permission does not count if the player
// had not seen the table at that time, unless they have answered the question about quitting it.
bool ConsistencyChecker::consumeAllowedLeave(const practice::SeatEvent& entry) {
    std::erase_if(allowedLeaves_,
                  [&](const AllowedLeave& leave) { return leave.time < entry.time - kSecondsForAnEffect; });
    const auto leave = std::ranges::find_if(allowedLeaves_, [&](const AllowedLeave& each) {
        return each.unseenTable != entry.table || entry.table == player_.lastQuitTable();
    });
    if (leave == allowedLeaves_.end()) return false;
    allowedLeaves_.erase(leave);
    return true;
}

std::string ConsistencyChecker::checkSearchNotice() {
    if (isSearchNoticeShown_ || unseenTable_.empty() || !player_.isIdleInLobby()) return "";
    return "there was no notice about the search for the player's table " + inQuotes(unseenTable_);
}

void ConsistencyChecker::checkSeatEntries() {
    using enum practice::SeatEvent::Kind;
    if (const auto* replay = on_screen::findNode<AutoReplayPanel>()) isAutoReplayOn_ = replay->isAutoReplayOn();
    const auto seatings = world_.gameServer().seatEvents();
    for (; readSeatEntryCount_ < seatings.size(); ++readSeatEntryCount_) {
        const practice::SeatEvent& entry = seatings[readSeatEntryCount_];
        stress_run::logAction("(seat event " + std::to_string(static_cast<int>(entry.kind)) + " at " + entry.table +
                              ")");
        if (entry.kind != GaveUpSeat) {
            ++unpaidTickets_[entry.table];
            downloadCheckStart_ = entry.time;
        }
        if (isFromRepeatedRequest(seatings, readSeatEntryCount_)) continue;
        if (entry.kind == SatDown && !consumePermission(seatRequestTimes_, entry.time) && !canRepeatRequest(entry.time))
            reportError("rule 4: the player got a seat without a request at " + entry.table);
        unshownSeat_ = entry.kind == SatDown ? std::optional(entry) : std::nullopt;
        if (entry.kind == GaveUpSeat && !consumeAllowedLeave(entry))
            reportError("rule 4: the seat was given up without the player's decision at " + entry.table);
        if (entry.kind == PlaysAgain && !isAutoReplayOn_)
            reportError("rule 4: the next game cost energy although auto replay was off at " + entry.table);
    }
    if (unshownSeat_ && world_.game().table().isCurrentTable(unshownSeat_->table)) unshownSeat_.reset();
}

// The server may free a seat before the screen shows its table. The game then repeats the player's request.
bool ConsistencyChecker::canRepeatRequest(double time) const {
    return unshownSeat_ && unshownSeat_->time >= time - kSecondsForAnEffect;
}

void ConsistencyChecker::checkLedgerEntries() {
    const auto ledger = world_.gameServer().ledger();
    for (; readLedgerEntryCount_ < ledger.size(); ++readLedgerEntryCount_) {
        const practice::LedgerEntry& entry = ledger[readLedgerEntryCount_];
        if (const std::string fault = ownership_.checkCredit(entry); !fault.empty()) reportError("rule 8: " + fault);
        if (entry.reason != "ticket" || entry.from != person_.id) continue;
        if (--unpaidTickets_[entry.to] < 0) reportError("rule 4: the ticket was paid twice at " + entry.to);
    }
}

// --- Rule 5

// Describes what keeps the player waiting: a notice, or a lobby page or an empty game scene that waits for a table
// although the player has no seat.
std::string ConsistencyChecker::findBlockingScreen() const {
    if (const engine::Node* notice = findNotice()) return "the notice " + inQuotes(collectTexts(*notice));
    if (on_screen::findNode<Dialog>()) return "";
    const roles::CurrentScreen& screen = world_.game().screen();
    const bool isOnTheWay = screen.runningPlay() ? !world_.game().table().currentGame()
                                                 : screen.runningLobby() && !player_.isAtGameSelection();
    return isOnTheWay && person_.table.empty() && !player_.isResultShown() ? "the screen that waits for a table" : "";
}

void ConsistencyChecker::leaveBlockingScreen(const std::string& blockingScreen) {
    const double now = world_.gameServer().now();
    if (std::exchange(blockingScreen_, blockingScreen) != blockingScreen) {
        blockingStartTime_ = now;
        isBackKeyPressed_ = false;
    }
    if (blockingScreen.empty() || now - blockingStartTime_ < kSecondsOfANotice) return;
    if (!std::exchange(isBackKeyPressed_, true)) {
        stress_run::logAction("back key to close " + blockingScreen);
        allowLeave();
        world_.pressBack();
        if (world_.shows("quit") && world_.shows("Yes")) player_.answerQuitQuestion();
    } else if (now - blockingStartTime_ > kSecondsOfANotice + kSecondsForTheBackKey) {
        reportError("rule 5: the back key does not close " + blockingScreen);
    }
}

std::string ConsistencyChecker::checkWaitingNotice() {
    const engine::Node* wait = player_.isOnline() && !isWaitingForTournament() ? findWaitingNotice() : nullptr;
    return wait ? "the screen is still covered by " + inQuotes(collectTexts(*wait)) : "";
}

// Reports a notice that waits although the server owes no reply. Ignores it for some time after a fault of the server,
// because the game may still have to find out what has happened.
std::string ConsistencyChecker::checkNeedlessWaitingNotice() {
    if (world_.gameServer().now() < lastFaultTime_ + kSecondsToRecoverFromAFault) return "";
    const std::string wait = checkWaitingNotice();
    return wait.empty() ? "" : wait + ", although the game waits for no reply";
}

std::string ConsistencyChecker::checkFrameTime() {
    const double longest = observer_.longestFrameSeconds();
    return longest < kSecondsOfAFrame ? "" : "a frame took " + std::to_string(longest) + " s of processor time";
}

// --- Rules 6 and 7

void ConsistencyChecker::tapCoveredButton(const std::vector<engine::Vec2>& buttons) {
    constexpr float kReach = 30;  // Every button is larger than this distance from its center.
    const engine::Weak<const engine::Node> newcomer = engine::as<const engine::Node>(on_screen::findNode<Dialog>());
    if (!newcomer) return;
    const std::string text = collectTexts(*newcomer);
    for (const engine::Vec2 answer : enabledButtonCenters(*newcomer)) {
        const auto target = std::ranges::find_if(buttons, [&](engine::Vec2 button) {
            return std::abs(button.x - answer.x) < 3 * kReach && std::abs(button.y - answer.y) < kReach;
        });
        if (target == buttons.end()) continue;
        stress_run::logAction("tap a button that a new dialog has covered");
        world_.tapAt(*target);
        if (newcomer && newcomer->isOnStage()) return;
        return reportError("rule 6: a tap on a button behind the new dialog has answered " + inQuotes(text));
    }
}

// Checks the files that belong to no screen: the facts, the legends and the archive of a tournament.
std::string ConsistencyChecker::checkContentFiles() {
    using enum practice::Download::Status;
    std::map<std::string, practice::Download::Status> latest;
    for (const practice::Download& download : world_.gameServer().downloads()) latest[download.path] = download.status;
    for (const char* path : {"/facts.txt", "/legends.txt", "/media.json", "/media.zip"}) {
        const auto found = latest.find(path);
        if (found != latest.end() && (found->second == ClosedByClient || found->second == Truncated))
            return "the download of " + inQuotes(path) + " is incomplete, and the game does not repeat it";
    }
    return "";
}

// Reports a cancelled download of the question's picture. The game would repeat it only when the question is already
// open.
std::string ConsistencyChecker::checkQuestionPicture() {
    const auto question = world_.gameServer().currentQuestion();
    if (!question || question->media_url_path.empty()) return "";
    const auto isBrokenOff = [&](const practice::Download& download) {
        return download.path == question->media_url_path && download.time > downloadCheckStart_ &&
               download.status == practice::Download::Status::ClosedByClient;
    };
    if (!std::ranges::any_of(world_.gameServer().downloads(), isBrokenOff)) return "";
    return "the game has cancelled the download of the picture for question " + std::to_string(question->number);
}

// --- Rules 8 and 9

void ConsistencyChecker::checkAccountRecords() {
    if (const std::string fault = ownership_.checkAccounts(person_); !fault.empty()) reportError("rule 8: " + fault);
}

std::string ConsistencyChecker::checkOwnership() { return player_.isOnline() ? ownership_.findForeignItem() : ""; }

std::string ConsistencyChecker::checkPartyDialog() {
    if (!on_screen::findNode<PartyDialog>() || !player_.isAtAssignedTable()) return "";
    return "the party dialog covers the game at " + inQuotes(person_.table);
}

std::string ConsistencyChecker::checkNames() { return ownership_.findDuplicateName(); }

// The server repeats the question about a guest's winnings at each login, so it must be open until the player answers
// it.
std::string ConsistencyChecker::checkMigrationQuestion() {
    if (!person_.has_migration_offer || !player_.isIdleInLobby()) return "";
    return "the question about the guest's winnings was closed without an answer";
}

std::string ConsistencyChecker::checkPurchases() { return player_.isOnline() ? ownership_.findMissingPurchase() : ""; }
