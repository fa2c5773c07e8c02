#include "controller/session_relay.h"

#include <functional>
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
#include "session/main_app.h"

using namespace game_tasks;

namespace roles {

SessionRelay::SessionRelay(GameController& game, CMainApp& app) : plan_(*game.plan_) {
    hearSession(app);
    hearPushes(app.GetJabber().pushes());
}

void SessionRelay::hearSession(CMainApp& app) {
    const auto on = [this](auto& signal, auto& role, auto operation) {
        signal.connect(this, std::bind_front(operation, &role));
    };
    CJabber& session = app.GetJabber();
    on(session.SignalStateChange, plan_.connection, &Connection::OnStateChange);
    on(session.SignalLoggedIn, plan_.connection, &Connection::OnLoggedIn);
    on(session.SignalLoggedOut, plan_.connection, &Connection::OnLoggedOut);
    on(session.SignalPacketReceiptFailed, plan_.connection, &Connection::onPacketReciptFailed);
    on(session.SignalMaintenance, plan_.connection, &Connection::OnCheckForMaintenance);
    on(app.SignalLoggingOut, plan_.connection, &Connection::OnLoggingOut);
    on(app.account().SignalChanged, plan_.me, &OwnPlayer::OnAccountChanged);

    on(session.SignalMessageReceived, plan_.chat, &Chat::OnMessageReceived);
    session.SignalFriendsList.connect(this,
                                      [this](const auto& friends, bool) { plan_.friends.UpdateFriendsList(friends); });
    session.SignalVcardInfo.connect(this, [this](const auto& card) { plan_.profiles.OnVcardInfoSuccess(*card); });

    Purchases& purchases = session.purchases();
    purchases.SignalProductList.connect(this, [this](const auto& list) { plan_.store.OnGetProductListSuccess(*list); });
    on(purchases.SignalPurchaseSuccess, plan_.store, &Store::OnPurchaseSuccess);
    on(purchases.SignalPurchaseError, plan_.store, &Store::OnPurchaseError);
}

// Connects every push with the role that handles it. Each push from a table contains the table's id, so that the role
// can ignore other tables.
void SessionRelay::hearPushes(PushTable& pushes) const {
    // Pushes about the table and its game.
    pushes.on<TableInformationListenerTask>(plan_.tableEvents, &TableEvents::OnTableInformationReceived);
    pushes.on<TableUpdateListenerTask>(plan_.tableEvents, &TableEvents::OnTableUpdateReceived);
    pushes.on<YarvelNewPlayerJoinedListenerTask>(plan_.tableEvents, &TableEvents::OnNewPlayerJoined);
    pushes.on<SeatUpdateListenerTask>(plan_.tableEvents, &TableEvents::OnLeaveTableReceived);
    pushes.on<GameInfoListenerTask>(plan_.tableEvents, &TableEvents::OnGameInfoReceived);
    pushes.on<BiddingCategoriesListenerTask>(plan_.questions, &Questions::OnBiddingCategoriesReceived);
    pushes.on<YarvelBidReceivedListenerTask>(plan_.questions, &Questions::OnBidResponseReceived);
    pushes.on<YarvelFinalCategoriesListenerTask>(plan_.questions, &Questions::OnFinalCategoriesReceived);
    pushes.on<QuestionListenerTask>(plan_.questions, &Questions::OnQuestionReceived);
    pushes.on<QuestionListListenerTask>(plan_.questions, &Questions::OnQuestionListRecieved);
    pushes.on<AnswerListenerTask>(plan_.questions, &Questions::OnAnswerResponseReceived);
    pushes.on<RoundResultListenerTask>(plan_.questions, &Questions::OnRoundResultReceived);
    pushes.on<TournamentRoundResultListenerTask>(plan_.questions, &Questions::OnTournamentRoundResultReceived);
    pushes.on<GameResultsListenerTask>(plan_.questions, &Questions::OnGameResultReceived);
    pushes.on<RelearningGameplayPopupListenerTask>(plan_.store, &Store::showRelearningPopUp);
    pushes.on<QuestionURLListenerTask>(plan_.questionMedia, &QuestionMedia::onQuestionURLReceieved);
    pushes.on<TournamentImageQuestionsUrlsPrefetchTask>(plan_.questionMedia,
                                                        &QuestionMedia::preDownloadTournamentQuestionImages);

    // Pushes about parties, invitations and tournaments.
    pushes.on<PartyConfigListenerTask>(plan_.party, &Party::onPartyConfigReceived);
    pushes.on<PartyStartTimeListenerTask>(plan_.party, &Party::onPartyStartTimeReceived);
    pushes.on<PlayerActivatedListenerTask>(plan_.party, &Party::onPlayerActivated);
    pushes.on<GameChallengeListenerTask>(plan_.invitations, &Invitations::onGameChallengeReceived);
    pushes.on<InvitationReplyListenerTask>(plan_.invitations, &Invitations::onInvitationResponseReceived);
    pushes.on<RegisteredTournamentListenerTask>(plan_.tournaments, &Tournaments::onPaidTournamentInfoReceived);
    pushes.on<ContentDownloadListenerTask>(plan_.tournamentContent, &TournamentContent::OnContentDownloadReceived);

    // Pushes about the player's account and possessions.
    pushes.on<AskForUserExistencenceListenerTask>(plan_.connection, &Connection::onMigrationInfoReceived);
    pushes.on<AccountDeleteRequestedListenerTask>(plan_.accountDeletion, &AccountDeletion::onAccountDeleteRequested);
    pushes.on<PlayerUpdateMoneyListenerTask>(plan_.wallet, &Wallet::OnPlayerUpdateMoneyReceived);
    pushes.on<EnergyInventoryListenerTask>(plan_.inventory, &Inventory::onEnergyInventoryReceived);
    pushes.on<PowerUpInventoryListenerTask>(plan_.inventory, &Inventory::onPowerUPInventoryReceived);
    pushes.on<PowerUpListenerTask>(plan_.inventory, &Inventory::onPowerUpListRecieved);
    pushes.on<AchievementListener>(plan_.achievements, &Achievements::OnAchievementUnlocked);
    pushes.on<ProductIdUrlListenenerTask>(plan_.store, &Store::OnProductIdUrlListReceived);
    pushes.on<PaywallReceivedListenerTask>(plan_.store, &Store::showPaywallPopUp);
    pushes.on<YarvelAdminMessageListenerTask>([this](std::unique_ptr<YarvelAdminMessageInfo> push) {
        plan_.adminMessages.OnAdminMessageReceived(AdminMessageOf(std::move(*push)));
    });
}

}  // namespace roles
