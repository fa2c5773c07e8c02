/*
 * Decides for each request whether it is handled normally or disturbed. hear() rolls the dice,
 * collects the faults that fit the request, picks one, records it and lets treat() carry it out.
 * Requests that are still to be handled mostly pass through answerInTurn(), which holds them back
 * behind earlier postponed ones. The mood limits the number of faults, and its seed restarts the
 * random sequence.
 */
#include "practice/moods.h"

#include <algorithm>

#include "practice/player.h"

namespace practice {
namespace {

// Does not contain the error "conflict", because the client would react to it by changing to a guest account.
const std::vector<std::string> stream_errors = {"system-shutdown",     "internal-server-error", "connection-timeout",
                                                "resource-constraint", "policy-violation",      "undefined-condition"};

constexpr std::string_view busy = "The server is busy. Please try again.";

// An invitation or a return to a table counts here if the person accepts it. Declining asks for no
// table.
bool asksForTable(const Request& request) {
    const auto& topic = request.topic();
    return topic == "yarvel:iq:jointable" || (topic == "yarvel:iq:invitereply" && request.text("accept") == "yes") ||
           (topic == "game:iq:joinactivetable" && request.text("choice") == "yes");
}

// Here the choice does not matter: declining to return to a table also concerns the person's seat.
bool isAboutOwnSeat(const Request& request) {
    return request.topic() == "game:iq:joinactivetable" || request.topic() == "yarvel:iq:leavetable";
}

bool isAboutSeat(const Request& request) { return asksForTable(request) || isAboutOwnSeat(request); }

// Returns an error reply for a request that the server nevertheless executes. The reply to an accepted invitation also
// contains the element `accept`. This element tells the client that the person has a seat despite the error.
std::string denialOf(const Request& request) {
    const auto confirmation = Xml("accept", "yes").set("xmlns", request.topic()).markup();
    return refusal(request.topic(), busy) + (request.topic() == "yarvel:iq:invitereply" ? confirmation : "");
}

}  // namespace

Moods::Moods(House& house, Hall& hall, std::function<void(const Request&)> answer)
    : house_(house), hall_(hall), answer_(std::move(answer)) {}

void Moods::set(const Mood& mood) {
    mood_ = mood;
    chance_ = Chance(mood.seed);
}

void Moods::hear(Player& line, const Request& request) {
    // Removes the mark that an earlier DoAndRefuse may have left, so that it describes the latest
    // request about a seat.
    if (isAboutSeat(request)) request.person().misses_table = false;
    if (!isRudeNow()) return answerInTurn(line, request);
    const auto kinds = kindsFor(request);
    // A request that no fault fits does not use up the mood's allowance.
    if (kinds.empty()) return answerInTurn(line, request);
    --mood_.most;
    const auto kind = chance_.oneOf(kinds);
    deeds_.push_back({house_.agenda.now() / 1000.0, kind, request.topic(), isAboutSeat(request)});
    treat(kind, line, request);
}

// When the allowance is used up, no random number is drawn.
bool Moods::isRudeNow() { return mood_.most > 0 && chance_.happens(mood_.rudeness); }

std::vector<Rudeness> Moods::kindsFor(const Request& request) const {
    if (mood_.spares_all_but_seats && !isAboutSeat(request)) return {};
    if (!mood_.topic.empty() && mood_.topic != request.topic()) return {};
    auto kinds = mood_.kinds;
    // An empty list in the mood stands for all kinds. The loop must test the mood's list, because
    // the local copy is no longer empty after the first step.
    for (int kind = 0; mood_.kinds.empty() && kind < kinds_of_rudeness; ++kind) {
        kinds.push_back(static_cast<Rudeness>(kind));
    }
    std::erase_if(kinds, [&](Rudeness kind) { return !fits(kind, request); });
    return kinds;
}

// treat() and surprise() rely on these conditions: they use the table, its type or the person's
// seat without checking again.
bool Moods::fits(Rudeness kind, const Request& request) const {
    const auto table = hall_.tableOf(request.person());
    switch (kind) {
        case Rudeness::SendNoTable:
        case Rudeness::DescribeAndClose:
            return asksForTable(request);
        case Rudeness::CloseTable:
            return table;
        case Rudeness::AnnounceAgain:
            return dynamic_cast<PotTable*>(table);
        case Rudeness::ChangeTableAtOnce:
            return table && request.topic() == "yarvel:iq:invitereply" && asksForTable(request);
        case Rudeness::DelayResult:
        case Rudeness::RepeatResult:
            return table && table->openRound();
        // Happens only if the mood names it. An empty list, which otherwise permits all kinds,
        // leaves it out.
        case Rudeness::Ignore:
            return !mood_.kinds.empty();
        default:
            return true;
    }
}

void Moods::treat(Rudeness kind, Player& line, const Request& request) {
    using enum Hall::Farewell;
    switch (kind) {
        case Rudeness::Refuse:
            return refuse(request);
        case Rudeness::JustRefuse:
            return request.refuse(busy);
        case Rudeness::Ignore:
            return;
        case Rudeness::DoAndRefuse:
            // Must be set before answerInTurn(), which may run the handler at once.
            request.person().misses_table = asksForTable(request) && chance_.happens(0.5);
            return answerInTurn(line, request.deniedWith(denialOf(request)));
        case Rudeness::AnswerLate:
            return answerInTurn(line, request,
                                chance_.between(seconds(mood_.shortest_delay), seconds(mood_.longest_delay)));
        case Rudeness::SendNoTable:
            return grantWithoutTable(request);
        case Rudeness::ChangeTableAtOnce:
            return hall_.changeTable(request, chance_.oneOf<Hall::Farewell>({First, Last, Never}));
        case Rudeness::DescribeAndClose:
            // Runs the handler directly, so that the outcome is known here. The table is looked up
            // afterwards, because the request may not have led to one.
            answer_(request);
            if (hall_.tableOf(request.person())) surprise(Rudeness::CloseTable, request.person());
            return;
        case Rudeness::EndStream:
        case Rudeness::EndWithError:
            kind == Rudeness::EndStream ? line.endStream() : line.endWithError(chance_.oneOf(stream_errors));
            if (chance_.happens(0.5))
                answer_(request);  // Executes the request. The reply is lost, because the stream has ended.
            return;
        // The fault comes before the handler. A closed table, for example, is already gone when
        // the request is handled.
        default:
            surprise(kind, request.person());
            return answerInTurn(line, request);
    }
}

// Only injects the fault. The caller replies to the person's request.
void Moods::surprise(Rudeness kind, Account& person) {
    const auto table = hall_.tableOf(person);
    if (kind == Rudeness::CloseTable) {
        table->dismiss(*table->seatOf(person), "This table has closed.");
    } else if (kind == Rudeness::PushMoney) {
        // A draw of 3, for example, grants 300.
        house_.ledger.grant(person, chance_.between(1, 9) * 100, "gift");
        house_.tellMoney(person);
    } else if (kind == Rudeness::AnnounceAgain) {
        dynamic_cast<PotTable&>(*table).announceAll();
    } else {
        const bool is_repeated = kind == Rudeness::RepeatResult;
        // Just marks the seat. The mark concerns the result of the round that fits() found open.
        table->seatOf(person)->next_result = is_repeated ? Seat::Telling::Twice : Seat::Telling::Late;
    }
}

void Moods::answerInTurn(Player& line, const Request& request, Millis delay) {
    // The time until which earlier requests of this person to this recipient are postponed. For
    // example, a request at 1000 with a delay of 500 is due at 1500. Another at 1200 without delay
    // then also waits until 1500, and the agenda must run the two in the order in which they were
    // added.
    auto& free_at = busy_until_[{request.person().id, request.addressee()}];
    const auto now = house_.agenda.now();
    const auto due = std::max(free_at, now + delay);
    if (due <= now) return answer_(request);
    free_at = due;
    ++postponed_;
    // The task keeps its own copy of the request, but just a reference to the player, who must
    // therefore still exist when it runs, even if the connection has ended.
    house_.agenda.after(due - now, [this, &line, request] {
        --postponed_;
        if (!line.gone()) answer_(request);
    });
}

void Moods::refuse(const Request& request) {
    // Refusing a request about the person's own seat also takes the seat away. A refused
    // invitation or a refused request to join leaves the present seat alone.
    if (isAboutOwnSeat(request)) loseTableOf(request.person());
    request.refuse(busy);
}

// Replies with a yes without calling the handler, so no seat is given. The person leaves the
// present table first, since otherwise they would still have one after this reply.
void Moods::grantWithoutTable(const Request& request) {
    loseTableOf(request.person());
    request.grant({{"accept", "yes"}, {"choice", "yes"}});
}

void Moods::loseTableOf(const Account& person) {
    if (const auto table = hall_.tableOf(person)) table->leave(*table->seatOf(person), Table::Leaving::Quietly);
}

}  // namespace practice
