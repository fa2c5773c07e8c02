#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "session/insistence.h"
#include "table/network_events.h"
#include "table/table_players.h"
#include "table/table_records.h"
#include "table/table_state.h"
#include "table/yarvel_animations.h"

class TableHost;

// The table at which the player sits. It takes the table's news one by one, keeps what they say and tells the running
// scene; the player's own moves leave through it. The controller shares it (std::make_shared) and closes it when it
// lets go. Main thread only.
class YarvelGame : public std::enable_shared_from_this<YarvelGame> {
public:
    using Player = TablePlayers::Player;

    explicit YarvelGame(TableHost& host) : host_(host) {}
    void initWithTableInfoStruct(const YarvelTableInfoStruct& info);
    // Drops what waits; from now on nothing is applied or sent. A scene may cause this while it is told of an event.
    void close();

    // The table.
    const std::string& getTableId() const { return tableId_; }  // its bare JID
    const std::string& getTableType() const { return tableType_; }
    const std::string& getEntryKey() const { return entryKey_; }
    std::int64_t getTicketCost() const { return ticketCost_; }
    const TableTournament& tournament() const { return tournament_; }
    const TableTheme& theme() const { return theme_; }
    const std::vector<PowerUPStruct>& powerUps() const { return powerUps_; }
    void setCountValuesForPowerUP(const std::string& powerUpId, int count);

    // The party.
    const std::string& getPartyName() const { return partyName_; }
    void setPartyName(const std::string& name) { partyName_ = name; }
    const std::string& getPartyCode() const { return partyCode_; }
    const std::string& getPartyAdmin() const { return partyAdmin_; }
    void setPartyAdmin(const std::string& playerId) { partyAdmin_ = playerId; }
    bool isPartyAdmin() const;
    // When the waiting ends, in seconds of talk_base::Time.
    double getBeginGameWaitTime() const { return beginGameWaitTime_; }
    void extendBeginGameWaitTime(double seconds) { beginGameWaitTime_ += seconds; }

    // The game.
    TableState getGameState() const { return gameState_; }
    std::shared_ptr<const YarvelGameInfo> getGameInfo() const { return gameInfo_; }
    void resetGameState() {  // for the next game at the table
        gameState_ = TABLE_WAITING;
        resumed_ = false;
        questionsMissed_ = 0;
    }
    // Whether the player has come into the running game.
    bool isResumed() const { return resumed_; }
    int questionsMissed() const { return questionsMissed_; }
    // For a question the seconds to answer in; while bidding, its end in seconds of talk_base::Time.
    double getPhaseTimeout() const { return phaseTimeout_; }
    const TableBidding& bidding() const { return bidding_; }
    const TableQuestion& question() const { return question_; }
    std::shared_ptr<const YarvelGameResult> getGameResultStruct() const { return gameResult_; }  // null until it comes

    // The players. A look-up that finds nobody gives null.
    std::vector<Player> getPlayers() const { return players_.all(); }  // the own player first
    int getPlayersCount() const { return playersCount_; }              // as the server has counted them
    Player getPlayerInfoForId(const std::string& playerId) const { return players_.find(playerId); }
    void validatePlayers() { players_.removeThoseWhoLeft(); }
    PLAYER_STATUS getMyStatus() const { return me_->status; }
    void setMyStatus(PLAYER_STATUS status) { me_->status = status; }
    // A latecomer is let into the game.
    void setPlayerStatusForId(const std::string& playerId, PLAYER_STATUS status);
    std::string lettersForLatecomers() const { return players_.lettersFor(*me_); }

    // The table's news, to the back or the front of those that wait. Both apply what can be applied; what comes while
    // the scene is told of an event has its turn after that.
    void addOnIncomingNetworkEvent(IncomingNetworkEvent event);
    void insertOnIncomingNetworkEvent(IncomingNetworkEvent event);
    // A scene that takes its time over an event has the next ones wait, so that the model is never ahead of what the
    // player sees. After that time the scene has them applied.
    void holdNews(std::uint64_t milliseconds);
    void applyIncomingNetworkEvent();

    // The player's requests, handed to the host at once. False when the table has been closed.
    bool selectAnswer(const std::string& answer, const std::string& questionId);
    void takeAnswerBack() { answers_ = {}; }  // it is not repeated any more
    bool sendBid(const std::vector<YarvelCategoryBids>& bids, bool finalBid);
    bool getPlayerInfo(const std::string& playerId);
    bool leaveTable();

private:
    std::string ownId() const;
    void takeTableFacts(const YarvelTableInfoStruct& info);
    void takeQuestion(const YarvelQuestion& question);
    void takeBiddingOffer(const YarvelBiddingCategory& offer);
    void takeFinalCategories(const YarvelFinalCategories& categories);
    void takeGameInfo(std::shared_ptr<const YarvelGameInfo> info);
    void takeGameResult(std::shared_ptr<const YarvelGameResult> result);
    void handlePlayerJoined(const CPPPlayerInfo& info, bool announce);
    void handleNewcomer(const CPPPlayerInfo& info);
    void handlePlayerLeaved(const CPPLeaveTableReceived& leave);

    void take(const IncomingNetworkEvent& event);
    void addYarvelAnimationEvent(UiEvent code, TablePayload payload);

    TableHost& host_;
    bool closed_ = false;
    bool applying_ = false;  // the host is being told of an event: news waits
    std::deque<IncomingNetworkEvent> incomingEvents_;
    std::uint64_t newsHeldUntil_ = 0;  // by talk_base::Time

    std::string tableId_;
    std::string tableType_;
    std::string entryKey_;
    std::int64_t ticketCost_ = 0;
    TableTournament tournament_;
    TableTheme theme_;
    TableRelearning relearning_;
    std::vector<PowerUPStruct> powerUps_;

    std::string partyName_;
    std::string partyCode_;
    std::string partyAdmin_;
    double beginGameWaitTime_ = 0;

    TableState gameState_ = TABLE_UNKNOWN;
    bool resumed_ = false;
    int questionsMissed_ = 0;  // in a tournament; after a return a result has to tell
    double phaseTimeout_ = 0;
    TableBidding bidding_;
    TableQuestion question_;
    Insistences answers_;  // until a result, since relearning asks on before the server has taken them
    std::int64_t totalPot_ = 0;
    std::shared_ptr<const YarvelGameInfo> gameInfo_;
    std::shared_ptr<const YarvelGameResult> gameResult_;

    TablePlayers players_;
    int playersCount_ = 0;
    // One of them, once the table has named the own player.
    Player me_ = std::make_shared<YarvelPlayer>(nullptr, TableType::Ordinary, CPPPlayerInfo{});
    std::int64_t myMoneyFromGame_ = 0;

public:  // Spare: nothing calls these.
    const TableRelearning& relearning() const { return relearning_; }
    std::int64_t getTotalPot() const { return totalPot_; }
    std::int64_t getMyMoneyFromGame() const { return myMoneyFromGame_; }
    Player getPlayerInfoForFbId(const std::string& partOfId) const { return players_.findContaining(partOfId); }
    bool blockChatForPlayerId(const std::string& playerId);
    bool unblockChatForPlayerId(const std::string& playerId);
    // The server sells neither at the table: these send nothing.
    bool purchaseGiftAtIndex(const std::string& /*first*/, const std::string& /*second*/,
                             const std::string& /*playerId*/, bool /*flag*/) {
        return !closed_;
    }
    bool purchaseThemeWithName(const std::string& /*name*/, const std::string& /*second*/,
                               const std::string& /*third*/) {
        return !closed_;
    }
};
