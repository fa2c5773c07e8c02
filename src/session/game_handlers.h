#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/account/accounts.h"
#include "protocol/account/achievements.h"
#include "protocol/account/admin_messages.h"
#include "protocol/account/content.h"
#include "protocol/game/answers.h"
#include "protocol/game/bids.h"
#include "protocol/game/questions.h"
#include "protocol/game/relearning.h"
#include "protocol/game/results.h"
#include "protocol/game/tables.h"
#include "protocol/game/tournaments.h"
#include "protocol/social/challenges.h"
#include "protocol/social/party.h"
#include "protocol/social/players.h"
#include "protocol/store/inventory.h"
#include "protocol/store/store.h"
#include "session/chat_tasks.h"
#include "session/popup_type.h"
#include "session/session_pushes.h"
#include "session/vcard_request.h"

// What the session tells the game, by subject. The game's controller implements all of it; everything is called on the
// main thread. A record that comes as a unique_ptr belongs to the handler, any other is lent for the call.

class LoginHandlers {
public:
    virtual void OnAccountChanged() = 0;  // between two logins; what belongs to the one before ends here
    virtual void OnStateChange() = 0;
    virtual void OnLoggedIn() = 0;
    // Clears the session away, then decides whether to log in again; `relogin` asks for it.
    virtual void OnLoggedOut(int error, int subcode, bool relogin) = 0;
    virtual void onPacketReciptFailed(const std::string& text) = 0;
    virtual void showMessageDialog(POPUP_TYPE type, const std::string& text) = 0;

    virtual void onMigrationInfoReceived(std::unique_ptr<UserMigrateStruct> offer) = 0;
    // Kept until the player has answered; each visit to the lobby reminds of it.
    virtual void onAccountDeleteRequested(std::unique_ptr<AccountDeletionRequest> request) = 0;

protected:
    ~LoginHandlers() = default;
};

class FriendHandlers {
public:
    virtual void UpdateFriendsList(const std::vector<FriendInfo>& friends, bool end) = 0;
    virtual void OnVcardInfoSuccess(std::shared_ptr<VCardInfoStrt> card) = 0;
    virtual void OnMessageReceived(const buzz::Jid& from, const std::string& text, MessageReceivedType type,
                                   bool delayed) = 0;
    virtual void onGameChallengeReceived(const GameChallengeStruct& invitation) = 0;
    virtual void onInvitationResponseReceived(const InvitationResponseStruct& response) = 0;

protected:
    ~FriendHandlers() = default;
};

class StoreHandlers {
public:
    // Prices may be missing; `errorText` then says why.
    virtual void OnGetProductListSuccess(std::shared_ptr<const ProductAndOfferInfoStruct> products) = 0;
    virtual void OnPurchaseSuccess(const ProductInfoStruct& product) = 0;
    virtual void OnPurchaseError(const std::string& error) = 0;
    virtual void OnProductIdUrlListReceived(std::unique_ptr<ProductIdUrlInfo> pictures) = 0;
    virtual void showPaywallPopUp(const PaywallInfoStruct& offer) = 0;

protected:
    ~StoreHandlers() = default;
};

class InventoryHandlers {
public:
    virtual void OnPlayerUpdateMoneyReceived(const YarvelPlayerUpdateMoneyStruct& owned) = 0;
    virtual void onEnergyInventoryReceived(const EnergyInventoryStruct& inventory) = 0;
    virtual void onPowerUPInventoryReceived(const PowerUpInventoryStruct& inventory) = 0;
    virtual void onPowerUpListRecieved(std::unique_ptr<PowerUPListStruct> list) = 0;
    virtual void OnAchievementUnlocked(const AchievementsInfoStruct& achievement) = 0;

protected:
    ~InventoryHandlers() = default;
};

// The records name the table that they come from: what is not about the player's current one must be dropped.
class TableHandlers {
public:
    virtual void OnTableInformationReceived(std::unique_ptr<YarvelTableInfoStruct> table) = 0;
    virtual void OnTableUpdateReceived(const YarvelTableUpdate& update) = 0;  // the table closes
    virtual void OnNewPlayerJoined(std::unique_ptr<CPPPlayerInfo> player) = 0;
    virtual void OnLeaveTableReceived(std::unique_ptr<SeatUpdate> update) = 0;
    virtual void onPlayerActivated(const ActivatePlayerStruct& player) = 0;
    virtual void onPartyConfigReceived(const PartyConfigStruct& party) = 0;
    virtual void onPartyStartTimeReceived(const ExtendPartyStartTimeStruct& start) = 0;

    virtual void OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> game) = 0;
    virtual void OnBiddingCategoriesReceived(std::unique_ptr<YarvelBiddingCategory> offer) = 0;
    virtual void OnBidResponseReceived(std::unique_ptr<YarvelBidReceived> bid) = 0;
    virtual void OnFinalCategoriesReceived(std::unique_ptr<YarvelFinalCategories> categories) = 0;
    virtual void OnQuestionReceived(std::unique_ptr<YarvelQuestion> question) = 0;
    virtual void OnQuestionListRecieved(std::unique_ptr<YarvelQuestionListStruct> list) = 0;
    virtual void OnAnswerResponseReceived(std::unique_ptr<YarvelAnswer> answer) = 0;
    virtual void OnRoundResultReceived(std::unique_ptr<YarvelRoundResultStruct> result) = 0;
    virtual void OnTournamentRoundResultReceived(std::unique_ptr<YarvelTournamentRoundResult> result) = 0;
    virtual void OnGameResultReceived(std::unique_ptr<YarvelGameResult> result) = 0;
    virtual void showRelearningPopUp(const RelearningGameplayPopupStruct& summary) = 0;

protected:
    ~TableHandlers() = default;
};

class ContentHandlers {
public:
    virtual void OnAdminMessageReceived(std::unique_ptr<YarvelAdminMessageStruct> message) = 0;
    virtual void onPaidTournamentInfoReceived(std::unique_ptr<PaidTournamentStruct> tournament) = 0;
    virtual void OnContentDownloadReceived(const ContentDownloadStruct& content) = 0;
    virtual void onQuestionURLReceieved(const QuestionURLStruct& links) = 0;
    virtual void preDownloadTournamentQuestionImages(std::unique_ptr<TournamentImageQuestionsUrlStruct> links) = 0;

protected:
    ~ContentHandlers() = default;
};

class GameHandlers : public sigslot::has_slots<>,
                     public LoginHandlers,
                     public FriendHandlers,
                     public StoreHandlers,
                     public InventoryHandlers,
                     public TableHandlers,
                     public ContentHandlers {
protected:
    ~GameHandlers() override = default;
};
