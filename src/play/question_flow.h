#pragma once

#include <string>

#include "play/answer_flow.h"
#include "play/play_scene_widgets.h"

// Controls the course of a question. The question appears on the board, and its options follow. Then AnswerFlow takes
// over. When the options have slid out, the feedback is shown for two seconds, or, in a tournament, the ranking until
// the next question arrives. Owns no nodes.
class QuestionFlow {
public:
    QuestionFlow(PlaySceneWidgets& sceneWidgets, PlaySceneState& sceneState, AnswerFlow& answerFlow);

    void handleQuestionReceived(const YarvelQuestion& question);
    // The following two functions continue an open question or its feedback, for example after a lost connection.
    void resumeQuestion(const TableQuestion& question);
    void resumeFeedback(const TableQuestion& question);
    void cancelDelayedOptions();
    // Shows the delayed options immediately. Called when a result arrives, because the result is shown on the options.
    void showDelayedOptionsNow();

    // Resets the scene for the next question.
    void resetButtons();

private:
    void startQuestion(const TableQuestion& question, float optionsDelaySeconds);
    void setCurrentQuestion(const TableQuestion& question);
    void showQuestion();
    void showQuestionNumber();
    void showQuestionContent();
    void playVideo();
    void showDelayedOptions();
    void askForRating();
    void showQuestionFeedBackUI();
    void showFastestPlayer();
    void sendLike() const;
    void sendShare() const;

    PlaySceneWidgets& sceneWidgets_;
    PlaySceneState& sceneState_;
    AnswerFlow& answerFlow_;

    int questionCounter_ = 0;
    std::string nextQuestionLoadingText_ = "Loading ...";
};
