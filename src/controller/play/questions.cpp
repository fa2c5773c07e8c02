#include "controller/play/questions.h"

#include <algorithm>
#include <iterator>
#include <span>

#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "table/bare_jid.h"
#include "table/yarvel_game.h"
#include "talk/clock.h"

namespace roles {
namespace {

using Event = IncomingNetworkEvent::Type;

constexpr char kQuestionTimer[] = "questionUpdater";
constexpr float kClockCheckInterval = 0.1f;  // seconds between two checks of the clock
constexpr double kSecondsBeforeSurvey = 8;

// Passes a record from the server to the model. Drops records from other tables, and all records while there is no
// table.
template <class Record>
void forwardToModel(YarvelGame* game, Event type, std::unique_ptr<Record> record) {
    if (!game || !isSameBareJid(game->getTableId(), record->sender)) return;
    game->insertOnIncomingNetworkEvent({type, std::move(record)});
}

IncomingNetworkEvent makeQuestionEvent(YarvelQuestion question) {
    return {Event::Question, std::make_shared<YarvelQuestion>(std::move(question))};
}

// Sorts the questions by their numbers. Questions without a number, such as a survey at the end, keep their positions.
void sortByNumber(std::span<YarvelQuestion> questions) {
    const auto hasNumber = [](const YarvelQuestion& question) { return question.questionNumber > 0; };
    std::vector<YarvelQuestion> sorted;
    std::ranges::copy_if(questions, std::back_inserter(sorted), hasNumber);
    std::ranges::stable_sort(sorted, {}, &YarvelQuestion::questionNumber);
    auto next = sorted.begin();
    for (YarvelQuestion& question : questions) {
        if (hasNumber(question)) question = std::move(*next++);
    }
}

// Returns the server time at which the question opens. Returns nullopt if the question has no deadline.
std::optional<double> openingTimeOf(const YarvelQuestion& question) {
    if (question.answerDeadlineUtc == 0) return std::nullopt;
    return static_cast<double>(question.answerDeadlineUtc - question.timeout);
}

}  // namespace

void Questions::sendBid(const std::vector<YarvelCategoryBids>& bids, bool userTriggered) {
    if (YarvelGame* game = model()) game->sendBid(bids, userTriggered);
}

void Questions::selectAnswer(const std::string& answer, const std::string& questionId) {
    if (YarvelGame* game = model()) game->selectAnswer(answer, questionId);
}

void Questions::stopResendingAnswer() {
    if (YarvelGame* game = model()) game->stopResendingAnswer();
}

void Questions::OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer) {
    forwardToModel(model(), Event::BiddingCategories, std::move(offer));
}

void Questions::OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid) {
    forwardToModel(model(), Event::BidReceived, std::move(bid));
}

void Questions::OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories) {
    // The player has also paid if the game has not returned to the table yet, for example after a restart.
    if (!model() && seatState().hasSeatAt(categories->sender)) wallet_.OnStakesCollected(categories->money);
    forwardToModel(model(), Event::FinalCategories, std::move(categories));
}

void Questions::OnQuestionReceived(std::unique_ptr<YarvelQuestion> question) {
    // Removes the player's previous answer, so that the play scene does not mark it.
    question->previousAnswer.clear();
    forwardToModel(model(), Event::Question, std::move(question));
}

void Questions::OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer) {
    forwardToModel(model(), Event::Answer, std::move(answer));
}

void Questions::OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list) {
    if (list->questions.empty()) return;
    const bool isFreshList = list->replacesEarlierQuestions;
    if (const std::string& sender = list->questions.front().sender; !table_.isCurrentTable(sender)) {
        // This list may be the first message from a tournament.
        if (isFreshList) seatManager_.checkForSeatAt(sender);
        return;
    }
    YarvelGame& game = *model();
    const bool isSelfPaced = game.getTableType() == game_type::kRelearning;
    // The open question comes first, even if the other questions belong to the next game and have smaller numbers.
    const bool startsWithOpenQuestion = list->questions.front().id == game.question().questionId;
    sortByNumber(std::span(list->questions).subspan(startsWithOpenQuestion ? 1 : 0));
    enqueueQuestions(std::move(*list));

    if (!isFreshList) {
        if (!hasTimerSuppliedQuestion_ && !isSelfPaced) feedNextQuestionInQueue();
        hasTimerSuppliedQuestion_ = false;
        return;
    }
    if (hasReturnedToTable_ && game.hasJoinedRunningGame() && !questionQueue_.startsWithFirstQuestion() &&
        questionQueue_.startsWith(game.question().questionId)) {
        // The player has already received the open question with the table's description.
        questionQueue_.popFirstQuestion();
        hasTimerSuppliedQuestion_ = false;
        if (!questionQueue_.startsWithFirstQuestion()) return;
    }
    timers_.stop(kQuestionTimer);
    YarvelQuestion firstQuestion = questionQueue_.popFirstQuestion();
    if (!isSelfPaced) startQuestionTimer(questionIntervalSeconds_, openingTimeOf(firstQuestion));
    game.insertOnIncomingNetworkEvent(makeQuestionEvent(std::move(firstQuestion)));
}

