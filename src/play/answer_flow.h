#pragma once

#include <set>
#include <string>
#include <vector>

#include "play/offline_answers.h"
#include "play/play_parts.h"

// From the moment the options are up to the moment they slide out: the press, the power-ups, the end of the time, and
// the reveal, which comes early from the game's own knowledge or with the round's result. It owns no nodes.
class AnswerFlow {
public:
    AnswerFlow(PlayParts& parts, PlayStatus& status);

    void beginQuestion();
    void offerPowerUps();
    void showOptions(const std::vector<YarvelOption>& options);
    void stopTimer();

    void handleAnswerResponseReceived(const YarvelAnswer& answer);
    void handleRoundResult(const YarvelRoundResultStruct& result);
    void handleTournamentRoundResult(const YarvelTournamentRoundResult& result);

    // Whether the player may let another question pass without being sent from the table.
    bool hasMissesLeft() const { return kickOutCountdown_ > 0; }
    void sendOfflineAnswers() { offlineAnswers_.send(); }

private:
    static constexpr int kKickOutCounter = 5;

    void followStanding();
    void optionPressed(std::size_t slot);
    void reportAdClick(const std::string& text);
    void continueRelearning();
    void disableOptionInput();

    void updateAnswerStatusEarly();
    void updateAnswerStatus(Verdict verdict);
    void updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result);
    void reveal(QuestionStage next, Verdict verdict, const std::string& correctAnswer);
    void slideOut();
    bool countMiss();

    void powerUpClicked(const std::string& name);
    void applyPowerUp(const std::string& name);
    void fiftyfiftyClicked();
    void secondChanceClicked();
    void publicPollClicked();

    PlayParts& parts_;
    PlayStatus& status_;

    int kickOutCountdown_ = kKickOutCounter;
    bool adCoverShown_ = false;
    std::set<std::string> answerResponseState_;  // who has answered the open question
    OfflineAnswers offlineAnswers_;
};
