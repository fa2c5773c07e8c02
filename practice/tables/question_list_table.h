#pragma once

#include "practice/tables/party_table.h"
#include "practice/tables/public_table.h"

namespace practice {

// A PublicTable or PartyTable that sends its questions in lists. The clients ask the listed questions by their own
// clocks, so the questions follow each other at a fixed interval. Each game ends with a survey.
template <class TableType>
class QuestionListTable : public TableType {
public:
    using TableType::TableType;

private:
    void createGameRounds(QuestionPreferences preferences) override;
    void sendCurrentQuestion() override;
    void onAnswerRevealed() override;
    Millis timeToNextQuestion() const override;
    void onPlayerRejoined(Seat& seat) override;

    void sendQuestionList(Seat& seat, std::size_t first_index);

    using TableType::current_round_index_;
    using TableType::rounds_;
};

extern template class QuestionListTable<PublicTable>;
extern template class QuestionListTable<PartyTable>;

}  // namespace practice
