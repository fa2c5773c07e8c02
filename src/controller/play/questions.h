#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controller/play/question_queue.h"
#include "controller/role.h"
#include "protocol/game/bids.h"
#include "protocol/game/results.h"

namespace roles {

class Navigation;

// The game at the current table: bids, questions, answers and results pass through here to and from its model.
// Questions come ahead in lists, so that a game goes on without a line; the play scene asks for the next one, and a
// timer gives it when the scene does not. Main thread only.
class Questions : private Role {
public:
    Questions(const Basics& basics, Navigation& navigation) : Role(basics), navigation_(navigation) {}

    // For the scenes. Without a table they do nothing.
    void sendBid(const std::vector<YarvelCategoryBids>& bids, bool userTriggered);
    void selectAnswer(const std::string& answer, const std::string& questionId);
    void takeAnswerBack();  // before another one
    void feedNextQuestionInQueue();
    void erasefromQuestionQueue(const std::string&) {}  // a question has left the queue before it is shown

private:
    friend class SessionRelay;  // the session's news
    void OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer);
    void OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid);
    void OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories);
    void OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list);
    void OnQuestionReceived(std::unique_ptr<YarvelQuestion> question);
    void OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer);
    void OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result);
    void OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result);
    void OnGameResultReceived(std::unique_ptr<YarvelGameResult> result);

    friend class TableEvents;
    void resetQuestionFlow();  // for a new table

    static constexpr double kUsualInterval = 25;

    void enqueue(YarvelQuestionListStruct list);
    void questionUpdater();
    // In seconds of the server's time, by which the deadlines go.
    void startUpdater(double since, double interval);

    Navigation& navigation_;
    QuestionQueue questionQueue_;
    double questionUpdateInterval_ = kUsualInterval;  // seconds
    bool questionFed_ = false;                        // by the timer, since the last list
};

}  // namespace roles