void Questions::enqueueQuestions(YarvelQuestionListStruct list) {
    if (list.replacesEarlierQuestions) questionQueue_.clear();
    if (list.questionIntervalSeconds >= 1) questionIntervalSeconds_ = static_cast<double>(list.questionIntervalSeconds);

    const std::string& type = table_.getGameType();
    if (list.replacesEarlierQuestions || type == game_type::kTournament || type == game_type::kRelearning) {
        questionQueue_.append(std::move(list.questions));
    } else {
        questionQueue_.insertBeforeLast(std::move(list.questions));
    }
}

void Questions::feedNextQuestionInQueue() {
    YarvelGame* game = model();
    if (!game) return;  // the play scene can run for a while after the table's model was removed
    if (questionQueue_.empty()) {
        if (screen_.runningPlay()) navigation_.showBlockingNetworkPopup();
        return;
    }
    questionQueue_.skipToSurvey(config_.exactServerTimeSeconds());
    questionQueue_.subtractSavedTimeFromDeadlines();
    startQuestionTimer(questionIntervalSeconds_);
    game->addOnIncomingNetworkEvent(makeQuestionEvent(questionQueue_.popFirstQuestion()));
}

void Questions::questionUpdater() {
    YarvelGame* game = model();
    if (questionQueue_.hasOnlyExtraQuestion()) questionQueue_.clear();
    if (!game || questionQueue_.empty()) return timers_.stop(kQuestionTimer);
    questionQueue_.skipToSurvey(config_.exactServerTimeSeconds());
    hasTimerSuppliedQuestion_ = true;
    game->insertOnIncomingNetworkEvent(makeQuestionEvent(questionQueue_.popFirstQuestion()));
}

// Reads the time from clocks instead of adding up the frame times, because their sum falls behind on a slow phone.
void Questions::startQuestionTimer(double intervalSeconds, std::optional<double> openingTimeSeconds) {
    const auto secondsSinceOpening = [this, openingTimeSeconds, startTimeMs = talk_base::Time()] {
        const double secondsSinceStart = static_cast<double>(talk_base::Time() - startTimeMs) / 1000;
        // Until the server has sent its time, the current time may be wrong by minutes. The timer would then skip
        // questions, or ask them too late.
        if (!openingTimeSeconds || !config_.isServerTimeKnown()) return secondsSinceStart;
        // A question that arrives before its opening time is shown at once, so its interval begins with the timer.
        return std::max(secondsSinceStart, config_.exactServerTimeSeconds() - *openingTimeSeconds);
    };
    timers_.runEvery(
        kQuestionTimer, kClockCheckInterval,
        [this, secondsSinceOpening, intervalSeconds, nextQuestionSeconds = intervalSeconds]() mutable {
            const double now = secondsSinceOpening();
            if (now < nextQuestionSeconds) return;
            for (nextQuestionSeconds += intervalSeconds; now >= nextQuestionSeconds && !questionQueue_.empty();
                 nextQuestionSeconds += intervalSeconds) {
                questionQueue_.popFirstQuestion();  // its time is over, and the next question is already open
            }
            questionUpdater();
        });
}

void Questions::OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result) {
    if (result->players.empty() || !table_.isCurrentTable(result->players.front().sender)) return;
    questionQueue_.applyRoundResult(result->timeSavedMs / 1000, result->surveyNext == "true");
    model()->insertOnIncomingNetworkEvent({Event::RoundResult, std::move(result)});
    if (questionQueue_.isSurveyNext()) startQuestionTimer(kSecondsBeforeSurvey);
}

void Questions::OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result) {
    if (YarvelGame* game = model()) {
        game->insertOnIncomingNetworkEvent({Event::TournamentRoundResult, std::move(result)});
    }
}

void Questions::OnGameResultReceived(std::unique_ptr<YarvelGameResult> result) {
    forwardToModel(model(), Event::GameResult, std::move(result));
    hasTimerSuppliedQuestion_ = false;
    timers_.stop(kQuestionTimer);
}

void Questions::resetQuestionFlow() {
    timers_.stop(kQuestionTimer);
    questionQueue_ = {};
    hasTimerSuppliedQuestion_ = false;
    questionIntervalSeconds_ = kDefaultQuestionIntervalSeconds;
    hasReturnedToTable_ = !seatState().requestedSeat;
}

}  // namespace roles
