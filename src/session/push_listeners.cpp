/*
 * Connects the pushes from the server with the game's code that handles them. StartPushListeners()
 * names the pairs, and Starter creates a listener for each pair, gives it a callback and starts
 * it. When a push arrives, its record goes through the callback to a method of GameHandlers. The
 * Tell functions stand in between where a record has to be converted, changed or filtered first.
 */
#include "session/push_listeners.h"

#include <utility>

#include "protocol/account/account_pushes.h"
#include "protocol/account/admin_message_pushes.h"
#include "protocol/account/content_pushes.h"
#include "protocol/game/bid_pushes.h"
#include "protocol/game/question_pushes.h"
#include "protocol/game/result_pushes.h"
#include "protocol/game/table_pushes.h"
#include "protocol/game/tournament_pushes.h"
#include "protocol/social/challenge_pushes.h"
#include "protocol/store/inventory_pushes.h"
#include "protocol/store/store_pushes.h"

using namespace game_tasks;

namespace {

// The type of the handler selects the overload of Start(), and Record is deduced from it, so a
// call names only the listener. The public overloads all end in the private one.
class Starter {
public:
    Starter(GameHandlers& game, const quobi::MainThreadLink& main_thread) : game_(game), main_thread_(main_thread) {}

    // The handler gets the record as the listener has read it, to keep or for the call.
    template <class Listener, class Subject, class Record>
    void Start(void (Subject::*handler)(std::unique_ptr<Record>)) const {
        // The lambda captures the handler, so it cannot convert to a plain function pointer, and
        // only the private overload fits.
        Start<Listener, Record>(
            [handler](GameHandlers& game, std::unique_ptr<Record> push) { (game.*handler)(std::move(push)); });
    }
    template <class Listener, class Subject, class Record>
    void Start(void (Subject::*handler)(const Record&)) const {
        // The record is destroyed when this lambda returns, so a handler that needs it longer has
        // to copy it.
        Start<Listener, Record>(
            [handler](GameHandlers& game, std::unique_ptr<Record> push) { (game.*handler)(*push); });
    }
    // Something is to be done with the record first.
    template <class Listener, class Record>
    void Start(void (*prepare)(GameHandlers&, std::unique_ptr<Record>)) const {
        // Without the explicit std::function, the pointer would select this same overload again,
        // and the function would call itself endlessly.
        Start<Listener, Record>(std::function(prepare));
    }

private:
    template <class Listener, class Record>
    void Start(std::function<void(GameHandlers&, std::unique_ptr<Record>)> deliver) const {
        auto* listener = new Listener;  // its runner deletes it
        // Captures the GameHandlers object itself and not the Starter, which is gone once
        // StartPushListeners() returns. The callback is set before Start(), so that the first push
        // already finds it.
        listener->callback = main_thread_.guard([&game = game_, deliver = std::move(deliver)](
                                                    std::unique_ptr<Record> push) { deliver(game, std::move(push)); });
        listener->Start();
    }

    GameHandlers& game_;
    const quobi::MainThreadLink& main_thread_;
};

void TellAdminMessage(GameHandlers& game, std::unique_ptr<YarvelAdminMessageInfo> push) {
    auto message = std::make_unique<YarvelAdminMessageStruct>();
    message->message = std::move(push->message);
    message->kind = std::move(push->type);
    message->url = std::move(push->url);
    message->notificationTimeout = push->notificationTimeout;
    // The push has this value beside its list of days, while the message groups both in
    // loyaltyBonus. Each pair of the list becomes one entry in the same order, and an empty list
    // adds none.
    message->loyaltyBonus.today = push->today;
    for (const auto& [day, amount] : push->loyaltyBonus) message->loyaltyBonus.days.push_back({day, amount});
    message->alerts = std::move(push->alerts);
    game.OnAdminMessageReceived(std::move(message));
}

void TellNewPlayer(GameHandlers& game, std::unique_ptr<YarvelPlayerStruct> push) {
    auto player = std::make_unique<CPPPlayerInfo>(PlayerInfoOf(*push));
    // Set after the conversion, so that it replaces whatever PlayerInfoOf() has put there. The
    // value is text, not a bool.
    player->watching = "false";
    game.OnNewPlayerJoined(std::move(player));
}

// Only a table's whole state tells what the player has answered already.
void TellQuestion(GameHandlers& game, std::unique_ptr<YarvelQuestion> push) {
    // This must happen before the move below, which leaves `push` null.
    push->previousAnswer.clear();
    game.OnQuestionReceived(std::move(push));
}

void TellQuestionList(GameHandlers& game, std::unique_ptr<YarvelQuestionListStruct> push) {
    // The loop needs the reference: with copies, the list passed to the game would still contain
    // the answers.
    for (YarvelQuestion& question : push->questions) question.previousAnswer.clear();
    game.OnQuestionListRecieved(std::move(push));
}

void TellTableUpdate(GameHandlers& game, std::unique_ptr<YarvelTableUpdate> push) {
    // An update without `kill` ends here, and the game is not told about it.
    if (push->kill) game.OnTableUpdateReceived(*push);
}

}  // namespace

