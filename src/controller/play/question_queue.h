#pragma once

#include <deque>
#include <vector>

#include "protocol/game/questions.h"

namespace roles {

// The questions that the server has sent ahead, in the order in which they will be asked, and what the last round means
// for them. The last question of a list is an extra one: a survey or an advertisement.
class QuestionQueue {
public:
    bool empty() const { return questions_.empty(); }
    bool beginsAGame() const { return !empty() && questions_.front().questionNumber == 1; }

    void clear() { questions_.clear(); }
    void append(std::vector<YarvelQuestion> questions);
    void addBeforeLast(std::vector<YarvelQuestion> questions);
    YarvelQuestion takeFront();  // there must be one

    void noteRound(int secondsSaved, bool surveyNext);
    bool surveyNext() const { return surveyNext_; }
    // When the survey is next, what stands before it will not be asked. `now` is by the server's clock.
    void skipToSurvey(double now);
    // A round that ended early brings the deadlines closer, but for the last two.
    void subtractSavedTime();
    // An extra question that nobody has called for.
    bool holdsOnlyAnExtra() const;

private:
    std::deque<YarvelQuestion> questions_;
    int timeSavedSeconds_ = 0;
    bool surveyNext_ = false;
};

}  // namespace roles
