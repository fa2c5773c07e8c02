#pragma once

#include <set>
#include <string>
#include <vector>

#include "play/offline_answers.h"
#include "play/play_scene_widgets.h"

// Handles the options of a question until they slide out: the player's answer, the power-ups, the end of the time, and
// the reveal of the correct answer. The correct answer is revealed when the time is up, or earlier if the server has
// sent the result of the question. In a relearning game, it is revealed as soon as the player has answered. Owns no
// nodes.
class AnswerFlow {
public:
    AnswerFlow(PlaySceneWidgets& sceneWidgets, PlaySceneState& sceneState);

    void resetForNextQuestion();
    void showPowerUps();
    void showOptions(const std::vector<YarvelOption>& options);
    void stopTimer();

    void handleAnswerResponseReceived(const YarvelAnswer& answer);
    void handleRoundResult(const YarvelRoundResultStruct& result);
    void handleTournamentRoundResult(const YarvelTournamentRoundResult& result);

    // Returns whether the player can miss another question without being removed from the table.
    bool canMissAnotherQuestion() const { return allowedMissesLeft_ > 0; }
    void sendOfflineAnswers() { offlineAnswers_.send(); }

private:
    static constexpr int kMaxMissedAnswers = 5;

    void applyOwnPlayerStatus();
    void optionPressed(std::size_t slot);
    void reportAdClick(const std::string& optionText);
    void continueRelearning();
    void disableOptionInput();

    void updateAnswerStatusEarly();
    void updateAnswerStatus(Verdict verdict);
    void updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result);
    void revealAnswer(QuestionStage nextStage, Verdict verdict, const std::string& correctAnswer);
    void slideOptionsOut();
    bool countMissedAnswerIfPlaying();

    void powerUpClicked(const std::string& name);
    void applyPowerUp(const std::string& name);
    void fiftyfiftyClicked();
    void secondChanceClicked();
    void publicPollClicked();

    PlaySceneWidgets& sceneWidgets_;
    PlaySceneState& sceneState_;

    int allowedMissesLeft_ = kMaxMissedAnswers;
    bool isAdClickReported_ = false;
    std::set<std::string> answeredPlayerIds_;  // in the current question
    OfflineAnswers offlineAnswers_;
};
