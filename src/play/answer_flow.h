#pragma once

#include <set>
#include <string>
#include <vector>

#include "play/play_parts.h"
#include "protocol/game/answers.h"
#include "table/table_payload.h"

// From the moment the options are up to the moment they slide out: the press, the power-ups, the end of the time, and
// the reveal, which comes early from the game's own knowledge or with the round's result. It owns no nodes.
class AnswerFlow {
public:
    AnswerFlow(PlayParts& parts, const PlayStatus& status);

    void beginQuestion();
    void offerPowerUps();
    void showOptions(const std::vector<YarvelOption>& options);
    void stopTimer();
    // After a resynchronisation, or once a later question is answered, no result will come for what was revealed early.
    void forgetEarlyReveal() { earlyAnswerStatusShown_ = false; }
    void endGame() { playerIsYarvel_ = false; }

    void handleAnswerResponseReceived(const YarvelAnswer& answer);
    void handleRoundResult(const YarvelRoundResults& rows);
    void handleTournamentRoundResult(const YarvelTournamentRoundResult& result);

    // Whether the player may let another question pass without being sent from the table.
    bool hasMissesLeft() const { return kickOutCountdown_ > 0; }
    // Every answer since the last time, in case one was lost with the line.
    void sendOfflineAnswers();

private:
    static constexpr int kKickOutCounter = 5;

    bool isInTheGame() const;
    bool mayUsePowerUps() const;
    void optionPressed(std::size_t slot);
    void recordPress(const std::string& text);
    void reportAdClick(const std::string& text);
    void continueRelearning();
    void disableOptionInput();

    void updateAnswerStatusEarly();
    void updateAnswerStatus(Verdict verdict);
    void updateTournamentAnswerStatus(const YarvelTournamentRoundResult& result);
    void reveal(Verdict verdict, const std::string& correctAnswer);
    bool countMiss();

    void powerUpClicked(const std::string& name);
    void applyPowerUp(const std::string& name);
    void fiftyfiftyClicked();
    void secondChanceClicked();
    void publicPollClicked();

    PlayParts& parts_;
    const PlayStatus& status_;

    int kickOutCountdown_ = kKickOutCounter;
    bool earlyAnswerStatusShown_ = false;
    bool notAnswered_ = false;  // of the reveal under way
    bool playerIsYarvel_ = false;
    bool secondChanceActive_ = false;
    bool adCoverShown_ = false;
    std::set<std::string> answerResponseState_;  // who has answered the open question
    std::vector<std::string> earlyPowerUps_;     // tapped before the options were up
    std::vector<YarvelSelectAnswerInfoStruct> offlineAnswers_;
};