// Each call creates a new set of listeners and keeps no pointer to them, so they cannot be stopped
// from here. The callbacks refer to `game`, which must therefore exist for as long as one of them
// can still reach it.
void StartPushListeners(GameHandlers& game, const quobi::MainThreadLink& main_thread) {
    const Starter starter(game, main_thread);
    starter.Start<YarvelAdminMessageListenerTask>(&TellAdminMessage);
    starter.Start<ContentDownloadListenerTask>(&GameHandlers::OnContentDownloadReceived);
    starter.Start<PlayerUpdateMoneyListenerTask>(&GameHandlers::OnPlayerUpdateMoneyReceived);
    starter.Start<TableInformationListenerTask>(&GameHandlers::OnTableInformationReceived);
    starter.Start<ProductIdUrlListenenerTask>(&GameHandlers::OnProductIdUrlListReceived);
    starter.Start<YarvelNewPlayerJoinedListenerTask>(&TellNewPlayer);
    starter.Start<QuestionListenerTask>(&TellQuestion);
    starter.Start<QuestionListListenerTask>(&TellQuestionList);
    starter.Start<AchievementListener>(&GameHandlers::OnAchievementUnlocked);
    starter.Start<PaywallReceivedListenerTask>(&GameHandlers::showPaywallPopUp);
    starter.Start<RelearningGameplayPopupListenerTask>(&GameHandlers::showRelearningPopUp);
    starter.Start<TournamentRoundResultListenerTask>(&GameHandlers::OnTournamentRoundResultReceived);
    starter.Start<GameInfoListenerTask>(&GameHandlers::OnGameInfoReceived);
    starter.Start<AnswerListenerTask>(&GameHandlers::OnAnswerResponseReceived);
    starter.Start<PowerUpListenerTask>(&GameHandlers::onPowerUpListRecieved);
    starter.Start<TournamentImageQuestionsUrlsPrefetchTask>(&GameHandlers::preDownloadTournamentQuestionImages);
    starter.Start<RoundResultListenerTask>(&GameHandlers::OnRoundResultReceived);
    starter.Start<GameResultsListenerTask>(&GameHandlers::OnGameResultReceived);
    starter.Start<BiddingCategoriesListenerTask>(&GameHandlers::OnBiddingCategoriesReceived);
    starter.Start<YarvelBidReceivedListenerTask>(&GameHandlers::OnBidResponseReceived);
    starter.Start<YarvelFinalCategoriesListenerTask>(&GameHandlers::OnFinalCategoriesReceived);
    starter.Start<SeatUpdateListenerTask>(&GameHandlers::OnLeaveTableReceived);
    // Naming OnTableUpdateReceived directly would also pass on the updates that TellTableUpdate()
    // drops.
    starter.Start<TableUpdateListenerTask>(&TellTableUpdate);
    starter.Start<QuestionURLListenerTask>(&GameHandlers::onQuestionURLReceieved);
    starter.Start<GameChallengeListenerTask>(&GameHandlers::onGameChallengeReceived);
    starter.Start<InvitationReplyListenerTask>(&GameHandlers::onInvitationResponseReceived);
    starter.Start<PartyConfigListenerTask>(&GameHandlers::onPartyConfigReceived);
    starter.Start<PartyStartTimeListenerTask>(&GameHandlers::onPartyStartTimeReceived);
    starter.Start<PlayerActivatedListenerTask>(&GameHandlers::onPlayerActivated);
    starter.Start<EnergyInventoryListenerTask>(&GameHandlers::onEnergyInventoryReceived);
    starter.Start<PowerUpInventoryListenerTask>(&GameHandlers::onPowerUPInventoryReceived);
    starter.Start<AskForUserExistencenceListenerTask>(&GameHandlers::onMigrationInfoReceived);
    starter.Start<RegisteredTournamentListenerTask>(&GameHandlers::onPaidTournamentInfoReceived);
    starter.Start<AccountDeleteRequestedListenerTask>(&GameHandlers::onAccountDeleteRequested);
}
