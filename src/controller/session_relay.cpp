/*
 * Routes events of the session and pushes of the server to the controller's roles. The constructor
 * makes all connections: first the signals, which call a role directly, then the pushes, whose
 * records arrive in a unique_ptr. A push either goes straight to its role or, if it was registered
 * through TablePushHandlers, passes through SeatManager as a function that can run later. The
 * connections refer to the roles without owning them, so the roles must exist as long as events
 * can arrive.
 */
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
namespace {

// Registers the handlers of pushes about the game at the player's own table, and of pushes that change the player's
// coins or power-ups. The description of a table may have to wait until the server has replied to the request for the
// seat. These pushes then wait, too. Otherwise they would be handled before the description, which would replace their
// newer values. All other pushes are connected with PushHandlers::on(), even if a table sends them.
class TablePushHandlers {
public:
    // Keeps references only. An instance is needed just during registration, because the handlers
    // that it installs refer to the SeatManager and not to this object.
    TablePushHandlers(PushHandlers& pushHandlers, SeatManager& seatManager)
        : pushHandlers_(pushHandlers), seatManager_(seatManager) {}

    // Registers the method in the usual way, then replaces the stored handler with one that wraps
    // it. For example, when a bid arrives during a seat request, the wrapper packs the bid and the
    // original handler into a function, and SeatManager decides when to call it.
    template <class Listener, class Role, class Method>
    void on(Role& role, Method method) {
        using Record = typename Listener::Record;
        // Must come first, so that there is a handler to wrap below.
        pushHandlers_.on<Listener>(role, method);
        // This must be a reference: the assignment below has to change the registered handler, not
        // a copy of it. The lookup is by record type, not by listener.
        PushHandlers::Handler<Record>& handler = pushHandlers_.HandlerFor<Record>();
        // `handler` is captured by value, which copies the original before the assignment
        // overwrites it. Captured by reference, the wrapper would call itself without end.
        // `seatManager` is captured by reference and must outlive the registration.
        handler = [&seatManager = seatManager_, handler](std::unique_ptr<Record> push) {
            std::string describedTableId;
            // Read before the record is moved away below. For every other record type the id stays
            // empty, which tells SeatManager that the push describes no table.
            if constexpr (std::is_same_v<Record, YarvelTableInfoStruct>) describedTableId = push->tableJid;
            // std::function can only store functions that can be copied.
            const auto sharedPush = std::make_shared<std::unique_ptr<Record>>(std::move(push));
            // The function owns the record until it runs, however often it is copied, since all
            // copies share one pointer. It may run only once: the call moves the record out, and a
            // second call would pass null.
            seatManager.handleTablePush([handler, sharedPush] { handler(std::move(*sharedPush)); }, describedTableId);
        };
    }

private:
    PushHandlers& pushHandlers_;
    SeatManager& seatManager_;
};

}  // namespace

// The roles must already exist, because the reference is bound here and both calls below use it.
SessionRelay::SessionRelay(GameController& game, CMainApp& app) : controllerRoles_(*game.controllerRoles_) {
    connectSessionEvents(app);
    connectPushes(app.GetJabber().push_handlers());
}

