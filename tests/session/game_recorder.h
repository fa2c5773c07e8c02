#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "session/game_handlers.h"

// A game that only writes down what the session tells it: the name of the handler and what tells one record from the
// next, "OnQuestionReceived 12@game.quiz.test Who?".
class GameRecorder final : public GameHandlers {
public:
    std::vector<std::string> heard;
    std::function<void(bool relogin)> on_logged_out;  // what the game does then
    std::shared_ptr<const ProductAndOfferInfoStruct> products;
    std::unique_ptr<YarvelAdminMessageStruct> admin_message;
    std::unique_ptr<CPPPlayerInfo> new_player;

    void OnAccountChanged() override { note("OnAccountChanged"); }
    void OnStateChange() override {}
    void OnLoggedIn() override { note("OnLoggedIn"); }
    void OnLoggedOut(int error, int subcode, bool relogin) override {
        note("OnLoggedOut", std::to_string(error), std::to_string(subcode), relogin ? "relogin" : "");
        if (on_logged_out) on_logged_out(relogin);
    }
    void onPacketReciptFailed(const std::string& text) override { note("onPacketReciptFailed", text); }
    void showMessageDialog(POPUP_TYPE, const std::string& text) override { note("showMessageDialog", text); }
    void onMigrationInfoReceived(std::unique_ptr<UserMigrateStruct> offer) override {
        note("onMigrationInfoReceived", offer->message);
    }
    void onAccountDeleteRequested(std::unique_ptr<AccountDeletionRequest> request) override {
        note("onAccountDeleteRequested", request->message2);
    }

    void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool end) override {
        for (const FriendInfo& known : friends) note("UpdateFriendsList", known.name, end ? "end" : "");
    }
    void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) override { note("OnVcardInfoSuccess", card->fb_id); }
    void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType, bool) override {
        note("OnMessageReceived", from.Str(), text);
    }
    void onGameChallengeReceived(const GameChallengeStruct& invitation) override {
        note("onGameChallengeReceived", invitation.tableId);
    }
    void onInvitationResponseReceived(const InvitationResponseStruct& response) override {
        note("onInvitationResponseReceived", response.reply);
    }

    void OnGetProductListSuccess(std::shared_ptr<const ProductAndOfferInfoStruct> list) override {
        products = std::move(list);
        note("OnGetProductListSuccess", products->errorText);
    }
    void OnPurchaseSuccess(const ProductInfoStruct& product) override { note("OnPurchaseSuccess", product.productId); }
    void OnPurchaseError(const std::string& error) override { note("OnPurchaseError", error); }
    void OnProductIdUrlListReceived(std::unique_ptr<ProductIdUrlInfo> pictures) override {
        note("OnProductIdUrlListReceived", first(pictures->products, &ProductIdUrlStruct::url));
    }
    void showPaywallPopUp(const PaywallInfoStruct& offer) override { note("showPaywallPopUp", offer.header_message1); }

    void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) override {
        note("OnPlayerUpdateMoneyReceived", owned.money);
    }
    void onEnergyInventoryReceived(const EnergyInventoryStruct& inventory) override {
        note("onEnergyInventoryReceived", first(inventory.energies, &EnergyStruct::name));
    }
    void onPowerUPInventoryReceived(const PowerUpInventoryStruct& inventory) override {
        note("onPowerUPInventoryReceived", first(inventory.powerups, &PowerUpStruct::name));
    }
    void onPowerUpListRecieved(std::unique_ptr<PowerUPListStruct> list) override {
        note("onPowerUpListRecieved", first(list->powerUps, &PowerUPStruct::id));
    }
    void OnAchievementUnlocked(const AchievementsInfoStruct& achievement) override {
        note("OnAchievementUnlocked", achievement.id);
    }

    void OnTableInformationReceived(std::unique_ptr<YarvelTableInfoStruct> table) override {
        note("OnTableInformationReceived", table->tableJid, table->name);
    }
    void OnTableUpdateReceived(const YarvelTableUpdate& update) override {
        note("OnTableUpdateReceived", update.sender, update.message);
    }
    void OnNewPlayerJoined(std::unique_ptr<CPPPlayerInfo> player) override {
        new_player = std::move(player);
        note("OnNewPlayerJoined", new_player->tableId, new_player->playerId);
    }
    void OnLeaveTableReceived(std::unique_ptr<SeatUpdate> update) override {
        note("OnLeaveTableReceived", update->sender, update->leave);
    }
    void onPlayerActivated(const ActivatePlayerStruct& player) override {
        note("onPlayerActivated", player.sender, player.player);
    }
    void onPartyConfigReceived(const PartyConfigStruct& party) override {
        note("onPartyConfigReceived", party.sender, party.partyName);
    }
    void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) override {
        note("onPartyStartTimeReceived", start.sender, start.timeToStart);
    }
    void OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> game) override {
        note("OnGameInfoReceived", game->sender, game->totalPot);
    }
    void OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer) override {
        note("OnBiddingCategoriesReceived", offer->sender, first(offer->categories, &YarvelCategoryInfo::name));
    }
    void OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid) override {
        note("OnBidResponseReceived", bid->sender, bid->player.id);
    }
    void OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories) override {
        note("OnFinalCategoriesReceived", categories->sender, categories->money);
    }
    void OnQuestionReceived(std::unique_ptr<YarvelQuestion> question) override {
        note("OnQuestionReceived", question->sender, question->question + question->previousAnswer);
    }
    void OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list) override {
        for (const YarvelQuestion& question : list->questions) {
            note("OnQuestionListRecieved", question.sender, question.question + question.previousAnswer);
        }
    }
    void OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer) override {
        note("OnAnswerResponseReceived", answer->sender, answer->player.id);
    }
    void OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result) override {
        note("OnRoundResultReceived", first(result->players, &YarvelRoundResult::sender), result->questionId);
    }
    void OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result) override {
        note("OnTournamentRoundResultReceived", result->tableId);
    }
    void OnGameResultReceived(std::unique_ptr<YarvelGameResult> result) override {
        note("OnGameResultReceived", result->sender, result->title);
    }
    void showRelearningPopUp(const RelearningGameplayPopupStruct& summary) override {
        note("showRelearningPopUp", summary.attempted);
    }

    void OnAdminMessageReceived(std::unique_ptr<YarvelAdminMessageStruct> message) override {
        admin_message = std::move(message);
        note("OnAdminMessageReceived", admin_message->message);
    }
    void onPaidTournamentInfoReceived(std::unique_ptr<PaidTournamentStruct> tournament) override {
        note("onPaidTournamentInfoReceived", tournament->tour_id);
    }
    void OnContentDownloadReceived(const ContentDownloadStruct& content) override {
        note("OnContentDownloadReceived", first(content.contents, &ContentInfo::tid));
    }
    void onQuestionURLReceieved(const QuestionURLStruct& links) override {
        note("onQuestionURLReceieved", first(links.links, &QuestionURLInfoStruct::questionId));
    }
    void preDownloadTournamentQuestionImages(std::unique_ptr<TournamentImageQuestionsUrlStruct> links) override {
        note("preDownloadTournamentQuestionImages", links->timeToLive);
    }

private:
    template <class Record>
    static std::string first(const std::vector<Record>& records, std::string Record::*text) {
        return records.empty() ? "" : records.front().*text;
    }

    template <class... Texts>
    void note(std::string line, const Texts&... texts) {
        for (const std::string& text : std::initializer_list<std::string>{texts...}) {
            if (!text.empty()) line += " " + text;
        }
        heard.push_back(std::move(line));
    }
};
