#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>

#include "practice/tables/party_table.h"
#include "practice/tables/table.h"

namespace practice {

inline const std::string waiting_party_code = "1111";
inline const std::string playing_party_code = "2222";

// Owns the tables, and assigns people to them. A person can join a type of game, enter a party code, accept an
// invitation, or return after a lost connection.
class TableRegistry {
public:
    explicit TableRegistry(ServerState& state);

    void registerHandlers(RequestHandlers& handlers);
    // Called when a person has logged in. Frees the person's seat if the server does not let players return to this
    // table.
    void handleLogin(const Account& person);
    void forwardToTable(const Request& request);
    void forwardChatMessage(const Account& sender, std::string_view to, std::string_view text);

    Table* tableOf(const Account& person);
    // Returns null if there is no such party. The two parties that robots host are created on demand.
    PartyTable* findParty(const std::string& code);
    // Accepts an invitation, and removes the person from the old table. `removal_notice` determines when the old table
    // notifies the person of this.
    enum class RemovalNotice { BeforeJoining, AfterJoining, Never };
    void acceptInvitation(const Request& request, RemovalNotice removal_notice);
    Xml describeInvitation(Xml element, const Table& table, const Account& sender) const;

    // Do not call this from a function of a table, because it may destroy that table.
    void removeClosedTables();
    void closeAllTables();

private:
    void handleJoinRequest(const Request& request);
    void joinPublicTable(const Request& request, const std::string& table_id);
    void joinParty(const Request& request, const std::string& code);
    void joinTournament(const Request& request, const std::string& tournament_id);
    bool checkCanJoin(const Request& request, const Table* table);  // Refuses the request if the person cannot join.
    void seatPlayer(const Request& request, Table& table);
    void leaveCurrentTable(const Account& person);

    void handleLeaveRequest(const Request& request);
    void sendActiveTableId(const Request& request);
    void handleRejoinRequest(const Request& request);
    bool canReturnTo(const Table& table) const;  // Returns whether the server names this table to its players.

    void handleInviteRequest(const Request& request);
    void sendMissedInvitations(const Request& request);
    void handleInvitationReply(const Request& request);
    // Returns null if the person cannot join the table or is already there. The request has then been answered.
    PotTable* findTableOfInvitation(const Request& request);
    void seatInvitedPlayer(const Request& request, PotTable& table);
    PotTable* potTableOf(const Account& player);
    void sendTablesOfFriends(const Request& request);

    template <class TableType>
    TableType* findTable(const std::function<bool(TableType&)>& condition);
    template <class TableType>
    TableType* findTableById(std::string_view id);
    template <class TableType>
    TableType& createTable(const auto&... arguments);
    template <class TableType>
    TableType& createPotTable(const auto&... arguments);

    ServerState& server_state_;
    std::list<std::unique_ptr<Table>> tables_;
};

}  // namespace practice
