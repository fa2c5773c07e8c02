#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "session/persistent_request.h"
#include "table/network_events.h"
#include "table/table_players.h"
#include "table/table_records.h"
#include "table/table_state.h"
#include "table/yarvel_animations.h"

class TableDelegate;

// The model of the joined table. It applies the table's events one by one, stores the resulting state and notifies the
// running scene. It also sends the player's requests. The controller creates it with std::make_shared, and calls
// close() before releasing it. Main thread only.
class YarvelGame : public std::enable_shared_from_this<YarvelGame> {
public:
    using Player = TablePlayers::Player;

    // `knownPowerUps` are kept if the description of the table lists no power-ups.
    explicit YarvelGame(TableDelegate& delegate, std::vector<PowerUPStruct> knownPowerUps = {})
        : delegate_(delegate), powerUps_(std::move(knownPowerUps)) {}
    void initWithTableInfoStruct(const YarvelTableInfoStruct& info);
    // Discards the waiting events. After this call, no event is applied and no request is sent. Can be called while a
    // scene handles an event.
    void close();

    // Properties of the table.
    const std::string& getTableId() const { return tableId_; }  // a bare JID
    const std::string& getTableType() const { return tableType_; }
    const std::string& getEntryKey() const { return entryKey_; }
    std::int64_t getTicketCost() const { return ticketCost_; }
    const TableTournament& tournament() const { return tournament_; }
    const TableTheme& theme() const { return theme_; }
    const std::vector<PowerUPStruct>& powerUps() const { return powerUps_; }
    void setCountValuesForPowerUP(const std::string& powerUpId, int count);

    // Properties of the party.
    const std::string& getPartyName() const { return partyName_; }
    void setPartyName(const std::string& name);
    const std::string& getPartyCode() const { return partyCode_; }
    const std::string& getPartyAdmin() const { return partyAdminId_; }
    void setPartyAdmin(const std::string& playerId) { partyAdminId_ = playerId; }
    bool isPartyAdmin() const;
    // While the table waits for players, returns the time at which this wait ends, in seconds on the clock of
    // talk_base::Time().
    double getBeginGameWaitTime() const { return gameStartDeadline_; }
    void extendBeginGameWaitTime(double additionalSeconds) {
        gameStartDeadline_ += additionalSeconds;
        isExtensionPending_ = false;
    }
    // True while the admin of the party has requested a later start, and the server has not sent the new time yet.
    bool isExtensionPending() const { return isExtensionPending_; }
    void setExtensionPending(bool pending) { isExtensionPending_ = pending; }

    // The state of the game.
    TableState getGameState() const { return gameState_; }
    std::shared_ptr<const YarvelGameInfo> getGameInfo() const { return gameInfo_; }
    void resetGameState() {  // prepares the next game at the same table
        gameState_ = TABLE_WAITING;
        hasJoinedRunningGame_ = false;
        questionNumberOffset_ = 0;
        correctAnswers_.clear();
    }
    // Returns whether the game had already reached the questions when the player joined or came back to the table.
    bool hasJoinedRunningGame() const { return hasJoinedRunningGame_; }
    // The meaning of this value depends on the phase of the game. During a question, it is the number of seconds that
    // were left to answer when the question arrived. During the bidding, it is the time at which the bidding ends, in
    // seconds on the clock of talk_base::Time().
    double getPhaseTimeoutSeconds() const { return phaseTimeoutSeconds_; }
    const TableBidding& bidding() const { return bidding_; }
    const TableQuestion& question() const { return question_; }
    // Returns false if the result is late, so that it belongs to an earlier question.
    bool isResultOfCurrentQuestion(const YarvelTournamentRoundResult& result) const;
    // Returns the latest game result that this object has received, or null if there is none.
    std::shared_ptr<const YarvelGameResult> getGameResultStruct() const { return gameResult_; }

    // The players. Functions that search for a player return null if nobody matches.
    std::vector<Player> getPlayers() const { return players_.all(); }  // the local player comes first
    int getPlayersCount() const { return playersCount_; }              // as reported by the server
    Player getPlayerInfoForId(const std::string& playerId) const { return players_.find(playerId); }
    void validatePlayers() { players_.removePlayersWhoLeft(); }
    PLAYER_STATUS getMyStatus() const { return ownPlayer_->status; }
    void setMyStatus(PLAYER_STATUS status) { ownPlayer_->status = status; }
    // Sets the status of a player who joins the running game, and the penalty letters with which this player starts.
    void setPlayerStatusForId(const std::string& playerId, PLAYER_STATUS status);
    std::string penaltyLettersForLatecomer() const { return players_.penaltyLettersForLatecomer(*ownPlayer_); }

