#pragma once

#include <deque>
#include <string>
#include <vector>

#include "protocol/game/questions.h"

namespace roles {

// The questions that the server has sent in advance, in the order in which they will be asked. The last question may be
// a survey or an advertisement.
class QuestionQueue {
public:
    bool empty() const { return questions_.empty(); }
    bool startsWithFirstQuestion() const { return !empty() && questions_.front().questionNumber == 1; }
    bool startsWith(const std::string& questionId) const { return !empty() && questions_.front().id == questionId; }

    void clear() { questions_.clear(); }
    void append(std::vector<YarvelQuestion> questions);
    void insertBeforeLast(std::vector<YarvelQuestion> questions);
    YarvelQuestion popFirstQuestion();  // the queue must not be empty

    // Stores two facts that the server sends with the result of a round: by how many seconds the round has ended early,
    // and whether the survey comes next.
    void applyRoundResult(int savedSeconds, bool isSurveyNext);
    bool isSurveyNext() const { return isSurveyNext_; }
    // If the survey comes next, removes all questions in front of the survey. Does nothing if fewer than three
    // questions are left. `now` is the server's time, from which the survey's new deadline is calculated.
    void skipToSurvey(double now);
    // If the previous question ended early, moves the deadlines to an earlier time. The last two questions in the queue
    // keep their deadlines.
    void subtractSavedTimeFromDeadlines();
    // Returns whether the only question left is a survey or an advertisement, although the latest round result has not
    // said that the survey comes next.
    bool hasOnlyExtraQuestion() const;

private:
    std::deque<YarvelQuestion> questions_;
    int secondsSavedInLastRound_ = 0;
    bool isSurveyNext_ = false;
};

}  // namespace roles