// Signals whose arguments fit the role's method are connected with the helper. The others need a
// lambda that drops an argument or dereferences a pointer.
void SessionRelay::connectSessionEvents(CMainApp& app) {
    const auto connect = [this](auto& signal, auto& role, auto handler) {
        // Binds the address of the role, not a copy, so that the handler changes the controller's
        // own role. Passing `this` ties the connection to the relay: has_slots disconnects it when
        // the relay is destroyed.
        signal.connect(this, std::bind_front(handler, &role));
    };
    CJabber& session = app.GetJabber();
    connect(session.SignalStateChange, controllerRoles_.sessionEvents, &SessionEvents::OnStateChange);
    connect(session.SignalLoggedIn, controllerRoles_.sessionEvents, &SessionEvents::OnLoggedIn);
    connect(session.SignalLoggedOut, controllerRoles_.sessionEvents, &SessionEvents::OnLoggedOut);
    connect(session.SignalPacketReceiptFailed, controllerRoles_.sessionEvents, &SessionEvents::onPacketReciptFailed);
    connect(session.SignalMaintenance, controllerRoles_.sessionEvents, &SessionEvents::OnCheckForMaintenance);
    connect(app.SignalLoggingOut, controllerRoles_.sessionEvents, &SessionEvents::OnLoggingOut);
    connect(app.account().SignalAccountChanged, controllerRoles_.me, &OwnPlayer::OnAccountChanged);

    // Chat messages come as a signal, so they do not wait for a pending seat request as the
    // table's pushes do.
    connect(session.SignalMessageReceived, controllerRoles_.chat, &Chat::OnMessageReceived);
    session.SignalFriendsList.connect(
        this, [this](const auto& friends, bool) { controllerRoles_.friends.UpdateFriendsList(friends); });
    // The role takes the card by reference, so the pointer from the signal must not be null. The
    // same holds for the product list below.
    session.SignalVcardInfo.connect(this,
                                    [this](const auto& card) { controllerRoles_.profiles.OnVcardInfoSuccess(*card); });

    Purchases& purchases = session.purchases();
    purchases.SignalProductList.connect(
        this, [this](const auto& list) { controllerRoles_.store.OnGetProductListSuccess(*list); });
    connect(purchases.SignalPurchaseSuccess, controllerRoles_.store, &Store::OnPurchaseSuccess);
    connect(purchases.SignalPurchaseError, controllerRoles_.store, &Store::OnPurchaseError);
}