    // The following two functions add an event to the queue, and apply the waiting events. addOnIncomingNetworkEvent()
    // adds the event at the end. insertOnIncomingNetworkEvent() adds it at the front if another event is being applied,
    // otherwise at the end.
    void addOnIncomingNetworkEvent(IncomingNetworkEvent event);
    void insertOnIncomingNetworkEvent(IncomingNetworkEvent event);
    // Delays all further events until this time has passed, so that the scene can first show the current event. After
    // this time, the scene must call applyIncomingNetworkEvent().
    void delayIncomingEvents(std::uint64_t milliseconds);
    void applyIncomingNetworkEvent();

    // Functions for the player's requests. Those that send a request return false after close().
    bool selectAnswer(const std::string& answer, const std::string& questionId);
    void stopResendingAnswer() { answerRequests_ = {}; }
    bool sendBid(const std::vector<YarvelCategoryBids>& bids, bool finalBid);
    bool getPlayerInfo(const std::string& playerId);
    bool leaveTable();

private:
    std::string ownPlayerId() const;
    void applyTableInfo(const YarvelTableInfoStruct& info);
    void applyQuestion(const YarvelQuestion& question);
    std::optional<std::int64_t> questionNumberOffset(const YarvelTournamentRoundResult& result) const;
    void applyBiddingOffer(const YarvelBiddingCategory& offer);
    void applyFinalCategories(const YarvelFinalCategories& categories);
    void applyGameInfo(std::shared_ptr<const YarvelGameInfo> info);
    void applyGameResult(std::shared_ptr<const YarvelGameResult> result);
    void handlePlayerJoined(const CPPPlayerInfo& info, bool announce);
    void handleJoinEvent(const CPPPlayerInfo& info);
    void handlePlayerLeaved(const CPPLeaveTableReceived& leave);

    void applyEvent(const IncomingNetworkEvent& event);
    void addYarvelAnimationEvent(UiEvent code, TableEventPayload payload);

    TableDelegate& delegate_;
    bool isClosed_ = false;
    bool isApplyingEvents_ = false;  // new events wait while this is true
    std::deque<IncomingNetworkEvent> incomingEvents_;
    std::uint64_t eventsDelayedUntilMs_ = 0;  // on the clock of talk_base::Time()

    std::string tableId_;
    std::string tableType_;
    std::string entryKey_;
    std::int64_t ticketCost_ = 0;
    TableTournament tournament_;
    TableTheme theme_;
    RelearningTimeLimit relearningTimeLimit_;
    std::vector<PowerUPStruct> powerUps_;

    std::string partyName_;
    std::string partyCode_;
    std::string partyAdminId_;
    double gameStartDeadline_ = 0;
    bool isExtensionPending_ = false;

    TableState gameState_ = TABLE_UNKNOWN;
    bool hasJoinedRunningGame_ = false;
    // Used in tournaments to recognise the late result of an earlier question. A result does not contain the number of
    // its question, only how many questions the server has asked this player. That count is smaller than the question's
    // number if the player joined later, or if the server does not count advertisements. This offset is the number
    // minus the count, calculated from the table's description and then from each result. While it is unknown, it is
    // the largest possible number, so that no result counts as late.
    std::int64_t questionNumberOffset_ = 0;
    std::map<std::int64_t, std::string> correctAnswers_;  // of this game's questions, by question number
    double phaseTimeoutSeconds_ = 0;
    TableBidding bidding_;
    TableQuestion question_;
    // The requests that send the player's answers. Each request is repeated until the server accepts the answer, but
    // ends with the phase TABLE_QUESTION at the latest. There can be several requests, because the next question may be
    // asked before the server has accepted the last answer.
    PersistentRequests answerRequests_;
    std::int64_t totalPot_ = 0;
    std::shared_ptr<const YarvelGameInfo> gameInfo_;
    std::shared_ptr<const YarvelGameResult> gameResult_;

    TablePlayers players_;
    int playersCount_ = 0;
    // The local player. A placeholder until this player is in `players_`.
    Player ownPlayer_ = std::make_shared<YarvelPlayer>(nullptr, TableType::Ordinary, CPPPlayerInfo{});
    std::int64_t ownMoneyAtJoining_ = 0;

public:  // The rest of this class is unused so far, but kept for later features.
    const RelearningTimeLimit& relearning() const { return relearningTimeLimit_; }
    std::int64_t getTotalPot() const { return totalPot_; }
    std::int64_t getMyMoneyFromGame() const { return ownMoneyAtJoining_; }
    Player getPlayerInfoForFbId(const std::string& partOfId) const { return players_.findByPartOfId(partOfId); }
    bool blockChatForPlayerId(const std::string& playerId);
    bool unblockChatForPlayerId(const std::string& playerId);
    // These functions send nothing so far.
    bool purchaseGiftAtIndex(const std::string& /*first*/, const std::string& /*second*/,
                             const std::string& /*playerId*/, bool /*flag*/) {
        return !isClosed_;
    }
    bool purchaseThemeWithName(const std::string& /*name*/, const std::string& /*second*/,
                               const std::string& /*third*/) {
        return !isClosed_;
    }
};
