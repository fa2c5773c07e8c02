#pragma once

#include "controller/game_controller.h"
#include "controller/plan.h"
#include "session/game_handlers.h"

namespace roles {

// Hands what the session tells to the role that it concerns. The session groups its news otherwise than the roles
// divide their work, so no role implements a group itself. Owned by the controller; main thread only.
class SessionRelay final : public GameHandlers {
public:
    explicit SessionRelay(GameController& game) : plan_(*game.plan_) {}

private:
    template <class Record>
    using Owned = std::unique_ptr<Record>;

    void OnAccountChanged() override { plan_.me.OnAccountChanged(); }
    void OnStateChange() override { plan_.connection.OnStateChange(); }
    void OnLoggedIn() override { plan_.connection.OnLoggedIn(); }
    void OnLoggedOut(int error, int subcode, bool relogin) override {
        plan_.connection.OnLoggedOut(error, subcode, relogin);
    }
    void onPacketReciptFailed(const std::string& text) override { plan_.connection.onPacketReciptFailed(text); }
    void showMessageDialog(POPUP_TYPE type, const std::string& text) override {
        plan_.connection.showMessageDialog(type, text);
    }
    void onMigrationInfoReceived(Owned<UserMigrateStruct> offer) override {
        plan_.connection.onMigrationInfoReceived(*offer);
    }
    void onAccountDeleteRequested(Owned<AccountDeletionRequest> notice) override {
        plan_.accountDeletion.onAccountDeleteRequested(std::move(notice));
    }

    void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool) override {
        plan_.friends.UpdateFriendsList(friends);
    }
    void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) override { plan_.profiles.OnVcardInfoSuccess(*card); }
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type,
                           bool delayed) override {
        plan_.chat.OnMessageReceived(from, text, type, delayed);
    }
    void onGameChallengeReceived(const GameChallengeStruct& invitation) override {
        plan_.invitations.onGameChallengeReceived(invitation);
    }
    void onInvitationResponseReceived(const InvitationResponseStruct& response) override {
        plan_.invitations.onInvitationResponseReceived(response);
    }

    void OnGetProductListSuccess(SharedProducts products) override { plan_.store.OnGetProductListSuccess(*products); }
    void OnPurchaseSuccess(const ProductInfoStruct& product) override { plan_.store.OnPurchaseSuccess(product); }
    void OnPurchaseError(const std::string& error) override { plan_.store.OnPurchaseError(error); }
    void OnProductIdUrlListReceived(Owned<ProductIdUrlInfo> pictures) override {
        plan_.store.OnProductIdUrlListReceived(*pictures);
    }
    void showPaywallPopUp(const PaywallInfoStruct& offer) override { plan_.store.showPaywallPopUp(offer); }

    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) override {
        plan_.wallet.OnPlayerUpdateMoneyReceived(owned);
    }
    void onEnergyInventoryReceived(const EnergyInventoryStruct& items) override {
        plan_.inventory.onEnergyInventoryReceived(items);
    }
    void onPowerUPInventoryReceived(const PowerUpInventoryStruct& items) override {
        plan_.inventory.onPowerUPInventoryReceived(items);
    }
    void onPowerUpListRecieved(Owned<PowerUPListStruct> list) override { plan_.inventory.onPowerUpListRecieved(*list); }
    void OnAchievementUnlocked(const AchievementsInfoStruct& reached) override {
        plan_.achievements.OnAchievementUnlocked(reached);
    }

    void OnTableInformationReceived(Owned<YarvelTableInfoStruct> table) override {
        plan_.tableEvents.OnTableInformationReceived(*table);
    }
    void OnTableUpdateReceived(const YarvelTableUpdate& update) override {
        plan_.tableEvents.OnTableUpdateReceived(update);
    }
    void OnNewPlayerJoined(Owned<CPPPlayerInfo> player) override {
        plan_.tableEvents.OnNewPlayerJoined(std::move(player));
    }
    void OnLeaveTableReceived(Owned<SeatUpdate> update) override {
        plan_.tableEvents.OnLeaveTableReceived(std::move(update));
    }
    void onPlayerActivated(const ActivatePlayerStruct& player) override { plan_.party.onPlayerActivated(player); }
    void onPartyConfigReceived(const PartyConfigStruct& party) override { plan_.party.onPartyConfigReceived(party); }
    void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) override {
        plan_.party.onPartyStartTimeReceived(start);
    }

    void OnGameInfoReceived(Owned<YarvelGameInfo> info) override {
        plan_.tableEvents.OnGameInfoReceived(std::move(info));
    }
    void OnBiddingCategoriesReceived(Owned<YarvelBiddingCategory> offer) override {
        plan_.questions.OnBiddingCategoriesReceived(std::move(offer));
    }
    void OnBidResponseReceived(Owned<YarvelBidReceived> bid) override {
        plan_.questions.OnBidResponseReceived(std::move(bid));
    }
    void OnFinalCategoriesReceived(Owned<YarvelFinalCategories> chosen) override {
        plan_.questions.OnFinalCategoriesReceived(std::move(chosen));
    }
    void OnQuestionReceived(Owned<YarvelQuestion> question) override {
        plan_.questions.OnQuestionReceived(std::move(question));
    }
    void OnQuestionListRecieved(Owned<YarvelQuestionListStruct> list) override {
        plan_.questions.OnQuestionListRecieved(std::move(list));
    }
    void OnAnswerResponseReceived(Owned<YarvelAnswer> answer) override {
        plan_.questions.OnAnswerResponseReceived(std::move(answer));
    }
    void OnRoundResultReceived(Owned<YarvelRoundResultStruct> result) override {
        plan_.questions.OnRoundResultReceived(std::move(result));
    }
    void OnTournamentRoundResultReceived(Owned<YarvelTournamentRoundResult> result) override {
        plan_.questions.OnTournamentRoundResultReceived(std::move(result));
    }
    void OnGameResultReceived(Owned<YarvelGameResult> result) override {
        plan_.questions.OnGameResultReceived(std::move(result));
    }
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary) override {
        plan_.store.showRelearningPopUp(summary);
    }

    void OnAdminMessageReceived(Owned<YarvelAdminMessageStruct> message) override {
        plan_.adminMessages.OnAdminMessageReceived(*message);
    }
    void onPaidTournamentInfoReceived(Owned<PaidTournamentStruct> paid) override {
        plan_.tournaments.onPaidTournamentInfoReceived(*paid);
    }
    void OnContentDownloadReceived(const ContentDownloadStruct& content) override {
        plan_.tournamentContent.OnContentDownloadReceived(content);
    }
    void onQuestionURLReceieved(const QuestionURLStruct& links) override {
        plan_.questionMedia.onQuestionURLReceieved(links);
    }
    void preDownloadTournamentQuestionImages(Owned<TournamentImageQuestionsUrlStruct> links) override {
        plan_.questionMedia.preDownloadTournamentQuestionImages(*links);
    }

    Plan& plan_;
};

}  // namespace roles
