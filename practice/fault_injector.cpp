/*
 * Decides for each request whether it is answered normally or with a fault. handleRequest() draws
 * by probability, narrows the kinds of fault to those that fit the request and the person's table,
 * picks one and injects it. Requests that are still to be executed reach the game through
 * answer_request_, either directly or by way of answerInOrder(), which can hold them back. All
 * draws come from one seeded generator, so an additional draw anywhere changes the faults that
 * follow.
 */
#include "practice/fault_injector.h"

#include <algorithm>

#include "practice/client_connection.h"

namespace practice {
namespace {

// Does not contain the error "conflict", because it would make a client with a Google account change to a guest
// account.
const std::vector<std::string> stream_errors = {"system-shutdown",     "internal-server-error", "connection-timeout",
                                                "resource-constraint", "policy-violation",      "undefined-condition"};

constexpr std::string_view busy = "The server is busy. Please try again.";

bool requestsSeat(const Request& request) {
    const auto& topic = request.topic();
    return topic == "yarvel:iq:jointable" || (topic == "yarvel:iq:invitereply" && request.text("accept") == "yes") ||
           (topic == "game:iq:joinactivetable" && request.text("choice") == "yes");
}

// The choice does not matter here: a "game:iq:joinactivetable" with another choice than "yes" is
// also about the seat, although requestsSeat() returns false for it.
bool isAboutOwnSeat(const Request& request) {
    return request.topic() == "game:iq:joinactivetable" || request.topic() == "yarvel:iq:leavetable";
}

bool isAboutSeat(const Request& request) { return requestsSeat(request) || isAboutOwnSeat(request); }

// Returns an error reply for a request that the server nevertheless executes. The reply to an accepted invitation also
// contains the element `accept`. This element tells the client that the person has a seat despite the error.
std::string makeRefusalOfExecutedRequest(const Request& request) {
    const auto confirmation = Xml("accept", "yes").set("xmlns", request.topic()).markup();
    return makeRefusalPayload(request.topic(), busy) + (request.topic() == "yarvel:iq:invitereply" ? confirmation : "");
}

}  // namespace

FaultInjector::FaultInjector(ServerState& state, TableRegistry& tables,
                             std::function<void(const Request&)> answer_request)
    : server_state_(state), tables_(tables), answer_request_(std::move(answer_request)) {}

void FaultInjector::setMode(const FaultMode& mode) {
    mode_ = mode;
    // Restarts the generator, so that the same mode and the same sequence of requests lead to the
    // same draws. Recorded faults and postponed requests are kept.
    random_ = RandomSource(mode.seed);
}

void FaultInjector::handleRequest(ClientConnection& connection, const Request& request) {
    // Clears what an earlier ExecuteButRefuse may have set, so that the flag does not outlast the
    // person's next request about a seat.
    if (isAboutSeat(request)) request.person().skips_next_table_info = false;
    if (!shouldInjectFault()) return answerInOrder(connection, request);
    const auto faults = applicableFaults(request);
    if (faults.empty()) return answerInOrder(connection, request);
    // Counted only once a fitting fault has been found. A request that no fault fits leaves the
    // budget as it was, although it has used a random draw.
    --mode_.max_count;
    const auto fault = random_.pickOne(faults);
    injected_faults_.push_back({server_state_.scheduler.now() / 1000.0, fault, request.topic(), isAboutSeat(request)});
    injectFault(fault, connection, request);
}

bool FaultInjector::shouldInjectFault() {
    // With no budget left, the second operand is not evaluated and the generator does not move.
    return mode_.max_count > 0 && random_.trueWithProbability(mode_.probability);
}

std::vector<Fault> FaultInjector::applicableFaults(const Request& request) const {
    if (mode_.affects_only_seat_requests && !isAboutSeat(request)) return {};
    if (!mode_.topic.empty() && mode_.topic != request.topic()) return {};
    auto faults = mode_.faults;
    // An empty list in the mode stands for all kinds. The loop casts the numbers from 0 to
    // fault_kind_count - 1, so the enumerators must be numbered without gaps.
    for (int fault = 0; mode_.faults.empty() && fault < fault_kind_count; ++fault) {
        faults.push_back(static_cast<Fault>(fault));
    }
    std::erase_if(faults, [&](Fault fault) { return !isApplicable(fault, request); });
    return faults;
}

bool FaultInjector::isApplicable(Fault fault, const Request& request) const {
    // Null if the person has no table. Faults that act on a table or its round must test it here,
    // because applyFaultToPerson() dereferences it without a check.
    const auto table = tables_.tableOf(request.person());
    switch (fault) {
        case Fault::AcceptWithoutSeat:
        case Fault::CloseNewTable:
            return requestsSeat(request);
        case Fault::CloseTable:
            return table;
        case Fault::AnnouncePlayersAgain:
            // applyFaultToPerson() casts to a PotTable reference, which would throw std::bad_cast
            // for another type of table.
            return dynamic_cast<PotTable*>(table);
        case Fault::DelayRemovalNotice:
            // requestsSeat() adds the condition that the invitation is accepted, since this fault
            // calls acceptInvitation() directly.
            return table && request.topic() == "yarvel:iq:invitereply" && requestsSeat(request);
        case Fault::DelayRoundResult:
        case Fault::RepeatRoundResult:
            return table && table->answerableRound();
        case Fault::RefuseWithoutEffect:
            // If the server does not name the table either, the person could never find out that they keep the seat.
            return request.topic() != "game:iq:joinactivetable" || request.person().knows_table;
        case Fault::IgnoreRequest:
            // False if an empty list stands for all kinds. So a request stays without any reply
            // only when the mode names this fault itself.
            return !mode_.faults.empty();
        default:
            return true;
    }
}

void FaultInjector::injectFault(Fault fault, ClientConnection& connection, const Request& request) {
    using enum TableRegistry::RemovalNotice;
    switch (fault) {
        case Fault::RefuseAndFreeSeat:
            return refuseAndFreeSeat(request);
        case Fault::RefuseWithoutEffect:
            return request.refuse(busy);
        case Fault::IgnoreRequest:
            return;
        case Fault::ExecuteButRefuse:
            // Set before answerInOrder(), which may execute the request at once.
            request.person().skips_next_table_info = requestsSeat(request) && random_.trueWithProbability(0.5);
            return answerInOrder(connection, request.copyWithForcedRefusal(makeRefusalOfExecutedRequest(request)));
        case Fault::DelayRequest:
            return answerInOrder(
                connection, request,
                random_.between(seconds(mode_.min_request_delay_seconds), seconds(mode_.max_request_delay_seconds)));
        case Fault::AcceptWithoutSeat:
            return acceptWithoutSeat(request);
        case Fault::DelayRemovalNotice:
            return tables_.acceptInvitation(request,
                                            random_.pickOne<TableRegistry::RemovalNotice>({AfterJoining, Never}));
        case Fault::CloseNewTable:
            // The table can be closed only after the request has given the person one.
            // answerInOrder() might postpone the request, and then the next line would find no
            // table. The handler may also have given no seat, hence the second lookup.
            answer_request_(request);
            if (tables_.tableOf(request.person())) applyFaultToPerson(Fault::CloseTable, request.person());
            return;
        case Fault::EndStream:
        case Fault::EndStreamWithError:
            fault == Fault::EndStream ? connection.endStream()
                                      : connection.endStreamWithError(random_.pickOne(stream_errors));
            if (random_.trueWithProbability(0.5))
                answer_request_(request);  // Executes the request. The reply is lost, because the stream has ended.
            return;
        default:
            // The change to the person or table comes first, so the request is then answered in
            // the changed situation, for example after the table has closed.
            applyFaultToPerson(fault, request.person());
            return answerInOrder(connection, request);
    }
}

// Only injects the fault. The caller handles the person's request.
void FaultInjector::applyFaultToPerson(Fault fault, Account& person) {
    const auto table = tables_.tableOf(person);
    if (fault == Fault::CloseTable) {
        table->removePlayer(*table->seatOf(person), "This table has closed.");
    } else if (fault == Fault::GrantCoins) {
        server_state_.ledger.grant(person, random_.between(1, 9) * 100, "gift");
        server_state_.sendCoinsEnergyAndLevel(person);
    } else if (fault == Fault::AnnouncePlayersAgain) {
        dynamic_cast<PotTable&>(*table).announceAllPlayers();
    } else {
        // Any kind that is not named above ends up here and counts as a late result, so a new kind
        // needs a branch of its own.
        const bool is_repeated = fault == Fault::RepeatRoundResult;
        table->seatOf(person)->next_result_delivery =
            is_repeated ? Seat::ResultDelivery::Twice : Seat::ResultDelivery::Late;
    }
}

void FaultInjector::answerInOrder(ClientConnection& connection, const Request& request, Millis delay) {
    // A pair that is seen for the first time starts at 0 and holds nothing back. Example: at 1000
    // a request with a delay of 500 is due at 1500. Another at 1200 without a delay gets max(1500,
    // 1200) = 1500, so it waits 300 instead of being answered first.
    auto& free_at = earliest_answer_times_[{request.person().id, request.recipient()}];
    const auto now = server_state_.scheduler.now();
    const auto due = std::max(free_at, now + delay);
    if (due <= now) return answer_request_(request);
    free_at = due;
    ++delayed_request_count_;
    // The task keeps its own copy of the request. The count goes down even if the connection has
    // ended in the meantime and the request is dropped.
    server_state_.scheduler.runAfter(due - now, [this, &connection, request] {
        --delayed_request_count_;
        if (!connection.isDisconnected()) answer_request_(request);
    });
}

void FaultInjector::refuseAndFreeSeat(const Request& request) {
    // Only these requests can cost the person a seat that they already have. Others, such as an
    // accepted invitation, are refused and change nothing.
    if (isAboutOwnSeat(request)) removeFromTable(request.person());
    request.refuse(busy);
}

void FaultInjector::acceptWithoutSeat(const Request& request) {
    // Frees a seat that the person may still have elsewhere. No handler runs afterwards, so the
    // reply promises a seat that does not exist.
    removeFromTable(request.person());
    request.accept({{"accept", "yes"}, {"choice", "yes"}});
}

void FaultInjector::removeFromTable(const Account& person) {
    if (const auto table = tables_.tableOf(person))
        table->freeSeat(*table->seatOf(person), Table::LeaveMode::WithoutResult);
}

}  // namespace practice
