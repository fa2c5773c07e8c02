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
class Hall {
public:
    explicit Hall(House& house);

    void route(Routes& routes);
    void passToTable(const Request& request);
    void passChat(const Account& sender, std::string_view to, std::string_view text);

    Table* tableOf(const Account& person);
    // Returns null if there is no such party. The two parties that robots host are created on demand.
    PartyTable* party(const std::string& code);
    // Accepts an invitation and moves the person to the new table without a pause. `removal_notice` determines when the
    // old table notifies the person of the removal.
    enum class Farewell { First, Last, Never };
    void changeTable(const Request& request, Farewell farewell);
    Xml describeInvitation(Xml element, const Table& table, const Account& sender) const;

    // Do not call this from a function of a table, because it may destroy that table.
    void sweep();
    void abandon();

private:
    void join(const Request& request);
    void joinPublic(const Request& request, const std::string& table_id);
    void joinParty(const Request& request, const std::string& code);
    void joinTournament(const Request& request, const std::string& tournament_id);
    void joinRelearning(const Request& request);
    bool mayJoin(const Request& request, const Table* table);  // Refuses the request if the person cannot join.
    void seat(const Request& request, Table& table);
    void freeSeatOf(const Account& person);

    void leave(const Request& request);
    void nameActiveTable(const Request& request);
    void rejoin(const Request& request);

    void invite(const Request& request);
    void listInvitations(const Request& request);
    void acceptInvitation(const Request& request);
    // Returns null if the person cannot join the table or is already there. The request has then been answered.
    PotTable* findHostingTable(const Request& request);
    void seatGuest(const Request& request, PotTable& table);
    PotTable* potTableOf(const Account& player);
    void tellWhereFriendsAre(const Request& request);

    template <class Mode>
    Mode* find(const std::function<bool(Mode&)>& wanted);
    template <class Mode>
    Mode* withId(std::string_view id);
    template <class Mode>
    Mode& open(const auto&... arguments);

    House& house_;
    std::list<std::unique_ptr<Table>> tables_;
};

}  // namespace practice
