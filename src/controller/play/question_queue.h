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
    // If the server has announced that the survey comes next, removes all questions in front of the survey. `now` is
    // the server's time, from which the survey's new deadline is calculated.
    void skipToSurvey(double now);
    // If the previous question ended early, moves the deadlines to an earlier time. The last two questions in the queue
    // keep their deadlines.
    void subtractSavedTime();
    // Returns whether the only question left is a survey or an advertisement that the server has not announced.
    bool holdsOnlyAnExtra() const;

private:
    std::deque<YarvelQuestion> questions_;
    int timeSavedSeconds_ = 0;
    bool surveyNext_ = false;
};

}  // namespace roles