// Connects the pushes that a role handles. Most pushes from a table contain the table's id, so that the role can ignore
// other tables.
void SessionRelay::connectPushes(PushHandlers& pushHandlers) const {
    // Pushes about the table and its game.
    TablePushHandlers tablePushes(pushHandlers, controllerRoles_.seatManager);
    // The handlers from here on share one SeatManager, so a later push about the game cannot
    // bypass a description that is still waiting.
    tablePushes.on<TableInformationListenerTask>(controllerRoles_.tableEvents,
                                                 &TableEvents::OnTableInformationReceived);
    tablePushes.on<TableUpdateListenerTask>(controllerRoles_.tableEvents, &TableEvents::OnTableUpdateReceived);
    tablePushes.on<YarvelNewPlayerJoinedListenerTask>(controllerRoles_.tableEvents, &TableEvents::OnNewPlayerJoined);
    tablePushes.on<SeatUpdateListenerTask>(controllerRoles_.tableEvents, &TableEvents::OnLeaveTableReceived);
    tablePushes.on<GameInfoListenerTask>(controllerRoles_.tableEvents, &TableEvents::OnGameInfoReceived);
    tablePushes.on<BiddingCategoriesListenerTask>(controllerRoles_.questions, &Questions::OnBiddingCategoriesReceived);
    tablePushes.on<YarvelBidReceivedListenerTask>(controllerRoles_.questions, &Questions::OnBidResponseReceived);
    tablePushes.on<YarvelFinalCategoriesListenerTask>(controllerRoles_.questions,
                                                      &Questions::OnFinalCategoriesReceived);
    tablePushes.on<QuestionListenerTask>(controllerRoles_.questions, &Questions::OnQuestionReceived);
    tablePushes.on<QuestionListListenerTask>(controllerRoles_.questions, &Questions::OnQuestionListRecieved);
    tablePushes.on<AnswerListenerTask>(controllerRoles_.questions, &Questions::OnAnswerResponseReceived);
    tablePushes.on<RoundResultListenerTask>(controllerRoles_.questions, &Questions::OnRoundResultReceived);
    tablePushes.on<TournamentRoundResultListenerTask>(controllerRoles_.questions,
                                                      &Questions::OnTournamentRoundResultReceived);
    tablePushes.on<GameResultsListenerTask>(controllerRoles_.questions, &Questions::OnGameResultReceived);
    // Connected directly, so it is handled at once even while pushes of the table are held back.
    pushHandlers.on<RelearningGameplayPopupListenerTask>(controllerRoles_.store, &Store::showRelearningPopUp);
    // Takes the same way as the questions. Connected directly, a URL could be handled while its
    // question is still waiting.
    tablePushes.on<QuestionURLListenerTask>(controllerRoles_.questionMedia, &QuestionMedia::onQuestionURLReceieved);
    // The description of a table also contains the player's coins and power-ups, and must not replace newer amounts.
    tablePushes.on<PlayerUpdateMoneyListenerTask>(controllerRoles_.wallet, &Wallet::OnPlayerUpdateMoneyReceived);
    tablePushes.on<PowerUpInventoryListenerTask>(controllerRoles_.inventory, &Inventory::onPowerUPInventoryReceived);
    pushHandlers.on<TournamentImageQuestionsUrlsPrefetchTask>(controllerRoles_.questionMedia,
                                                              &QuestionMedia::preDownloadTournamentQuestionImages);

    // Pushes about parties, invitations and tournaments.
    tablePushes.on<PartyConfigListenerTask>(controllerRoles_.party, &Party::onPartyConfigReceived);
    // Held back like the party's configuration. Otherwise a start time could reach the role before
    // a configuration that arrived earlier.
    tablePushes.on<PartyStartTimeListenerTask>(controllerRoles_.party, &Party::onPartyStartTimeReceived);
    tablePushes.on<PlayerActivatedListenerTask>(controllerRoles_.party, &Party::onPlayerActivated);
    // Invitations are handled immediately, also while the player waits for a seat.
    pushHandlers.on<GameChallengeListenerTask>(controllerRoles_.invitations, &Invitations::onGameChallengeReceived);
    pushHandlers.on<InvitationReplyListenerTask>(controllerRoles_.invitations,
                                                 &Invitations::onInvitationResponseReceived);
    pushHandlers.on<RegisteredTournamentListenerTask>(controllerRoles_.tournaments,
                                                      &Tournaments::onPaidTournamentInfoReceived);
    pushHandlers.on<ContentDownloadListenerTask>(controllerRoles_.tournamentContent,
                                                 &TournamentContent::OnContentDownloadReceived);

    // Other pushes.
    pushHandlers.on<AskForUserExistencenceListenerTask>(controllerRoles_.sessionEvents,
                                                        &SessionEvents::onMigrationInfoReceived);
    pushHandlers.on<AccountDeleteRequestedListenerTask>(controllerRoles_.accountDeletion,
                                                        &AccountDeletion::onAccountDeleteRequested);
    // Energy goes straight to the role, unlike the power-up inventory above, which has to wait for
    // the table's description.
    pushHandlers.on<EnergyInventoryListenerTask>(controllerRoles_.inventory, &Inventory::onEnergyInventoryReceived);
    pushHandlers.on<PowerUpListenerTask>(controllerRoles_.inventory, &Inventory::onPowerUpListRecieved);
    pushHandlers.on<AchievementListener>(controllerRoles_.achievements, &Achievements::OnAchievementUnlocked);
    pushHandlers.on<ProductIdUrlListenenerTask>(controllerRoles_.store, &Store::OnProductIdUrlListReceived);
    pushHandlers.on<PaywallReceivedListenerTask>(controllerRoles_.store, &Store::showPaywallPopUp);
    // Needs a lambda because the role takes a converted message instead of the pushed record. The
    // lambda holds a pointer to the relay, which must therefore exist whenever this push is
    // handled.
    pushHandlers.on<YarvelAdminMessageListenerTask>([this](std::unique_ptr<YarvelAdminMessageInfo> push) {
        // The conversion may take the contents out of the record, which is not used afterwards.
        controllerRoles_.adminMessages.OnAdminMessageReceived(MakeAdminMessage(std::move(*push)));
    });
}

}  // namespace roles
