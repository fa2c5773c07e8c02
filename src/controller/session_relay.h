#pragma once

#include "controller/game_controller.h"
#include "session/game_handlers.h"

// Hands what the session tells to the role that it concerns. The session groups its news otherwise than the roles
// divide their work, so no role implements a group itself. Owned by the controller; main thread only.
class SessionRelay final : public GameHandlers {
public:
    explicit SessionRelay(GameController& game) : game_(game) {}

private:
    template <class Record>
    using Owned = std::unique_ptr<Record>;

    void OnLoginStarted() override { game_.setLoginInProgress(true); }
    void OnStateChange() override { game_.OnStateChange(); }
    void OnLoggedIn() override { game_.OnLoggedIn(); }
    void OnLoggedOut(int error, int subcode, bool relogin) override { game_.OnLoggedOut(error, subcode, relogin); }
    void onPacketReciptFailed(const std::string& text) override { game_.onPacketReciptFailed(text); }
    void setPreviousHost() override { game_.setPreviousHost(); }
    void showMessageDialog(POPUP_TYPE type, const std::string& text) override { game_.showMessageDialog(type, text); }
    void onMigrationInfoReceived(Owned<UserMigrateStruct> offer) override { game_.onMigrationInfoReceived(*offer); }
    void onAccountDeleteRequested(Owned<AccountDeletionRequest> notice) override {
        game_.onAccountDeleteRequested(std::move(notice));
    }

    void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool) override { game_.UpdateFriendsList(friends); }
    void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) override { game_.OnVcardInfoSuccess(*card); }
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type,
                           bool delayed) override {
        game_.OnMessageReceived(from, text, type, delayed);
    }
    void onGameChallengeReceived(const GameChallengeStruct& invitation) override {
        game_.onGameChallengeReceived(invitation);
    }
    void onInvitationResponseReceived(const InvitationResponseStruct& response) override {
        game_.onInvitationResponseReceived(response);
    }

    void OnGetProductListSuccess(SharedProducts products) override {
        game_.OnGetProductListSuccess(std::move(products));
    }
    void OnPurchaseSuccess(const ProductInfoStruct& product) override { game_.OnPurchaseSuccess(product); }
    void OnPurchaseError(const std::string& error) override { game_.OnPurchaseError(error); }
    void OnProductIdUrlListReceived(Owned<ProductIdUrlInfo> pictures) override {
        game_.OnProductIdUrlListReceived(*pictures);
    }
    void showPaywallPopUp(const PaywallInfoStruct& offer) override { game_.showPaywallPopUp(offer); }

    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) override {
        game_.OnPlayerUpdateMoneyReceived(owned);
    }
    void onEnergyInventoryReceived(const EnergyInventoryStruct& items) override {
        game_.onEnergyInventoryReceived(items);
    }
    void onPowerUPInventoryReceived(const PowerUpInventoryStruct& items) override {
        game_.onPowerUPInventoryReceived(items);
    }
    void onPowerUpListRecieved(Owned<PowerUPListStruct> list) override { game_.onPowerUpListRecieved(*list); }
    void OnAchievementUnlocked(const AchievementsInfoStruct& reached) override { game_.OnAchievementUnlocked(reached); }

    void OnTableInformationReceived(Owned<YarvelTableInfoStruct> table) override {
        game_.OnTableInformationReceived(*table);
    }
    void OnTableUpdateReceived(const YarvelTableUpdate& update) override { game_.OnTableUpdateReceived(update); }
    void OnNewPlayerJoined(Owned<CPPPlayerInfo> player) override { game_.OnNewPlayerJoined(std::move(player)); }
    void OnLeaveTableReceived(Owned<SeatUpdate> update) override { game_.OnLeaveTableReceived(std::move(update)); }
    void onPlayerActivated(const ActivatePlayerStruct& player) override { game_.onPlayerActivated(player); }
    void onPartyConfigReceived(const PartyConfigStruct& party) override { game_.onPartyConfigReceived(party); }
    void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) override {
        game_.onPartyStartTimeReceived(start);
    }

    void OnGameInfoReceived(Owned<YarvelGameInfo> info) override { game_.OnGameInfoReceived(std::move(info)); }
    void OnBiddingCategoriesReceived(Owned<YarvelBiddingCategory> offer) override {
        game_.OnBiddingCategoriesReceived(std::move(offer));
    }
    void OnBidResponseReceived(Owned<YarvelBidReceived> bid) override { game_.OnBidResponseReceived(std::move(bid)); }
    void OnFinalCategoriesReceived(Owned<YarvelFinalCategories> chosen) override {
        game_.OnFinalCategoriesReceived(std::move(chosen));
    }
    void OnQuestionReceived(Owned<YarvelQuestion> question) override { game_.OnQuestionReceived(std::move(question)); }
    void OnQuestionListRecieved(Owned<YarvelQuestionListStruct> list) override {
        game_.OnQuestionListRecieved(std::move(list));
    }
    void OnAnswerResponseReceived(Owned<YarvelAnswer> answer) override {
        game_.OnAnswerResponseReceived(std::move(answer));
    }
    void OnRoundResultReceived(Owned<YarvelRoundResultStruct> result) override {
        game_.OnRoundResultReceived(std::move(result));
    }
    void OnTournamentRoundResultReceived(Owned<YarvelTournamentRoundResult> result) override {
        game_.OnTournamentRoundResultReceived(std::move(result));
    }
    void OnGameResultReceived(Owned<YarvelGameResult> result) override {
        game_.OnGameResultReceived(std::move(result));
    }
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary) override {
        game_.showRelearningPopUp(summary);
    }

    void OnAdminMessageReceived(Owned<YarvelAdminMessageStruct> message) override {
        game_.OnAdminMessageReceived(*message);
    }
    void onPaidTournamentInfoReceived(Owned<PaidTournamentStruct> paid) override {
        game_.onPaidTournamentInfoReceived(*paid);
    }
    void OnContentDownloadReceived(const ContentDownloadStruct& content) override {
        game_.OnContentDownloadReceived(content);
    }
    void onQuestionURLReceieved(const QuestionURLStruct& links) override { game_.onQuestionURLReceieved(links); }
    void preDownloadTournamentQuestionImages(Owned<TournamentImageQuestionsUrlStruct> links) override {
        game_.preDownloadTournamentQuestionImages(*links);
    }

    GameController& game_;
};
