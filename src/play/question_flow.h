#pragma once

#include <string>

#include "play/answer_flow.h"
#include "play/play_parts.h"

// The round of a question: it comes on the board, its options follow, AnswerFlow takes it from there, and when the
// options have slid out comes the feedback, and the wait for the next. It owns no nodes.
class QuestionFlow {
public:
    QuestionFlow(PlayParts& parts, PlayStatus& status, AnswerFlow& answers);

    void handleQuestionReceived(const YarvelQuestion& question);
    // For a player who finds the table in the middle of a question, or just after one.
    void resumeQuestion(const TableQuestion& question);
    void resumeFeedback(const TableQuestion& question);
    void cancelDelayedOptions();
    // Without them a result would have nothing to reveal, and they would open after it.
    void bringDelayedOptions();

    // The look of the scene between two questions.
    void resetButtons();

private:
    void ask(const TableQuestion& question, float optionsDelay);
    void take(const TableQuestion& question);
    void showQuestion();
    void showQuestionNumber();
    void showContent();
    void playVideo();
    void showDelayedOptions();
    void askForRating();
    void showQuestionFeedBackUI();
    void showFastestPlayer();
    void sendLike() const;
    void sendShare() const;

    PlayParts& parts_;
    PlayStatus& status_;
    AnswerFlow& answers_;

    int questionCounter_ = 0;
    std::string nextQuestionLoadingText_ = "Loading ...";
};
