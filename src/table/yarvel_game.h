#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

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
    const std::string& getTableName() const { return tableName_; }
    const std::string& getTableType() const { return tableType_; }
    const std::string& getEntryKey() const { return entryKey_; }
    const std::string& getTableLink() const { return tableLink_; }
    const std::string& getAdProvider() const { return adProvider_; }
    std::int64_t getTicketCost() const { return ticketCost_; }
    const TableTournament& tournament() const { return tournament_; }
    const TableTheme& theme() const { return theme_; }
    const TableRelearning& relearning() const { return relearning_; }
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
    void resetGameState() { gameState_ = TABLE_WAITING; }
    // For a question the seconds to answer in; while bidding, its end in seconds since 1970.
    double getPhaseTimeout() const { return phaseTimeout_; }
    const TableBidding& bidding() const { return bidding_; }
    const TableQuestion& question() const { return question_; }
    const std::string& getOptionSelected() const { return optionSelected_; }
    void setOptionSelected(const std::string& option) { optionSelected_ = option; }
    std::int64_t getTotalPot() const { return totalPot_; }
    std::shared_ptr<const YarvelGameInfo> getGameInfo() const { return gameInfo_; }
    std::shared_ptr<const YarvelGameResult> getGameResultStruct() const { return gameResult_; }  // null until it comes

    // The players. A look-up that finds nobody gives null.
    std::vector<Player> getPlayers() const { return players_.all(); }  // the own player first
    int getPlayersCount() const { return playersCount_; }              // as the server has counted them
    int getMaxPlayers() const { return maxPlayers_; }
    Player getPlayerInfoForId(const std::string& playerId) const { return players_.find(playerId); }
    Player getPlayerInfoForFbId(const std::string& partOfId) const { return players_.findContaining(partOfId); }
    void setPlayerStatusForId(const std::string& playerId, PLAYER_STATUS status);
    void validatePlayers() { players_.removeThoseWhoLeft(); }
    PLAYER_STATUS getMyStatus() const { return myStatus_; }
    void setMyStatus(PLAYER_STATUS status) { myStatus_ = status; }
    std::int64_t getMyMoneyFromGame() const { return myMoneyFromGame_; }

    // The table's news, to the back or the front of those that wait. Both apply what can be applied; what comes while
    // the scene is told of an event has its turn after that.
    void addOnIncomingNetworkEvent(IncomingNetworkEvent event);
    void insertOnIncomingNetworkEvent(IncomingNetworkEvent event);

    // The player's requests. Each tells whether one was sent at once.
    bool selectAnswer(const std::string& answer, const std::string& questionId);
    bool sendBid(std::vector<YarvelCategoryBids> bids, bool finalBid);
    bool getPlayerInfo(const std::string& playerId);
    bool blockChatForPlayerId(const std::string& playerId);
    bool leaveTable();
    // The server sells neither at the table: these take their turn and send nothing.
    bool purchaseGiftAtIndex(const std::string& first, const std::string& second, const std::string& playerId,
                             bool flag);
    bool purchaseThemeWithName(const std::string& name, const std::string& second, const std::string& third);

private:
    std::string ownId() const;
    void takeTableFacts(const YarvelTableInfoStruct& info);
    void takeQuestion(const YarvelQuestion& question);
    void takeBiddingOffer(const YarvelBiddingCategory& offer);
    void takeFinalCategories(const YarvelFinalCategories& categories);
    void takeGameInfo(std::shared_ptr<const YarvelGameInfo> info);
    void takeGameResult(std::shared_ptr<const YarvelGameResult> result);
    void handlePlayerJoined(const CPPPlayerInfo& info, bool announce);
    void handleNewcomer(CPPPlayerInfo info);
    void handlePlayerLeaved(const CPPLeaveTableReceived& leave);

    void applyIncomingNetworkEvent();
    bool responseReceived() const;
    void take(const IncomingNetworkEvent& event);
    void addYarvelAnimationEvent(UiEvent code, TablePayload payload);

    bool request(OutgoingNetworkEvent event);
    bool applyOutgoingNetworkEvent();
    void send(const OutgoingNetworkEvent& event);

    TableHost& host_;
    bool closed_ = false;
    bool applying_ = false;
    std::deque<IncomingNetworkEvent> incomingEvents_;
    std::deque<OutgoingNetworkEvent> outgoingEvents_;
    OutgoingNetworkEvent::Type requestInFlight_ = OutgoingNetworkEvent::Type::None;  // while the host is handed it

    std::string tableId_;
    std::string tableName_;
    std::string tableType_;
    std::string entryKey_;
    std::string tableLink_;
    std::string adProvider_;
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
    double phaseTimeout_ = 0;
    TableBidding bidding_;
    TableQuestion question_;
    std::string optionSelected_;
    std::int64_t totalPot_ = 0;
    std::shared_ptr<const YarvelGameInfo> gameInfo_;
    std::shared_ptr<const YarvelGameResult> gameResult_;

    TablePlayers players_;
    int playersCount_ = 0;
    int maxPlayers_ = 0;
    PLAYER_STATUS myStatus_ = STATUS_NONE;
    std::int64_t myMoneyFromGame_ = 0;
};
