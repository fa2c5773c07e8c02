/*
 * Keeps every table in one list and directs requests to them. No seat is remembered here: tableOf
 * searches the open tables each time, so its answer follows the seats themselves. The paths for
 * joining and for invitations find or create a table, and answer the request before the person
 * gets the new seat. A closed table stays in the list, ignored by lookups, until
 * removeClosedTables destroys it.
 */
#include "practice/tables/table_registry.h"

#include <utility>

#include "practice/tables/public_table.h"
#include "practice/tables/question_list_table.h"
#include "practice/tables/relearning_table.h"
#include "practice/tables/tournament_table.h"

namespace practice {
namespace {

// The client recognizes this text and offers its store.
constexpr std::string_view no_energy = "Error! You do not have energy to play for now.";
constexpr std::string_view not_seated = "You are not at this table.";

}  // namespace

template <class TableType>
TableType* TableRegistry::findTable(const std::function<bool(TableType&)>& condition) {
    // The cast lets a base class match its derived tables too. New tables are appended, so the
    // oldest match wins.
    for (const auto& table : tables_) {
        const auto match = dynamic_cast<TableType*>(table.get());
        if (match && !match->isClosed() && condition(*match)) return match;
    }
    return nullptr;
}

template <class TableType>
TableType* TableRegistry::findTableById(std::string_view id) {
    return findTable<TableType>([id](TableType& table) { return table.id() == id; });
}

template <class TableType>
TableType& TableRegistry::createTable(const auto&... arguments) {
    return static_cast<TableType&>(*tables_.emplace_back(std::make_unique<TableType>(server_state_, arguments...)));
}

// QuestionListTable<TableType> is itself a TableType, so findTable<TableType> finds both kinds and
// callers need not know which one they got.
template <class TableType>
TableType& TableRegistry::createPotTable(const auto&... arguments) {
    if (server_state_.options.variant.sends_question_lists)
        return createTable<QuestionListTable<TableType>>(arguments...);
    return createTable<TableType>(arguments...);
}

TableRegistry::TableRegistry(ServerState& state) : server_state_(state) {
    // The callback holds a plain pointer to this registry, as do the request handlers below, so
    // the registry must outlive both.
    server_state_.robots.is_seated = [this](const Account& robot) { return tableOf(robot) != nullptr; };
}

void TableRegistry::registerHandlers(RequestHandlers& handlers) {
    handlers["yarvel:iq:jointable"] = std::bind_front(&TableRegistry::handleJoinRequest, this);
    handlers["yarvel:iq:leavetable"] = std::bind_front(&TableRegistry::handleLeaveRequest, this);
    handlers["game:iq:activetable"] = std::bind_front(&TableRegistry::sendActiveTableId, this);
    handlers["game:iq:joinactivetable"] = std::bind_front(&TableRegistry::handleRejoinRequest, this);
    handlers["yarvel:iq:invitefriend"] = std::bind_front(&TableRegistry::handleInviteRequest, this);
    handlers["yarvel:iq:invitations"] = std::bind_front(&TableRegistry::sendMissedInvitations, this);
    handlers["yarvel:iq:invitereply"] = std::bind_front(&TableRegistry::handleInvitationReply, this);
    handlers["yarvel:iq:get:playertableinfo"] = std::bind_front(&TableRegistry::sendTablesOfFriends, this);
}

// A late request for a table that the person has left must not reach the new one, so the recipient
// has to match.
void TableRegistry::forwardToTable(const Request& request) {
    const auto table = tableOf(request.person());
    if (!table || table->id() != request.recipient()) return request.refuse(not_seated);
    table->handleRequest(*table->seatOf(request.person()), request);
}

void TableRegistry::forwardChatMessage(const Account& sender, std::string_view to, std::string_view text) {
    const auto table = tableOf(sender);
    if (table && table->id() == to) table->relayChatMessage(*table->seatOf(sender), text);
}

// Ignores seats at closed tables. If a person briefly has two seats, as in acceptInvitation, this
// finds the table that was created first.
Table* TableRegistry::tableOf(const Account& person) {
    return findTable<Table>([&](Table& table) { return table.seatOf(person) != nullptr; });
}

PartyTable* TableRegistry::findParty(const std::string& code) {
    if (const auto known = findTable<PartyTable>([&](PartyTable& table) { return table.code() == code; })) return known;
    if (code != waiting_party_code && code != playing_party_code) return nullptr;
    const bool playing = code == playing_party_code;
    auto& table = createPotTable<PartyTable>(code);
    table.addRobots(*server_state_.robots.friends()[playing], playing);
    return &table;
}

void TableRegistry::removeClosedTables() {
    tables_.remove_if([](const auto& table) { return table->isClosed(); });
}

void TableRegistry::closeAllTables() {
    // Stakes must be returned first, because clear destroys the tables.
    for (const auto& table : tables_) table->refundStakes();
    tables_.clear();
}

void TableRegistry::handleJoinRequest(const Request& request) {
    // Gives up the old seat before any check, so a person whose request is then refused has no
    // seat at all.
    leaveCurrentTable(request.person());
    const auto& type = request.text("type");
    // Without a type, tableid names a public table. With a type, game_id may be a table id, a
    // party code or a tournament id.
    const auto& id = request.text(type.empty() ? "tableid" : "game_id");
    if (type == "public" || type.empty()) return joinPublicTable(request, id);
    if (type == "party") return joinParty(request, id);
    if (type == "tournament") return joinTournament(request, id);
    if (type == "relearning") return seatPlayer(request, createTable<RelearningTable>(request.person()));
    request.refuse("There is no such game.");
}

void TableRegistry::joinPublicTable(const Request& request, const std::string& table_id) {
    // An empty id means any waiting table, or a new one. An id that matches no open table leaves
    // null here, which checkCanJoin refuses.
    auto table = table_id.empty() ? findTable<PublicTable>(&PublicTable::isWaitingForPlayers)
                                  : findTableById<PublicTable>(table_id);
    if (!table && table_id.empty()) table = &createPotTable<PublicTable>();
    if (checkCanJoin(request, table)) seatPlayer(request, *table);
}

void TableRegistry::joinParty(const Request& request, const std::string& code) {
    if (!code.empty()) {
        const auto table = findParty(code);
        if (!table) return request.refuse("There is no party with this code.");
        if (checkCanJoin(request, table)) seatPlayer(request, *table);
        return;
    }
    // Counts up to the first free code: if 4100 and 4101 are taken, the party gets 4102. The range
    // starts above 1111 and 2222, because findParty would create parties for those codes and not
    // report them as free.
    auto number = server_state_.random.between(3000, 9999);
    while (findParty(std::to_string(number))) ++number;
    seatPlayer(request, createPotTable<PartyTable>(std::to_string(number)));
}

void TableRegistry::joinTournament(const Request& request, const std::string& tournament_id) {
    const auto tournament = findTournament(tournament_id);
    if (!tournament) return request.refuse("There is no such tournament.");
    if (!tournament->ticket_product_id.empty() && !request.person().registered_tournament_ids.contains(tournament_id)) {
        return request.refuse("This tournament needs a ticket.");
    }
    // Compares addresses, so a table matches only if it was created from the same Tournament
    // object.
    auto table = findTable<TournamentTable>(
        [&](TournamentTable& waiting) { return &waiting.tournament() == tournament && waiting.acceptsPlayers(); });
    if (!table) {
        table = &createTable<TournamentTable>(*tournament);
        table->addRobots();
    }
    seatPlayer(request, *table);
}

// If this returns false, the request has already been answered, so the caller must not answer it
// again. The test for null comes first because the others need a table, and an empty text means
// that nothing stands in the way.
bool TableRegistry::checkCanJoin(const Request& request, const Table* table) {
    auto& person = request.person();
    person.updateEnergy(server_state_.scheduler.now());
    const auto obstacle = !table                                      ? "This game is over."
                          : !table->acceptsPlayers()                  ? "There is no room at this table just now."
                          : !person.hasEnergyFor(table->energyCost()) ? no_energy
                                                                      : "";
    if (!obstacle.empty()) request.refuse(obstacle);
    return obstacle.empty();
}

// Some tables send messages as soon as someone sits down, such as the picture addresses of a
// tournament, so the reply has to go out before addPlayer.
void TableRegistry::seatPlayer(const Request& request, Table& table) {
    const bool hides_table = server_state_.options.variant.hides_table_in_seat_replies;
    request.answer(request.reply(), hides_table ? game_domain : table.id());
    table.addPlayer(request.person());
}

void TableRegistry::leaveCurrentTable(const Account& person) {
    const auto table = tableOf(person);
    if (!table) return;
    server_state_.recordSeatEvent(person, table->id(), SeatEvent::Kind::GaveUpSeat);
    table->freeSeat(*table->seatOf(person), Table::LeaveMode::WithoutResult);
}

// Always accepts the request, because clients also leave tables that have already closed.
void TableRegistry::handleLeaveRequest(const Request& request) {
    request.accept();
    const auto table = tableOf(request.person());
    // A request that names another table leaves the current seat alone. WithResult makes a running
    // tournament send the leaver a result, which leaveCurrentTable avoids.
    if (table && table->id() == request.recipient()) {
        server_state_.recordSeatEvent(request.person(), table->id(), SeatEvent::Kind::GaveUpSeat);
        table->freeSeat(*table->seatOf(request.person()), Table::LeaveMode::WithResult);
    }
}

void TableRegistry::handleLogin(const Account& person) {
    const auto table = tableOf(person);
    if (table && !canReturnTo(*table)) table->freeSeat(*table->seatOf(person), Table::LeaveMode::WithoutResult);
}

bool TableRegistry::canReturnTo(const Table& table) const {
    // Tables that still gather players or already show results do not count as running, and
    // players can return to them only if the variant has no such restriction.
    const bool is_running = table.phase() != Table::Phase::Gathering && table.phase() != Table::Phase::Results;
    return is_running || !server_state_.options.variant.returns_only_to_running_games;
}

void TableRegistry::sendActiveTableId(const Request& request) {
    const auto table = tableOf(request.person());
    // Written in both cases, so that an earlier true does not survive once the table is gone.
    request.person().knows_table = table && canReturnTo(*table);
    if (request.person().knows_table) {
        request.accept({{"table", table->id()}});
    } else {
        request.accept();
    }
}

void TableRegistry::handleRejoinRequest(const Request& request) {
    const auto table = tableOf(request.person());
    if (!table || table->id() != request.recipient()) return request.refuse(not_seated);
    request.accept({{"choice", request.text("choice")}});
    // Any choice other than "no" counts as a return.
    if (request.text("choice") == "no") return leaveCurrentTable(request.person());
    table->handleRejoin(*table->seatOf(request.person()));
}

// The password is the table's code, which findTableOfInvitation compares with the one that comes
// back.
Xml TableRegistry::describeInvitation(Xml element, const Table& table, const Account& sender) const {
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

void TableRegistry::handleInviteRequest(const Request& request) {
    const auto& host = request.person();
    const auto table = findTableById<PotTable>(request.recipient());
    if (!table || !table->seatOf(host)) return request.refuse(not_seated);
    request.accept();
    for (const auto& user : request.content().children) {
        const auto guest = server_state_.accounts.findByUserName(user["id"].text);
        // Unknown users and guests who already sit here are skipped without notice to the host,
        // whose request has been accepted by now.
        if (!guest || table->seatOf(*guest)) continue;
        if (guest->isRobot()) {
            // A robot already seated at a pot table stays there. This also rules out the two
            // robots that host parties, because potTableOf finds or creates their party.
            if (!potTableOf(*guest)) table->inviteRobot(host, *guest);
        } else if (server_state_.connections.isOnline(*guest)) {
            server_state_.connections.push(*guest, describeInvitation(makeQuery("yarvel:iq:invitation"), *table, host));
        } else {
            // Keeps ids and no pointers, because the table may be gone when the guest asks.
            guest->missed_invitations.push_back({table->id(), host.id});
        }
    }
}

void TableRegistry::sendMissedInvitations(const Request& request) {
    auto reply = request.reply();
    // The exchange empties the list, so an invitation is delivered at most once, and is dropped if
    // its table has closed.
    for (const auto& [table_id, sender] : std::exchange(request.person().missed_invitations, {})) {
        const auto table = findTableById<Table>(table_id);
        if (table)
            reply.add({describeInvitation(makeElement("invitation"), *table, *server_state_.accounts.find(sender))});
    }
    request.answer(reply);
}

void TableRegistry::handleInvitationReply(const Request& request) {
    if (request.text("accept") != "yes") return request.accept();
    acceptInvitation(request, RemovalNotice::BeforeJoining);
}

// The old seat is released only after the new table has been checked, so a refused invitation does
// not cost the person a seat. The old table is looked up first, because with AfterJoining the
// person has two seats for a moment and tableOf could return either.
void TableRegistry::acceptInvitation(const Request& request, RemovalNotice removal_notice) {
    const auto old_table = tableOf(request.person());
    const auto table = findTableOfInvitation(request);
    if (!table) return;
    if (!old_table) return seatInvitedPlayer(request, *table);
    const auto old_seat = old_table->seatOf(request.person());
    if (removal_notice == RemovalNotice::BeforeJoining) old_table->removePlayer(*old_seat, "");
    if (removal_notice == RemovalNotice::Never) old_table->freeSeat(*old_seat, Table::LeaveMode::WithoutResult);
    seatInvitedPlayer(request, *table);
    if (removal_notice == RemovalNotice::AfterJoining) old_table->removePlayer(*old_seat, "");
}

// The code is checked first, even for a person who already sits there. Such a person is
// reconnected and gets no second seat. If no table was found, the first two branches do not apply
// and checkCanJoin refuses the null pointer.
PotTable* TableRegistry::findTableOfInvitation(const Request& request) {
    const auto& guest = request.person();
    const auto table = findTableById<PotTable>(request.recipient());
    if (table && table->code() != request.text("table_invite_password")) {
        request.refuse("You are not invited.");
    } else if (const auto seat = table ? table->seatOf(guest) : nullptr) {
        request.accept({{"accept", "yes"}});
        table->handleRejoin(*seat);
    } else if (checkCanJoin(request, table)) {
        return table;
    }
    return nullptr;
}

void TableRegistry::seatInvitedPlayer(const Request& request, PotTable& table) {
    auto& guest = request.person();
    request.accept({{"accept", "yes"}});
    const auto host = server_state_.accounts.find(request.text("invitedfrom"));
    // The host may have left since sending the invitation. The guest then joins like any other
    // player.
    if (host && table.seatOf(*host)) return table.addInvitedPlayer(*host, guest);
    table.addPlayer(guest);
}

// If the player is a robot that always hosts a party, returns this party, and creates the party if it does not exist
// yet. For all other players, returns the public table or party where they have a seat, or null.
PotTable* TableRegistry::potTableOf(const Account& player) {
    const auto friends = server_state_.robots.friends();
    // Compares addresses, so the argument must be the server's own account object and not a copy.
    if (&player == friends[0]) return findParty(waiting_party_code);
    if (&player == friends[1]) return findParty(playing_party_code);
    return dynamic_cast<PotTable*>(tableOf(player));
}

void TableRegistry::sendTablesOfFriends(const Request& request) {
    auto reply = request.reply();
    for (const auto& asked : request.content().children) {
        const auto player = server_state_.accounts.find(asked.text);
        // Unknown ids get no row, while a known player without such a table gets one with only
        // playerid.
        if (!player) continue;
        const auto table = potTableOf(*player);
        auto row = makeElement("player", {{"playerid", player->id}});
        if (table) {
            // worststring is the start of the penalty word: two letters for a count of 2, and an
            // empty text for 0.
            row.add({{"tableid", table->id()},
                     {"tabletype", table->type()},
                     {"gameid", table->code()},
                     {"worststring", penalty_word.substr(0, table->highestPenaltyLetterCount())}});
        }
        reply.add({row});
    }
    request.answer(reply);
}

}  // namespace practice
