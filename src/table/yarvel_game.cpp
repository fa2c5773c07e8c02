/*
 * Applies the table's events to the stored state and passes them on to the scene.
 * initWithTableInfoStruct() sets the starting state. After that, events enter a queue, and
 * applyIncomingNetworkEvent() takes them out one at a time: applyEvent() changes the state first,
 * then the delegate gets the matching scene event. A handler may add events, delay the queue or
 * close the table in the middle of this loop. The player's requests go straight to the delegate
 * and do not pass through the queue.
 */
#include "table/yarvel_game.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <utility>

#include "platform/log_line.h"
#include "platform/text/read_number.h"
#include "session/friend.h"
#include "table/bare_jid.h"
#include "table/power_up_kinds.h"
#include "table/table_delegate.h"
#include "talk/clock.h"

namespace {

using Incoming = IncomingNetworkEvent::Type;

// Keeps the server's text if it reads as 1 or more: "6" stays "6", but "0" becomes "unknown".
std::string countOrUnknown(const std::string& count) { return quobi::readNumber(count) >= 1 ? count : "unknown"; }

// Returns the largest possible number if the server has not sent the number of the open question.
std::int64_t questionNumberOffsetAtJoining(const YarvelTableInfoStruct& info) {
    if (!info.question || info.question->questionNumber <= 0) return std::numeric_limits<std::int64_t>::max();
    // If question 7 is open and the server has counted 5 questions for this player, the offset is
    // 2.
    return std::int64_t{info.question->questionNumber} - quobi::readNumber(info.questionAsked);
}

// Returns the scene's event for an incoming event. Both have the same payload. PlayerJoined is missing, because
// handlePlayerJoined() sends it with another payload.
std::optional<UiEvent> uiEventFor(Incoming type) {
    switch (type) {
        case Incoming::TableShown:
            return UiEvent::TableShown;
        case Incoming::PlayerLeft:
            return UiEvent::PlayerLeft;
        case Incoming::Question:
            return UiEvent::Question;
        case Incoming::Answer:
            return UiEvent::Answer;
        case Incoming::RoundResult:
            return UiEvent::RoundResult;
        case Incoming::GameResult:
            return UiEvent::GameResult;
        case Incoming::GameInfo:
            return UiEvent::GameInfo;
        case Incoming::BiddingCategories:
            return UiEvent::BiddingCategories;
        case Incoming::BidReceived:
            return UiEvent::BidReceived;
        case Incoming::FinalCategories:
            return UiEvent::FinalCategories;
        case Incoming::TournamentRoundResult:
            return UiEvent::TournamentRoundResult;

        // The following events are unused so far.
        case Incoming::AvatarDownloaded:
            return UiEvent::AvatarDownloaded;
        case Incoming::PlayerInfo:
            return UiEvent::PlayerInfo;
        case Incoming::PlayerInfoFailed:
            return UiEvent::PlayerInfoFailed;

        // Events such as PlayerActivated and TableClosed change the model without a scene event of
        // their own.
        default:
            return std::nullopt;
    }
}

}  // namespace

// The order matters: applyTableInfo() sets `tableId_`, which `gameInfo_` copies below, and the
// phase must be known before the question or the bidding offer is considered.
void YarvelGame::initWithTableInfoStruct(const YarvelTableInfoStruct& info) {
    applyTableInfo(info);
    gameState_ = getTableStateFromString(info.tableState);
    hasJoinedRunningGame_ = isInPlay(gameState_);
    questionNumberOffset_ = hasJoinedRunningGame_ ? questionNumberOffsetAtJoining(info) : 0;
    gameResult_ = nullptr;
    gameInfo_ = std::make_shared<YarvelGameInfo>(YarvelGameInfo{.sender = tableId_,
                                                                .dMaxPlayers = countOrUnknown(info.playerCount),
                                                                .maxPlayers = countOrUnknown(info.maxPlayers),
                                                                .timeout = info.timeoutAt});
    // Starts from an empty list, so that players from an earlier description do not remain.
    players_ = {};
    for (const YarvelPlayerStruct& player : info.players) {
        // Passes false, so that the scene gets no PlayerJoined event for players who were already
        // at the table.
        handlePlayerJoined(MakePlayerInfo(player), false);
    }

    // The description's question or offer is applied just in the phase to which it belongs. In
    // other phases it is ignored, and the stored one stays as it is.
    if (info.question && (gameState_ == TABLE_QUESTION || gameState_ == TABLE_QUESTION_FEEDBACK)) {
        applyQuestion(*info.question);
    } else if (info.biddingCategory && gameState_ == TABLE_BIDDING) {
        applyBiddingOffer(*info.biddingCategory);
    }
}

