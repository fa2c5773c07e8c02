#include "practice/moods.h"

#include <algorithm>

#include "practice/player.h"

namespace practice {
namespace {

// None of them speaks against the login.
const std::vector<std::string> stream_errors = {"system-shutdown",     "internal-server-error", "connection-timeout",
                                                "resource-constraint", "policy-violation",      "undefined-condition"};

bool asksForTable(const Request& request) {
    const auto& topic = request.topic();
    return topic == "yarvel:iq:jointable" || (topic == "yarvel:iq:invitereply" && request.text("accept") == "yes") ||
           (topic == "game:iq:joinactivetable" && request.text("choice") == "yes");
}

bool isAboutOwnSeat(const Request& request) {
    return request.topic() == "game:iq:joinactivetable" || request.topic() == "yarvel:iq:leavetable";
}

}  // namespace

Moods::Moods(House& house, Hall& hall, std::function<void(const Request&)> answer)
    : house_(house), hall_(hall), answer_(std::move(answer)) {}

void Moods::set(const Mood& mood) {
    mood_ = mood;
    chance_ = Chance(mood.seed);
}

void Moods::hear(Player& line, const Request& request) {
    if (!isRudeNow()) return answerInTurn(line, request);
    const auto kinds = kindsFor(request);
    if (kinds.empty()) return answerInTurn(line, request);
    --mood_.most;
    const auto kind = chance_.oneOf(kinds);
    deeds_.push_back({house_.agenda.now() / 1000.0, kind, request.topic()});
    treat(kind, line, request);
}

bool Moods::isRudeNow() { return mood_.most > 0 && chance_.happens(mood_.rudeness); }

std::vector<Rudeness> Moods::kindsFor(const Request& request) const {
    auto kinds = mood_.kinds;
    for (int kind = 0; mood_.kinds.empty() && kind < kinds_of_rudeness; ++kind) {
        kinds.push_back(static_cast<Rudeness>(kind));
    }
    if (!asksForTable(request)) std::erase(kinds, Rudeness::SendNoTable);
    if (!hall_.tableOf(request.person())) std::erase(kinds, Rudeness::CloseTable);
    return kinds;
}

void Moods::treat(Rudeness kind, Player& line, const Request& request) {
    switch (kind) {
        case Rudeness::Refuse:
            return refuse(request);
        case Rudeness::AnswerLate:
            return answerInTurn(line, request, chance_.between(seconds(1), seconds(10)));
        case Rudeness::SendNoTable:
            return grantWithoutTable(request);
        case Rudeness::EndStream:
        case Rudeness::EndWithError:
            kind == Rudeness::EndStream ? line.endStream() : line.endWithError(chance_.oneOf(stream_errors));
            if (chance_.happens(0.5)) answer_(request);  // the reply is lost
            return;
        case Rudeness::CloseTable:
            if (const auto table = hall_.tableOf(request.person())) {
                table->dismiss(*table->seatOf(request.person()), "This table has closed.");
            }
            return answerInTurn(line, request);
        case Rudeness::PushMoney:
            house_.ledger.grant(request.person(), chance_.between(1, 9) * 100, "gift");
            house_.tellMoney(request.person());
            return answerInTurn(line, request);
    }
}

void Moods::answerInTurn(Player& line, const Request& request, Millis delay) {
    auto& free_at = busy_until_[{request.person().id, request.addressee()}];
    const auto now = house_.agenda.now();
    const auto due = std::max(free_at, now + delay);
    if (due <= now) return answer_(request);
    free_at = due;
    ++postponed_;
    house_.agenda.after(due - now, [this, &line, request] {
        --postponed_;
        if (!line.gone()) answer_(request);
    });
}

void Moods::refuse(const Request& request) {
    if (isAboutOwnSeat(request)) loseTableOf(request.person());
    request.refuse("The server is busy. Please try again.");
}

void Moods::grantWithoutTable(const Request& request) {
    loseTableOf(request.person());
    request.grant({{"accept", "yes"}, {"choice", "yes"}});
}

void Moods::loseTableOf(const Account& person) {
    if (const auto table = hall_.tableOf(person)) table->leave(*table->seatOf(person), Table::Leaving::Quietly);
}

}  // namespace practice
