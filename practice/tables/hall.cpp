/*
 * Keeps the list of open tables and connects people's requests to them. A request is either
 * answered here or passed to the table where the sender has a seat. Joining and accepting an
 * invitation first look for a suitable table, then check room and energy in mayJoin, except for
 * tournaments and relearning, and finally admit the person. The code finds a person's table by
 * searching for the seat, so it relies on a person having one seat at a time. Closed tables stay
 * in the list until sweep, but the searches skip them.
 */
#include "practice/tables/hall.h"

#include <utility>

#include "practice/tables/public_table.h"
#include "practice/tables/relearning_table.h"
#include "practice/tables/tournament_table.h"

namespace practice {
namespace {

// The client recognizes this text and offers its store.
constexpr std::string_view no_energy = "Error! You do not have energy to play for now.";
constexpr std::string_view not_seated = "You are not at this table.";
// Both relearning and accepted invitations wait this long, so that the client is back in the lobby
// when the new table reaches it.
constexpr Millis way_to_the_lobby = seconds(1.5);

}  // namespace

// Returns the first open table of the type Mode, or of a type derived from it, that meets the
// condition. With Mode = Table it searches the tables of all types. The result is null if nothing
// fits.
template <class Mode>
Mode* Hall::find(const std::function<bool(Mode&)>& wanted) {
    for (const auto& table : tables_) {
        const auto mode = dynamic_cast<Mode*>(table.get());
        if (mode && !mode->closed() && wanted(*mode)) return mode;
    }
    return nullptr;
}

template <class Mode>
Mode* Hall::withId(std::string_view id) {
    return find<Mode>([id](Mode& table) { return table.id() == id; });
}

// The list owns the new table through a pointer, so the returned reference stays valid when other
// tables are added or removed. It ends when sweep or abandon destroys this table.
template <class Mode>
Mode& Hall::open(const auto&... arguments) {
    return static_cast<Mode&>(*tables_.emplace_back(std::make_unique<Mode>(house_, arguments...)));
}

Hall::Hall(House& house) : house_(house) {
    // The robots can now ask whether one of them has a seat, without knowing the hall. The
    // callback keeps a pointer to this hall, so the hall must not move or be destroyed while it
    // can still be called.
    house_.robots.is_seated = [this](const Account& robot) { return tableOf(robot) != nullptr; };
}

void Hall::route(Routes& routes) {
    routes["yarvel:iq:jointable"] = std::bind_front(&Hall::join, this);
    routes["yarvel:iq:leavetable"] = std::bind_front(&Hall::leave, this);
    routes["game:iq:activetable"] = std::bind_front(&Hall::nameActiveTable, this);
    routes["game:iq:joinactivetable"] = std::bind_front(&Hall::rejoin, this);
    routes["yarvel:iq:invitefriend"] = std::bind_front(&Hall::invite, this);
    routes["yarvel:iq:invitations"] = std::bind_front(&Hall::listInvitations, this);
    routes["yarvel:iq:invitereply"] = std::bind_front(&Hall::acceptInvitation, this);
    routes["yarvel:iq:get:playertableinfo"] = std::bind_front(&Hall::tellWhereFriendsAre, this);
}

void Hall::passToTable(const Request& request) {
    const auto table = tableOf(request.person());
    // The request must be meant for the table where the person sits now. One that arrives late for
    // an earlier table is refused. The seat can be dereferenced afterwards, because tableOf chose
    // the table by that seat.
    if (!table || table->id() != request.addressee()) return request.refuse(not_seated);
    table->hear(*table->seatOf(request.person()), request);
}

// Drops the text without a reply if the sender has no seat at the table it is meant for.
void Hall::passChat(const Account& sender, std::string_view to, std::string_view text) {
    const auto table = tableOf(sender);
    if (table && table->id() == to) table->relayChat(*table->seatOf(sender), text);
}

Table* Hall::tableOf(const Account& person) {
    return find<Table>([&](Table& table) { return table.seatOf(person) != nullptr; });
}

PartyTable* Hall::party(const std::string& code) {
    // Closed parties are not found here, so a robot's party is created again under the same code
    // after the old one has closed.
    if (const auto known = find<PartyTable>([&](PartyTable& table) { return table.code() == code; })) return known;
    if (code != waiting_party_code && code != playing_party_code) return nullptr;
    const bool playing = code == playing_party_code;
    auto& table = open<PartyTable>(code);
    // The flag is also the index of the host: false selects friend 0 for the waiting party, and
    // true selects friend 1 for the one in the middle of a game.
    table.furnish(*house_.robots.friends()[playing], playing);
    return &table;
}

void Hall::sweep() {
    tables_.remove_if([](const auto& table) { return table->closed(); });
}

void Hall::abandon() {
    // Tells closed tables too, if they have not been swept yet, and then destroys the whole list.
    for (const auto& table : tables_) table->abandon();
    tables_.clear();
}

void Hall::join(const Request& request) {
    // Gives up the old seat before the new request is checked. If the request is then refused, the
    // person has no seat.
    freeSeatOf(request.person());
    const auto& type = request.text("type");
    // A request without a type names its table in "tableid", and one with a type uses "game_id".
    // Both kinds of public request end in joinPublic.
    const auto& id = request.text(type.empty() ? "tableid" : "game_id");
    if (type == "public" || type.empty()) return joinPublic(request, id);
    if (type == "party") return joinParty(request, id);
    if (type == "tournament") return joinTournament(request, id);
    if (type == "relearning") return joinRelearning(request);
    request.refuse("There is no such game.");
}

void Hall::joinPublic(const Request& request, const std::string& table_id) {
    // Without an id, any public table that seeks people will do, and a new one is opened if there
    // is none. With an id, a missing table is not replaced, and mayJoin refuses the request
    // because the pointer is null.
    auto table = table_id.empty() ? find<PublicTable>(&PublicTable::seeksPeople) : withId<PublicTable>(table_id);
    if (!table && table_id.empty()) table = &open<PublicTable>();
    if (mayJoin(request, table)) seat(request, *table);
}

void Hall::joinParty(const Request& request, const std::string& code) {
    if (!code.empty()) {
        const auto table = party(code);
        if (!table) return request.refuse("There is no party with this code.");
        if (mayJoin(request, table)) seat(request, *table);
        return;
    }
    // Without a code, the person gets a new party. If 4500 is taken, the search tries 4501, and so
    // on. The range starts above the codes of the robots' parties, so this search does not create
    // them by accident.
    auto number = house_.chance.between(3000, 9999);
    while (party(std::to_string(number))) ++number;
    seat(request, open<PartyTable>(std::to_string(number)));
}

void Hall::joinTournament(const Request& request, const std::string& tournament_id) {
    const auto tournament = findTournament(tournament_id);
    if (!tournament) return request.refuse("There is no such tournament.");
    if (!tournament->ticket.empty() && !request.person().tournaments.contains(tournament_id)) {
        return request.refuse("This tournament needs a ticket.");
    }
    // Compares the addresses of the tournaments, so a table matches only if it refers to the same
    // object that findTournament returned.
    auto table = find<TournamentTable>(
        [&](TournamentTable& waiting) { return &waiting.tournament() == tournament && waiting.hasRoom(); });
    if (!table) {
        table = &open<TournamentTable>(*tournament);
        // Only a new table is furnished. One that was found waiting has been through this already.
        table->furnish();
    }
    seat(request, *table);
}

// Waits before it replies. When the client sends this request, it is still returning to the lobby, and would lose an
// earlier reply.
void Hall::joinRelearning(const Request& request) {
    // The request is captured by value, because the caller's reference may be gone when the delay
    // ends. The seat is freed again inside, since the person may have sat down elsewhere in the
    // meantime.
    house_.agenda.after(way_to_the_lobby, [this, request] {
        freeSeatOf(request.person());
        seat(request, open<RelearningTable>(request.person()));
    });
}

bool Hall::mayJoin(const Request& request, const Table* table) {
    auto& person = request.person();
    // Brings the energy up to date before it is compared with the cost. Otherwise a person could
    // be refused for energy that has grown back since the last update.
    person.growEnergy(house_.agenda.now());
    // The order matters: the later conditions dereference the table, so the check for null comes
    // first. An empty text means that nothing prevents the person from joining.
    const auto obstacle = !table                                      ? "This game is over."
                          : !table->hasRoom()                         ? "There is no room at this table just now."
                          : !person.hasEnergyFor(table->energyCost()) ? no_energy
                                                                      : "";
    if (!obstacle.empty()) request.refuse(obstacle);
    return obstacle.empty();
}

void Hall::seat(const Request& request, Table& table) {
    // Answers with the table's id before the person is admitted, so the answer goes out ahead of
    // whatever admitting them sends.
    request.answer(request.reply(), table.id());
    table.admit(request.person());
}

// Does nothing for a person without a seat, so callers need not check first. The table's id is
// noted before the person leaves.
void Hall::freeSeatOf(const Account& person) {
    const auto table = tableOf(person);
    if (!table) return;
    house_.noteSeat(person, table->id(), SeatEntry::Event::GaveUp);
    table->leave(*table->seatOf(person), Table::Leaving::Quietly);
}

// Always accepts the request, because clients also leave tables that have already closed.
void Hall::leave(const Request& request) {
    request.grant();
    const auto table = tableOf(request.person());
    // A late request to leave an old table must not remove the person from the table where they
    // sit now.
    if (table && table->id() == request.addressee()) {
        house_.noteSeat(request.person(), table->id(), SeatEntry::Event::GaveUp);
        table->leave(*table->seatOf(request.person()), Table::Leaving::Asked);
    }
}

void Hall::nameActiveTable(const Request& request) {
    const auto table = tableOf(request.person());
    if (table) {
        // The reply has a "table" entry only if the person has a seat. An empty reply means that
        // there is no game to return to.
        request.grant({{"table", table->id()}});
    } else {
        request.grant();
    }
}

void Hall::rejoin(const Request& request) {
    const auto table = tableOf(request.person());
    if (!table || table->id() != request.addressee()) return request.refuse(not_seated);
    request.grant({{"choice", request.text("choice")}});
    // Any other choice than "no", even an empty one, counts as a wish to return.
    if (request.text("choice") == "no") return freeSeatOf(request.person());
    table->rejoin(*table->seatOf(request.person()));
}

Xml Hall::describeInvitation(Xml element, const Table& table, const Account& sender) const {
    // The invitation contains the table's id twice, because the push and the list of invitations use different names
    // for it.
    return element.add({{"table_id", table.id()},
                        {"tableid", table.id()},
                        {"tabletype", table.type()},
                        {"table_invite_password", table.code()},
                        {"sender", sender.id},
                        {"sendername", sender.name},
                        {"msg", sender.name + " challenges you to a game!"}});
}

void Hall::invite(const Request& request) {
    const auto& host = request.person();
    const auto table = withId<PotTable>(request.addressee());
    if (!table || !table->seatOf(host)) return request.refuse(not_seated);
    // Grants the request before looking at the guests. Unknown users and guests who already sit at
    // this table are skipped without an error.
    request.grant();
    for (const auto& user : request.content().children) {
        const auto guest = house_.accounts.findUser(user["id"].text);
        if (!guest || table->seatOf(*guest)) continue;
        if (guest->isRobot()) {
            // For the two robots that host a party, potTableOf returns that party, so they are not
            // invited elsewhere. Asking may create the party.
            if (!potTableOf(*guest)) table->inviteRobot(host, *guest);
        } else if (house_.post.isOnline(*guest)) {
            house_.post.push(*guest, describeInvitation(query("yarvel:iq:invitation"), *table, host));
        } else {
            // An offline guest gets the invitation later, through listInvitations. It stores ids
            // instead of pointers, because the table may be gone by then.
            guest->invitations.push_back({table->id(), host.id});
        }
    }
}

void Hall::listInvitations(const Request& request) {
    auto reply = request.reply();
    // Empties the stored list while reading it, so an invitation is listed once at most. Those to
    // tables that have closed are dropped.
    for (const auto& [table_id, sender] : std::exchange(request.person().invitations, {})) {
        const auto table = withId<Table>(table_id);
        if (table) reply.add({describeInvitation(group("invitation"), *table, *house_.accounts.find(sender))});
    }
    request.answer(reply);
}

void Hall::acceptInvitation(const Request& request) {
    if (request.text("accept") != "yes") return request.grant();
    const auto table = findHostingTable(request);
    if (!table) return;

    // The client accepts a new table only in the lobby. So this removes the person from the old table, and handles the
    // request again when the client has returned to the lobby.
    if (const auto old_table = tableOf(request.person())) {
        // Dismisses the person only after findHostingTable has approved the new table, so a
        // refused invitation does not cost them the old seat.
        old_table->dismiss(*old_table->seatOf(request.person()), "");
        // The second pass repeats the checks, because the table may have filled up or closed
        // during the delay. With the old seat gone, it goes on to seatGuest.
        return house_.agenda.after(way_to_the_lobby, [this, request] { acceptInvitation(request); });
    }
    seatGuest(request, *table);
}

// The person must have a seat at another table, because the old table is used without a check for
// null. If the invitation fails, they stay there.
void Hall::changeTable(const Request& request, Farewell farewell) {
    const auto old_table = tableOf(request.person());
    const auto table = findHostingTable(request);
    if (!table) return;
    // Looked up before the move. With Farewell::Last the person briefly has two seats, and a
    // search by person could then find either table.
    const auto old_seat = old_table->seatOf(request.person());
    if (farewell == Farewell::First) old_table->dismiss(*old_seat, "");
    if (farewell == Farewell::Never) old_table->leave(*old_seat, Table::Leaving::Quietly);
    seatGuest(request, *table);
    if (farewell == Farewell::Last) old_table->dismiss(*old_seat, "");
}

PotTable* Hall::findHostingTable(const Request& request) {
    const auto& guest = request.person();
    const auto table = withId<PotTable>(request.addressee());
    // A missing table passes both of the first conditions and reaches mayJoin, which refuses it.
    // The code is compared before the seat, so even a seated guest needs the right one.
    if (table && table->code() != request.text("table_invite_password")) {
        request.refuse("You are not invited.");
    } else if (table && table->seatOf(guest)) {
        request.grant({{"accept", "yes"}});
    } else if (mayJoin(request, table)) {
        return table;
    }
    return nullptr;
}

void Hall::seatGuest(const Request& request, PotTable& table) {
    auto& guest = request.person();
    request.grant({{"accept", "yes"}});
    const auto host = house_.accounts.find(request.text("invitedfrom"));
    // If the host is unknown or has left the table in the meantime, the guest is admitted like any
    // other player.
    if (host && table.seatOf(*host)) return table.admitGuestOf(*host, guest);
    table.admit(guest);
}

// If the player is a robot that always hosts a party, returns this party, and creates the party if it does not exist
// yet. For all other players, returns the table where they have a seat.
PotTable* Hall::potTableOf(const Account& player) {
    const auto friends = house_.robots.friends();
    if (&player == friends[0]) return party(waiting_party_code);
    if (&player == friends[1]) return party(playing_party_code);
    // Also null for a person at a table without a pot, such as one that is not derived from
    // PotTable.
    return dynamic_cast<PotTable*>(tableOf(player));
}

void Hall::tellWhereFriendsAre(const Request& request) {
    auto reply = request.reply();
    for (const auto& asked : request.content().children) {
        const auto player = house_.accounts.find(asked.text);
        if (!player) continue;
        const auto table = potTableOf(*player);
        // A known player without a table still gets a row, with just the id. Unknown ids are left
        // out of the reply.
        auto row = group("player", {{"playerid", player->id}});
        if (table) {
            row.add({{"tableid", table->id()},
                     {"tabletype", table->type()},
                     {"gameid", table->code()},
                     {"worststring", penalty_word.substr(0, table->worstLetters())}});
        }
        reply.add({row});
    }
    request.answer(reply);
}

}  // namespace practice