void YarvelGame::applyTableInfo(const YarvelTableInfoStruct& info) {
    tableId_ = info.tableJid;
    tableType_ = info.type;
    entryKey_ = info.entryKey;
    ticketCost_ = quobi::readInt64(info.ticketCost);
    // The braces here and in the next two lines fill the structs by position, so the values must
    // follow the order of the fields.
    tournament_ = {info.tournamentId, info.tournamentName, info.playerRank, info.questionAsked, info.questionCorrect};
    theme_ = {info.themeUrl, info.themeCloudUrl, info.bgUrl, info.housing1Url, info.housing2Url};
    relearningTimeLimit_ = {info.relearningTotalTime, info.relearningTotalUtcTime};
    // An empty list keeps the power-ups that the constructor received.
    if (!info.powerUps.empty()) powerUps_ = info.powerUps;
    for (const PowerUPStruct& powerUp : info.powerUps) {
        // An unknown power-up is logged, but stays in `powerUps_`.
        if (!isKnownPowerUp(powerUp.id)) quobi::logLine("YARVEL QUIZ", ("Unknown power-up: " + powerUp.id).c_str());
    }

    setPartyName(info.partyName);
    partyCode_ = info.tableInvitePassword;
    partyAdminId_ = info.tableOwner;
    gameStartDeadline_ = static_cast<double>(info.timeoutAt);

    playersCount_ = quobi::readNumber(info.playerCount);
    ownMoneyAtJoining_ = quobi::readInt64(info.money);
}

// Emptying the queue also ends a running loop in applyIncomingNetworkEvent() after the current
// event. That event has already left the queue, so it remains valid for its handler.
void YarvelGame::close() {
    isClosed_ = true;
    incomingEvents_.clear();
    answerRequests_ = {};
}

void YarvelGame::setCountValuesForPowerUP(const std::string& powerUpId, int count) {
    for (PowerUPStruct& powerUp : powerUps_) {
        if (powerUp.id == powerUpId) powerUp.count = count;
    }
}

// The server may send "false" or "False" if the party has no name.
void YarvelGame::setPartyName(const std::string& name) { partyName_ = name == "false" || name == "False" ? "" : name; }

bool YarvelGame::isPartyAdmin() const { return isSameBareJid(partyAdminId_, ownPlayerId()); }

void YarvelGame::setPlayerStatusForId(const std::string& playerId, PLAYER_STATUS status) {
    // Adds the local player if the server has not listed this player at the table yet.
    if (isSameBareJid(playerId, ownPlayerId()) && !players_.find(playerId)) {
        // Joining first makes `ownPlayer_` point to the seated object, so that the status set
        // below also shows in getMyStatus().
        handlePlayerJoined({.playerId = playerId, .playerName = delegate_.getMineInfo()->GetFriendName()}, false);
    }
    // Searches again, because the player may have been added just now.
    const Player player = players_.find(playerId);
    if (!player) return;
    // If this player has no letters and the active player with the most has "YA", this player
    // starts with "YA".
    player->setStatusAndPenaltyLetters(status, players_.penaltyLettersForLatecomer(*player));
}

// Asks the delegate on each call instead of storing the id. The result "" means that the local
// player is unknown, and applyGameResult() then removes nobody.
std::string YarvelGame::ownPlayerId() const {
    const CFriend* me = delegate_.getMineInfo();
    return me ? me->GetJid().Str() : "";
}

void YarvelGame::applyQuestion(const YarvelQuestion& question) {
    question_ = makeTableQuestion(question);
    phaseTimeoutSeconds_ = static_cast<double>(question.timeout);
    // Remembers the answer for isResultOfCurrentQuestion(), which looks up earlier questions by
    // number. A question without a number cannot be found that way, so it is not stored.
    if (question.questionNumber > 0) correctAnswers_[question.questionNumber] = question.correctAnswer;
}

