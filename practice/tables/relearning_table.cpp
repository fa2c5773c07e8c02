#include "practice/tables/relearning_table.h"

#include <algorithm>

#include "practice/state/catalogue.h"
#include "practice/tables/scoring.h"

namespace practice {
namespace {

constexpr int games_per_summary = 3;
constexpr Millis reveal_time = seconds(2);
constexpr Millis max_answer_time = seconds(60 * 60);  // The client may then continue with the next question.
constexpr Millis summary_time = seconds(30);

}  // namespace

RelearningTable::RelearningTable(ServerState& state, const Account& person) : Table(state, "relearning") {
    QuestionPreferences preferences{.count = questionListLength()};
    for (const auto& [key, answer] : person.last_wrong_answers) preferences.question_keys.push_back(key);
    createRounds(preferences);
}

void RelearningTable::onPlayerJoined(Seat& seat) {
    seat.account->relearning_right_answer_count = 0;
    seat.account->relearning_wrong_answer_count = 0;
    sendQuestionPictureUrls();
    scheduleNextStep(time_to_first_question, [this, &seat] { startGame(seat); });
}

void RelearningTable::startGame(Seat& seat) {
    enterPhase(Phase::Asking);
    for (auto& round : rounds_) {
        round.opening_time = now();
        round.closing_time = now() + max_answer_time;
    }
    sendQuestionList(seat);
}

// The list begins with the current question. A client that rejoins after the first question skips this entry, because
// the table description contains the same question.
void RelearningTable::sendQuestionList(const Seat& seat) {
    auto list =
        makeQuery("yarvel:iq:questionlist", {{"fresh_list", true}, {"scheduled_question_time", max_answer_time}});
    for (auto index = current_round_index_; index < rounds_.size(); ++index) {
        auto question = describeRound(makeElement("question_list"), rounds_[index]);
        const auto missed = seat.account->last_wrong_answers.find(rounds_[index].question->key);
        if (missed != seat.account->last_wrong_answers.end()) question.add({{"prev_ans", missed->second}});
        list.add({question});
    }
    sendToPlayer(seat, list);
}

void RelearningTable::onPlayerRejoined(Seat& seat) {
    if (phase() == Phase::Asking) sendQuestionList(seat);
}

void RelearningTable::onPlayerLeft(Seat& seat, LeaveMode mode) {
    if (isGameRunning() && mode == LeaveMode::WithResult) sendGameResults(seat);
}

void RelearningTable::onAnswer(Seat& seat, const Round& answered, const std::string& text) {
    if (!recordAnswer(seat, answered, text)) return;
    auto& person = *seat.account;
    const auto answer = seat.answerTo(answered);
    ++(answer->is_right ? person.relearning_right_answer_count : person.relearning_wrong_answer_count);
    recordAskedQuestion(answered);
    updateQuestionHistory(person, *answered.question, answer);
    seat.last_scored_round = std::max(seat.last_scored_round, answered.number);

    if (seat.last_scored_round < std::ssize(rounds_)) {
        current_round_index_ = seat.last_scored_round;
        return;
    }
    enterPhase(Phase::Revealing);
    scheduleNextStep(reveal_time, [this, &seat] { finishGame(seat); });
}

// Closes the table without waiting for a request to leave it, because the client does not always send one.
void RelearningTable::finishGame(Seat& seat) {
    auto& person = *seat.account;
    if (++person.relearning_game_count % games_per_summary != 0) {
        sendGameResults(seat);
    } else {
        sendToPlayer(
            seat, makeQuery("yarvel:iq:relearninggameplaypopupinfo", {{"attempted", seat.answers.size()},
                                                                      {"correctlyanswered", seat.rightAnswerCount()},
                                                                      {"moretocome", person.last_wrong_answers.size()},
                                                                      {"time", wholeSeconds(summary_time)},
                                                                      describeSpecialOffer("enable")}));
    }
    close();
}

void RelearningTable::addGameTypeDetails(Xml& table_info, const Seat& viewer) {
    table_info.add({{"money", viewer.account->coins},
                    {"maxnumofquestions", rounds_.size()},
                    {"playerrank", 1},
                    {"questionasked", viewer.last_scored_round},
                    {"questioncorrect", viewer.rightAnswerCount()},
                    describePlayer(makeElement("player"), viewer)});
}

Xml RelearningTable::makeGameResultMessage(Seat& seat) {
    return describeResults(seat, {&seat})
        .add({{"relearning_game_completed", hasAnsweredAllQuestions(seat)}, {"timeout", 0}});
}

}  // namespace practice
