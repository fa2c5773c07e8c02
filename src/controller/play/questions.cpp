#include "controller/play/questions.h"

#include <algorithm>

#include "controller/flow/navigation.h"
#include "controller/role_body.h"
#include "table/same_address.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using Event = IncomingNetworkEvent::Type;

constexpr char kUpdater[] = "questionUpdater";
constexpr float kGlanceSeconds = 0.1f;  // seconds between two checks of the clock
constexpr double kSecondsBeforeSurvey = 8;

// Passes a record from the server to the model. Drops records from other tables, and all records while there is no
// table.
template <class Record>
void tellModel(YarvelGame* game, Event type, std::unique_ptr<Record> record) {
    if (!game || !sameAddress(game->getTableId(), record->sender)) return;
    game->insertOnIncomingNetworkEvent({type, std::move(record)});
}

IncomingNetworkEvent eventOf(YarvelQuestion question) {
    return {Event::Question, std::make_shared<YarvelQuestion>(std::move(question))};
}

// Returns the server time at which the question opened. Returns `now` if the question has no deadline or opens later.
double openingOf(const YarvelQuestion& question, double now) {
    return question.utcTimeout == 0 ? now : std::min(static_cast<double>(question.utcTimeout - question.timeout), now);
}

}  // namespace

void Questions::sendBid(const std::vector<YarvelCategoryBids>& bids, bool userTriggered) {
    if (YarvelGame* game = model()) game->sendBid(bids, userTriggered);
}

void Questions::selectAnswer(const std::string& answer, const std::string& questionId) {
    if (YarvelGame* game = model()) game->selectAnswer(answer, questionId);
}

void Questions::takeAnswerBack() {
    if (YarvelGame* game = model()) game->takeAnswerBack();
}

void Questions::OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer) {
    tellModel(model(), Event::BiddingCategories, std::move(offer));
}

void Questions::OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid) {
    tellModel(model(), Event::BidReceived, std::move(bid));
}

void Questions::OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories) {
    tellModel(model(), Event::FinalCategories, std::move(categories));
}

void Questions::OnQuestionReceived(std::unique_ptr<YarvelQuestion> question) {
    // Removes the player's previous answer, because the game shows it only for a question in a table's description.
    question->previousAnswer.clear();
    tellModel(model(), Event::Question, std::move(question));
}

void Questions::OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer) {
    tellModel(model(), Event::Answer, std::move(answer));
}

void Questions::OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list) {
    if (list->questions.empty() || !table_.isCurrentTable(list->questions.front().sender)) return;
    YarvelGame& game = *model();
    const bool atOwnPace = game.getTableType() == game_type::kRelearning;
    const bool fresh = list->freshList;
    enqueue(std::move(*list));

    if (!fresh) {
        if (!questionFed_ && !atOwnPace) feedNextQuestionInQueue();
        questionFed_ = false;
        return;
    }
    if (game.isResumed() && !questionQueue_.beginsAGame()) {
        // The player has returned to the game, and has already received the open question with the table's description.
        questionQueue_.takeFront();
        questionFed_ = false;
        return;
    }
    timers_.stop(kUpdater);
    YarvelQuestion first = questionQueue_.takeFront();
    if (!atOwnPace) {
        const double openingTime = openingOf(first, config_.serverTime());
        startUpdater(openingTime, questionUpdateInterval_);
    }
    game.insertOnIncomingNetworkEvent(eventOf(std::move(first)));
}

void Questions::enqueue(YarvelQuestionListStruct list) {
    if (list.freshList) questionQueue_.clear();
    if (list.scheduledQuestionTime >= 1) questionUpdateInterval_ = static_cast<double>(list.scheduledQuestionTime);

    const std::string& type = table_.getGameType();
    if (list.freshList || type == game_type::kTournament || type == game_type::kRelearning) {
        questionQueue_.append(std::move(list.questions));
    } else {
        questionQueue_.addBeforeLast(std::move(list.questions));
    }
}

void Questions::feedNextQuestionInQueue() {
    YarvelGame* game = model();
    if (!game) return;  // the play scene runs for one more second after its table has closed
    if (questionQueue_.empty()) {
        if (screen_.runningPlay()) navigation_.showBlockingNetworkPopup();
        return;
    }
    const double now = config_.serverTime();
    questionQueue_.skipToSurvey(now);
    questionQueue_.subtractSavedTime();
    startUpdater(now, questionUpdateInterval_);
    game->addOnIncomingNetworkEvent(eventOf(questionQueue_.takeFront()));
}

void Questions::questionUpdater() {
    YarvelGame* game = model();
    if (questionQueue_.holdsOnlyAnExtra()) questionQueue_.clear();
    if (!game || questionQueue_.empty()) return timers_.stop(kUpdater);
    questionQueue_.skipToSurvey(config_.serverTime());
    questionFed_ = true;
    game->insertOnIncomingNetworkEvent(eventOf(questionQueue_.takeFront()));
}

// Uses the server's clock instead of the frame time, because the frame time falls behind on a slow phone.
void Questions::startUpdater(double since, double interval) {
    timers_.every(kUpdater, kGlanceSeconds, [this, due = since + interval, interval]() mutable {
        const double now = config_.serverTime();
        if (now < due) return;
        for (due += interval; now >= due && !questionQueue_.empty(); due += interval) {
            questionQueue_.takeFront();  // its time is over, and the next question is already open
        }
        questionUpdater();
    });
}

void Questions::OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result) {
    if (result->players.empty() || !table_.isCurrentTable(result->players.front().sender)) return;
    questionQueue_.noteRound(result->timeSaved / 1000, result->surveyNext == "true");
    model()->insertOnIncomingNetworkEvent({Event::RoundResult, std::move(result)});
    if (questionQueue_.surveyNext()) startUpdater(config_.serverTime(), kSecondsBeforeSurvey);
}

void Questions::OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result) {
    if (YarvelGame* game = model()) {
        game->insertOnIncomingNetworkEvent({Event::TournamentRoundResult, std::move(result)});
    }
}

void Questions::OnGameResultReceived(std::unique_ptr<YarvelGameResult> result) {
    tellModel(model(), Event::GameResult, std::move(result));
    questionFed_ = false;
    timers_.stop(kUpdater);
}

void Questions::resetQuestionFlow() {
    timers_.stop(kUpdater);
    questionQueue_ = {};
    questionFed_ = false;
    questionUpdateInterval_ = kUsualInterval;
}

}  // namespace roles