// Returns nullopt if the server has not sent both numbers. The question's number may be missing (0) if the player
// has returned to the table during this question.
std::optional<std::int64_t> YarvelGame::questionNumberOffset(const YarvelTournamentRoundResult& result) const {
    // A result without the player's own part counts as 0, which leads to nullopt below.
    const std::int64_t counted = result.playerResult ? quobi::readNumber(result.playerResult->questionsAsked) : 0;
    if (counted <= 0 || question_.questionNumber <= 0) return std::nullopt;
    return question_.questionNumber - counted;
}

// Several questions may have the same correct answer, for example "True". The server's count of questions then shows
// whether the result is late. A count that is too small is no proof alone, because the server may not count every
// question.
bool YarvelGame::isResultOfCurrentQuestion(const YarvelTournamentRoundResult& result) const {
    // Example: question 8 is open and the stored offset is 1, so its result should have the count
    // 7. A result with the count 6 has the offset 2, which points to question 8 - (2 - 1) = 7. If
    // question 7 had the same answer as this result, the result is late. If its answer differs or
    // is not stored, the result is accepted, and the server has probably skipped a question in its
    // count.
    if (!isResultOf(question_, result)) return false;
    const std::optional<std::int64_t> offset = questionNumberOffset(result);
    // An unknown stored offset is the largest possible number, so the function returns here and
    // the subtraction below never uses that number.
    if (!offset || *offset <= questionNumberOffset_) return true;
    const auto earlier = correctAnswers_.find(question_.questionNumber - (*offset - questionNumberOffset_));
    return earlier == correctAnswers_.end() || !isSameAnswer(earlier->second, result.correctAnswer);
}

// Turns the duration of the bidding into an end time in seconds. An offer with 20000 ms that
// arrived at 100000 ms ends at 20 + 100 = 120.
void YarvelGame::applyBiddingOffer(const YarvelBiddingCategory& offer) {
    // The offer may have waited for the main thread, for example while the app was in the background.
    phaseTimeoutSeconds_ = offer.timeout / 1000 + static_cast<double>(offer.arrivalTimeMs / 1000);
    bidding_.biddingCategories = offer.categories;
    bidding_.bidValue = offer.bidValue;
    bidding_.categoryListLength = offer.categoryCount;
}

void YarvelGame::applyFinalCategories(const YarvelFinalCategories& categories) {
    // Stored as it arrives, without the conversion from milliseconds that applyBiddingOffer()
    // makes.
    phaseTimeoutSeconds_ = categories.timeout;
    bidding_.finalCategories = categories.categories;
    bidding_.finalCategoriesTotal = categories.totalBidAmount;
    bidding_.categoryListLength = categories.categoryCount;
    // Comes last, so that code called from here already finds the new values in bidding().
    delegate_.OnStakesCollected(categories.money);
}

void YarvelGame::applyGameInfo(std::shared_ptr<const YarvelGameInfo> info) {
    totalPot_ = quobi::readInt64(info->totalPot);
    // `dMaxPlayers` holds the number of players here, as in initWithTableInfoStruct(), which fills
    // it from `playerCount`.
    playersCount_ = quobi::readNumber(info->dMaxPlayers);
    players_.startGame(info->players);
    // Must follow startGame(), which gives STATUS_LEFT to a player missing from the list. The
    // local player counts as playing in either case.
    ownPlayer_->status = STATUS_PLAYING;
    gameStartDeadline_ = static_cast<double>(info->timeout);
    gameInfo_ = std::move(info);
}

void YarvelGame::applyGameResult(std::shared_ptr<const YarvelGameResult> result) {
    players_.updateMoney(result->otherPlayers);
    players_.filterPlayersOnResult(*result, ownPlayerId());
    // The pointer is moved last, because the calls above still read the result.
    gameResult_ = std::move(result);
}

void YarvelGame::handlePlayerJoined(const CPPPlayerInfo& info, bool announce) {
    // Reuses the existing friend record if there is one. Otherwise the player gets a new record
    // with the presence "offline".
    std::shared_ptr<CFriend> friendRecord = delegate_.findFriend(info.playerId);
    if (!friendRecord)
        friendRecord = std::make_shared<CFriend>(info.playerName, info.playerId, info.playerId, "offline");
    const auto player = std::make_shared<YarvelPlayer>(std::move(friendRecord), TableType::Ordinary, info);
    const std::string ownJid = ownPlayerId();
    // If the player is already at the table, seat() returns the older object and the new one is
    // dropped. Use `seated` from here on, so that `ownPlayer_`, the scene and the list share one
    // object.
    const Player seated = players_.seat(player, ownJid);
    if (isSameBareJid(info.playerId, ownJid)) ownPlayer_ = seated;
    if (announce) addYarvelAnimationEvent(UiEvent::PlayerJoined, seated);
}

