#include "practice/tables/question_list_table.h"

#include <algorithm>
#include <utility>

#include "practice/tables/extra_rounds.h"

namespace practice {
namespace {

constexpr std::size_t rounds_per_list = 2;
constexpr Millis question_interval = seconds(23);
// A client opens the survey at this time after the result that announces the survey.
constexpr Millis time_to_survey = seconds(8);

}  // namespace

template <class TableType>
void QuestionListTable<TableType>::createGameRounds(QuestionPreferences preferences) {
    TableType::createGameRounds(std::move(preferences));
    addFinalSurvey(rounds_, this->server_state_);
}

// Most clients already have the current question. All others ask the first question of their new list at once.
template <class TableType>
void QuestionListTable<TableType>::sendCurrentQuestion() {
    for (const auto seat : this->seatsOfPeople()) {
        if (seat->listed_round_count <= current_round_index_) sendQuestionList(*seat, current_round_index_);
    }
}

// Sends the next list when the last question of the previous list is over, because a client inserts further questions
// before the last question that it has not asked yet.
template <class TableType>
void QuestionListTable<TableType>::onAnswerRevealed() {
    const auto next_index = current_round_index_ + 1;
    if (next_index == rounds_.size()) return;
    for (const auto seat : this->seatsOfPeople()) {
        if (seat->listed_round_count == next_index) sendQuestionList(*seat, next_index);
    }
}

template <class TableType>
Millis QuestionListTable<TableType>::timeToNextQuestion() const {
    return this->isSurveyNext() ? time_to_survey
                                : rounds_[current_round_index_].opening_time + question_interval - this->now();
}

// The client has lost its list. The table description only contains the current question.
template <class TableType>
void QuestionListTable<TableType>::onPlayerRejoined(Seat& seat) {
    seat.listed_round_count = 0;
}

template <class TableType>
void QuestionListTable<TableType>::sendQuestionList(Seat& seat, std::size_t first_index) {
    const bool is_fresh = seat.listed_round_count == 0;
    auto list =
        makeQuery("yarvel:iq:questionlist", {{"fresh_list", is_fresh}, {"scheduled_question_time", question_interval}});
    seat.listed_round_count = std::min(first_index + rounds_per_list, rounds_.size());
    for (auto index = first_index; index < seat.listed_round_count; ++index) {
        auto& round = rounds_[index];
        round.opening_time = this->currentRound().opening_time + (index - current_round_index_) * question_interval;
        round.closing_time = round.opening_time + this->timeLimitOf(round);
        list.add({this->describeRound(makeElement("question_list"), round)});
    }
    this->sendToPlayer(seat, list);
}

template class QuestionListTable<PublicTable>;
template class QuestionListTable<PartyTable>;

}  // namespace practice
