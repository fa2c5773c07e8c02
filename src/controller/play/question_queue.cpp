/*
 * Holds questions in a deque that is consumed from the front, while the stored round result steers
 * skipToSurvey() and the deadline shift.
 */
#include "controller/play/question_queue.h"

#include <iterator>

namespace roles {
namespace {

constexpr std::int64_t kSurveySeconds = 15;

}  // namespace

void QuestionQueue::append(std::vector<YarvelQuestion> questions) {
    for (YarvelQuestion& question : questions) questions_.push_back(std::move(question));
}

void QuestionQueue::insertBeforeLast(std::vector<YarvelQuestion> questions) {
    // An empty deque has no last element for std::prev(), so the questions then go to the end.
    questions_.insert(empty() ? questions_.end() : std::prev(questions_.end()),
                      std::make_move_iterator(questions.begin()), std::make_move_iterator(questions.end()));
}

YarvelQuestion QuestionQueue::popFirstQuestion() {
    YarvelQuestion question = std::move(questions_.front());
    questions_.pop_front();
    return question;
}

void QuestionQueue::applyRoundResult(int savedSeconds, bool isSurveyNext) {
    secondsSavedInLastRound_ = savedSeconds;
    isSurveyNext_ = isSurveyNext;
}

void QuestionQueue::skipToSurvey(double now) {
    if (!isSurveyNext_ || questions_.size() < 3) return;
    questions_.erase(questions_.begin(), std::prev(questions_.end()));
    // The cast drops the fraction: a `now` of 1000.7 gives a deadline of 1015.
    questions_.front().answerDeadlineUtc = static_cast<std::int64_t>(now) + kSurveySeconds;
}

void QuestionQueue::subtractSavedTimeFromDeadlines() {
    // Subtracting 2 from the unsigned size would wrap around for a short queue, so the index is
    // raised instead. Of five questions, the first three change.
    for (std::size_t i = 0; i + 2 < questions_.size(); ++i) questions_[i].answerDeadlineUtc -= secondsSavedInLastRound_;
}

bool QuestionQueue::hasOnlyExtraQuestion() const {
    if (isSurveyNext_ || questions_.size() != 1) return false;
    const std::string& kind = questions_.front().extraQuestionType;
    return kind == "ad" || kind == "survey";
}

}  // namespace roles