void YarvelGame::handleJoinEvent(const CPPPlayerInfo& info) {
    // A join can lift TABLE_UNKNOWN to TABLE_WAITING, but does not move a later phase back:
    // TABLE_QUESTION stays TABLE_QUESTION.
    gameState_ = std::max(gameState_, TABLE_WAITING);
    handlePlayerJoined(info, true);
}

void YarvelGame::handlePlayerLeaved(const CPPLeaveTableReceived& leave) {
    const Player player = players_.find(leave.leave);
    if (!player) return;
    // The player is just marked here and stays in the list, so the scene can still look this
    // player up. validatePlayers() removes marked players later.
    player->status = STATUS_LEFT;
    // The avatar is identified by the part of the JID before the "@", which is read only from a
    // valid JID.
    if (const buzz::Jid jid(leave.leave); jid.IsValid()) delegate_.removePlayerAvatarImageForFbId(jid.node());
}

void YarvelGame::addOnIncomingNetworkEvent(IncomingNetworkEvent event) {
    if (isClosed_) return;
    incomingEvents_.push_back(std::move(event));
    applyIncomingNetworkEvent();
}

void YarvelGame::insertOnIncomingNetworkEvent(IncomingNetworkEvent event) {
    if (isClosed_) return;
    // The event being applied has already left the queue, so the front position means directly
    // after it. Two events inserted during the same event therefore run in reverse order. Outside
    // the loop, the queue may hold delayed events, and the new one waits behind them.
    incomingEvents_.insert(isApplyingEvents_ ? incomingEvents_.begin() : incomingEvents_.end(), std::move(event));
    applyIncomingNetworkEvent();
}

void YarvelGame::delayIncomingEvents(std::uint64_t milliseconds) {
    // Stores an end time, not a duration: 3000 ms requested at 5000 gives 8000. A later call
    // replaces the earlier end time, even with a shorter one.
    eventsDelayedUntilMs_ = talk_base::Time() + milliseconds;
}

void YarvelGame::applyIncomingNetworkEvent() {
    // A handler that adds an event gets back here while the loop below is still running. Returning
    // at once keeps the events from nesting, and the outer loop takes the new event from the
    // queue.
    if (isApplyingEvents_) return;
    // Keeps this object alive, even if the controller releases it during an event.
    const auto self = shared_from_this();
    isApplyingEvents_ = true;
    // Checks the time before each event, so a delay requested during one event already holds back
    // the next.
    while (!incomingEvents_.empty() && talk_base::Time() >= eventsDelayedUntilMs_) {
        // Takes the event out of the queue before applying it, because a handler may insert events
        // or clear the queue through close().
        const IncomingNetworkEvent event = std::move(incomingEvents_.front());
        incomingEvents_.pop_front();
        // The next question may still be on its way when the player leaves the table. The player then waits for the
        // result of the game.
        if (event.type == Incoming::Question && gameState_ == TABLE_DESTROYED) continue;
        applyEvent(event);
        // Answers are no longer repeated once the phase has moved on. If the next question follows
        // directly, the phase is still TABLE_QUESTION and the older requests continue.
        if (gameState_ != TABLE_QUESTION) answerRequests_ = {};
        // The scene is notified after the change, so a handler that reads the model finds the new
        // state. This also happens if the event was ignored, for example a late round result.
        if (const auto code = uiEventFor(event.type)) addYarvelAnimationEvent(*code, event.payload);
    }
    isApplyingEvents_ = false;
}

