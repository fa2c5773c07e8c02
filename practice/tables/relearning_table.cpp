#include "practice/tables/relearning_table.h"

#include <algorithm>

#include "practice/house/catalogue.h"
#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr int games_per_summary = 3;
constexpr Millis reveal_time = seconds(2);
constexpr Millis longest_thought = seconds(60 * 60);  // After this time, the client continues with the next question.
constexpr Millis summary_time = seconds(30);

}  // namespace

RelearningTable::RelearningTable(House& house, const Account& person) : Table(house, "relearning") {
    QuestionWish wish{.count = lengthOfList()};
    for (const auto& [key, answer] : person.missed) wish.keys.push_back(key);
    drawRounds(wish);
}

void RelearningTable::onSeated(Seat& seat) {
    seat.account->right_when_relearning = 0;
    seat.account->wrong_when_relearning = 0;
    announceMedia();
    next(notice_time, [this, &seat] { begin(seat); });
}

void RelearningTable::begin(Seat& seat) {
    enter(Phase::Asking);
    for (auto& round : rounds_) {
        round.opens = now();
        round.closes = now() + longest_thought;
    }
    sendList(seat);
}

// The list begins with the current question. A client that has rejoined ignores this first entry, because the table
// description contains the same question.
void RelearningTable::sendList(const Seat& seat) {
    auto list = query("yarvel:iq:questionlist", {{"fresh_list", true}, {"scheduled_question_time", longest_thought}});
    for (auto index = current_; index < rounds_.size(); ++index) {
        auto question = describeRound(group("question_list"), rounds_[index]);
        const auto missed = seat.account->missed.find(rounds_[index].question->key);
        if (missed != seat.account->missed.end()) question.add({{"prev_ans", missed->second}});
        list.add({question});
    }
    tell(seat, list);
}

void RelearningTable::onRejoined(Seat& seat) {
    if (phase() == Phase::Asking) sendList(seat);
}

void RelearningTable::onLeft(Seat& seat, Leaving how) {
    if (isInPlay() && how == Leaving::Asked) tellResults(seat);
}

void RelearningTable::onAnswer(Seat& seat, const Round& answered, const std::string& text) {
    if (!record(seat, answered, text)) return;
    auto& person = *seat.account;
    const auto answer = seat.answerTo(answered);
    ++(answer->right ? person.right_when_relearning : person.wrong_when_relearning);
    noteAsked(answered);
    remember(person, *answered.question, answer);
    seat.last_round = std::max(seat.last_round, answered.number);

    if (seat.last_round < std::ssize(rounds_)) {
        current_ = seat.last_round;
        return;
    }
    enter(Phase::Revealing);
    next(reveal_time, [this, &seat] { finish(seat); });
}

// Closes the table without waiting for a request to leave it, because the client does not always send one.
void RelearningTable::finish(Seat& seat) {
    auto& person = *seat.account;
    if (++person.relearning_games % games_per_summary != 0) {
        tellResults(seat);
    } else {
        tell(seat, query("yarvel:iq:relearninggameplaypopupinfo", {{"attempted", seat.answers.size()},
                                                                   {"correctlyanswered", seat.rightAnswers()},
                                                                   {"moretocome", person.missed.size()},
                                                                   {"time", wholeSeconds(summary_time)},
                                                                   offeredProducts("enable")}));
    }
    close();
}

void RelearningTable::describeMode(Xml& info, const Seat& viewer) {
    info.add({{"money", viewer.account->coins},
              {"maxnumofquestions", rounds_.size()},
              {"playerrank", 1},
              {"questionasked", viewer.last_round},
              {"questioncorrect", viewer.rightAnswers()},
              describePlayer(group("player"), viewer)});
}

Xml RelearningTable::resultsFor(Seat& seat) {
    return describeResults(seat, {&seat}).add({{"relearning_game_completed", isComplete(seat)}, {"timeout", 0}});
}

}  // namespace practice
