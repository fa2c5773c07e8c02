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

// Owns the tables, and leads people to them: by kind of game, by code, by invitation, or back after a cut line.
class Hall {
public:
    explicit Hall(House& house);

    void route(Routes& routes);
    void passToTable(const Request& request);  // what is addressed to one
    void passChat(const Account& sender, std::string_view to, std::string_view text);

    Table* tableOf(const Account& person);
    // The two parties of robots are always there: they are made when somebody asks for them.
    PartyTable* party(const std::string& code);
    // An accepted invitation leads straight to the new table. The old one says goodbye before that, after it or never.
    enum class Farewell { First, Last, Never };
    void changeTable(const Request& request, Farewell farewell);
    Xml describeInvitation(Xml element, const Table& table, const Account& sender) const;

    void sweep();  // removes closed tables; not while one of them is at work
    void abandon();

private:
    void join(const Request& request);
    void joinPublic(const Request& request, const std::string& table_id);
    void joinParty(const Request& request, const std::string& code);
    void joinTournament(const Request& request, const std::string& tournament_id);
    void joinRelearning(const Request& request);
    bool mayJoin(const Request& request, const Table* table);  // refuses if not
    void seat(const Request& request, Table& table);
    void freeSeatOf(const Account& person);

    void leave(const Request& request);
    void nameActiveTable(const Request& request);
    void rejoin(const Request& request);

    void invite(const Request& request);
    void listInvitations(const Request& request);
    void acceptInvitation(const Request& request);
    PotTable* findHostingTable(const Request& request);  // null when that has settled the request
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
