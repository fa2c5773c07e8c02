#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "controller/play/question_queue.h"
#include "controller/role.h"
#include "protocol/game/bids.h"
#include "protocol/game/results.h"

namespace roles {

class Navigation;
class SeatManager;
class Wallet;

// Passes bids, questions, answers and results between the server, the scenes and the model of the current table. The
// server can send questions in advance as lists, so that a game can continue without a connection. A timer or the play
// scene then decides when the next question follows. Main thread only.
class Questions : private Role {
public:
    Questions(const CommonRoles& commonRoles, Navigation& navigation, SeatManager& seatManager, Wallet& wallet)
        : Role(commonRoles), navigation_(navigation), seatManager_(seatManager), wallet_(wallet) {}

    // Called by the scenes. These functions do nothing without a table.
    void sendBid(const std::vector<YarvelCategoryBids>& bids, bool userTriggered);
    void selectAnswer(const std::string& answer, const std::string& questionId);
    void stopResendingAnswer();  // call this when the player may choose another answer
    void feedNextQuestionInQueue();
    void erasefromQuestionQueue(const std::string&) {}  // does nothing: a question leaves the queue before it is shown

private:
    friend class SessionRelay;  // calls the private event handlers
    void OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer);
    void OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid);
    void OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories);
    // Handles a list of questions. Servers send such lists in tournaments and relearning games, and some servers also
    // in public games. A list replaces the earlier questions or adds further ones.
    void OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list);
    void OnQuestionReceived(std::unique_ptr<YarvelQuestion> question);
    void OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer);
    void OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result);
    void OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result);
    void OnGameResultReceived(std::unique_ptr<YarvelGameResult> result);

    friend class TableEvents;
    void resetQuestionFlow();  // called before the description of a table replaces the model

    static constexpr double kDefaultQuestionIntervalSeconds = 25;

    void enqueueQuestions(YarvelQuestionListStruct list);
    void questionUpdater();
    // Supplies a question every `intervalSeconds`. The first one follows one interval after the current question has
    // opened. `openingTimeSeconds` is the time of the server's clock at which it opened, or nullopt if it opens now.
    void startQuestionTimer(double intervalSeconds, std::optional<double> openingTimeSeconds = std::nullopt);

    Navigation& navigation_;
    SeatManager& seatManager_;
    Wallet& wallet_;
    QuestionQueue questionQueue_;
    double questionIntervalSeconds_ = kDefaultQuestionIntervalSeconds;
    // Whether the timer has already supplied a question. If so, the next list with further questions does not supply
    // one at once.
    bool hasTimerSuppliedQuestion_ = false;
    // True if the latest description of the table arrived without a request for a new seat, for example because the
    // player has logged in again during a game.
    bool hasReturnedToTable_ = false;
};

}  // namespace roles
