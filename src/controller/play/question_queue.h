#pragma once

#include <deque>
#include <vector>

#include "protocol/game/questions.h"

namespace roles {

// The questions that the server has sent in advance, in the order in which they will be asked. The last question of a
// list is an extra one: a survey or an advertisement.
class QuestionQueue {
public:
    bool empty() const { return questions_.empty(); }
    bool beginsAGame() const { return !empty() && questions_.front().questionNumber == 1; }

    void clear() { questions_.clear(); }
    void append(std::vector<YarvelQuestion> questions);
    void addBeforeLast(std::vector<YarvelQuestion> questions);
    YarvelQuestion takeFront();  // the queue must not be empty

    void noteRound(int secondsSaved, bool surveyNext);
    bool surveyNext() const { return surveyNext_; }
    // If the survey comes next, removes all questions before it. `now` is the server's time.
    void skipToSurvey(double now);
    // Moves the deadlines to an earlier time if the last round ended early. The last two questions keep their
    // deadlines.
    void subtractSavedTime();
    // Returns whether only an extra question is left that the server has not announced.
    bool holdsOnlyAnExtra() const;

private:
    std::deque<YarvelQuestion> questions_;
    int timeSavedSeconds_ = 0;
    bool surveyNext_ = false;
};

}  // namespace roles