// Where an event starts a new phase, the phase is set before the payload is read. It therefore
// changes even if the payload is not of the expected type, and the stored data then stays as it
// was.
void YarvelGame::applyEvent(const IncomingNetworkEvent& event) {
    const TableEventPayload& payload = event.payload;
    switch (event.type) {
        case Incoming::PlayerJoined:
            if (const auto player = payload.as<CPPPlayerInfo>()) handleJoinEvent(*player);
            break;
        case Incoming::PlayerLeft:
            if (const auto leave = payload.as<CPPLeaveTableReceived>()) handlePlayerLeaved(*leave);
            break;
        case Incoming::PlayerActivated:
            if (const auto player = payload.as<ActivatePlayerStruct>()) {
                setPlayerStatusForId(player->player, player->status);
                delegate_.activatePlayer(player->player);
            }
            break;
        case Incoming::GameInfo:
            gameState_ = TABLE_GAME_INFO;
            if (auto info = payload.as<YarvelGameInfo>()) applyGameInfo(std::move(info));
            break;
        case Incoming::BiddingCategories:
            gameState_ = TABLE_BIDDING;
            if (const auto offer = payload.as<YarvelBiddingCategory>()) applyBiddingOffer(*offer);
            break;
        case Incoming::FinalCategories:
            gameState_ = TABLE_FINAL_CATEGORIES;
            if (const auto categories = payload.as<YarvelFinalCategories>()) applyFinalCategories(*categories);
            break;
        case Incoming::Question:
            gameState_ = TABLE_QUESTION;
            if (const auto question = payload.as<YarvelQuestion>()) applyQuestion(*question);
            break;
        case Incoming::RoundResult:
            if (const auto result = payload.as<YarvelRoundResultStruct>()) {
                // The letters are updated even from a late result. Only the change of phase below
                // depends on whether the result belongs to the current question.
                players_.updateYarvelStatus(result->players);
                if (isResultOf(question_, *result)) gameState_ = std::max(gameState_, TABLE_ROUND_RESULT);
            }
            break;
        case Incoming::TournamentRoundResult:
            if (const auto result = payload.as<YarvelTournamentRoundResult>();
                result && isResultOfCurrentQuestion(*result)) {
                // With std::max, a result that arrives after the end of the game leaves
                // TABLE_GAME_RESULT (15) in place instead of going back to 14.
                gameState_ = std::max(gameState_, TABLE_ROUND_RESULT);
                // Updated after the check above, which needs the previous offset. If the result
                // has no usable count, the previous offset stays.
                questionNumberOffset_ = questionNumberOffset(*result).value_or(questionNumberOffset_);
            }
            break;
        case Incoming::GameResult:
            gameState_ = TABLE_GAME_RESULT;
            if (auto result = payload.as<YarvelGameResult>()) applyGameResult(std::move(result));
            break;
        case Incoming::TableClosed:
            gameState_ = TABLE_DESTROYED;
            break;
        // Events such as TableShown leave the model unchanged, but the loop may still pass them to
        // the scene.
        default:
            break;
    }
}

void YarvelGame::addYarvelAnimationEvent(UiEvent code, TableEventPayload payload) {
    // The table may have been closed while the event was being applied, so this is checked again
    // before the scene is called.
    if (!isClosed_) delegate_.updateUIOnNetworkEvent({code, std::move(payload)});
}

bool YarvelGame::selectAnswer(const std::string& answer, const std::string& questionId) {
    if (isClosed_) return false;
    // The stored request keeps the answer going until `answerRequests_` is cleared. The return
    // value true means that the answer was handed over, not that the server accepted it.
    answerRequests_.Add(delegate_.SelectAnswer(tableId_, answer, questionId));
    return true;
}

bool YarvelGame::sendBid(const std::vector<YarvelCategoryBids>& bids, bool finalBid) {
    if (isClosed_) return false;
    // Unlike an answer, a bid leaves no request in this object that a change of phase could end.
    delegate_.SendBid(tableId_, bids, finalBid);
    return true;
}

bool YarvelGame::getPlayerInfo(const std::string& playerId) {
    if (isClosed_) return false;
    delegate_.GetPlayerInfo(tableId_, playerId);
    return true;
}

bool YarvelGame::leaveTable() {
    // Set even if the table is already closed. In this phase the loop drops questions that still
    // arrive, while a game result is applied and moves the phase to TABLE_GAME_RESULT.
    gameState_ = TABLE_DESTROYED;
    if (isClosed_) return false;
    delegate_.leaveGame(tableId_);
    return true;
}

bool YarvelGame::blockChatForPlayerId(const std::string& playerId) {
    if (isClosed_) return false;
    // Blocking and unblocking share one delegate call and differ just in the action word, which
    // must match what the delegate expects.
    delegate_.performChatActionFor(tableId_, playerId, "block");
    return true;
}

bool YarvelGame::unblockChatForPlayerId(const std::string& playerId) {
    if (isClosed_) return false;
    delegate_.performChatActionFor(tableId_, playerId, "unblock");
    return true;
}
