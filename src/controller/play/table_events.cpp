#include "controller/play/table_events.h"

#include "controller/content/pictures.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/play/invitations.h"
#include "controller/play/joining.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/role_body.h"
#include "controller/social/head_to_head.h"
#include "controller/social/nearby.h"
#include "engine/pictures/sprite.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "session/main_app.h"
#include "table/table_host.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using Event = IncomingNetworkEvent::Type;

constexpr char kYouAreAdmin[] = "You are the new Admin";
constexpr int kBannerSeconds = 2;

bool isParty(const YarvelGame& game) { return game.getTableType() == game_type::kParty; }

bool belongsInPlayScene(TableState state) { return state >= TABLE_ASK_QUESTION && state <= TABLE_GAME_RESULT; }

}  // namespace

// What the model asks for goes out from here. A scene's answer and bids go through the model's queue: see Questions.
class TableEvents::Host final : public TableHost {
public:
    Host(TableEvents& events, Profiles& profiles) : events_(events), profiles_(profiles) {}

    const CFriend* getMineInfo() const override { return events_.me_.getMineInfo().get(); }
    std::shared_ptr<CFriend> findFriend(const std::string& jid) const override {
        return g_mainApp->GetFriendStore().GetFriendByJabberId(jid);
    }

    void updateUIOnNetworkEvent(const YarvelAnimations& event) override {
        events_.screen_.updateUIOnNetworkEvent(event);
    }
    void OnStakesCollected(const std::string& money) override { events_.wallet_.OnStakesCollected(money); }
    void removePlayerAvatarImageForFbId(const std::string& id) override {
        events_.pictures_.removePlayerAvatarImageForFbId(id);
    }

    void GetPlayerInfo(const std::string& tableId, const std::string& playerId) override {
        profiles_.GetPlayerInfo(tableId, playerId);
    }
    void SelectAnswer(const std::string& tableId, const std::string& answer, const std::string& questionId) override {
        launchRequest<game_tasks::YarvelSelectAnswerTask>(
            [=](auto& task) { task.selectAnswer(buzz::Jid(tableId), answer, questionId); });
    }
    void SendBid(const std::string& tableId, const std::vector<YarvelCategoryBids>& bids, bool finalBid) override {
        launchRequest<game_tasks::YarvelBidCategoriesTask>(
            [=](auto& task) { task.sendBids(buzz::Jid(tableId), bids, finalBid); });
    }
    void leaveGame(const std::string& tableId) override { events_.joining_.leaveGame(tableId); }
    void performChatActionFor(const std::string& tableId, const std::string& playerId,
                              const std::string& action) override {
        g_mainApp->GetJabber().performChatActionFor(tableId, playerId, action);
    }

private:
    TableEvents& events_;
    Profiles& profiles_;
};

TableEvents::TableEvents(const Basics& basics, Navigation& navigation, Profiles& profiles, Invitations& invitations,
                         Joining& joining, Party& party, Questions& questions, Wallet& wallet, Pictures& pictures,
                         Nearby& nearby, HeadToHead& headToHead)
    : Role(basics),
      navigation_(navigation),
      invitations_(invitations),
      joining_(joining),
      party_(party),
      questions_(questions),
      wallet_(wallet),
      pictures_(pictures),
      nearby_(nearby),
      headToHead_(headToHead),
      host_(std::make_unique<Host>(*this, profiles)) {
    // Else the player would watch the next table, whichever that is, or invite the friends to it.
    joining_.SignalJoinRefused.connect([this] {
        party_.takePartyChallengeInvitees();
        headToHead_.takeWatchingPlayerStateHTH();
        headToHead_.takeJoinPlayerStateHTH();
        wallet_.withdraw(advance_cause::kJoin);
    });
}

TableEvents::~TableEvents() = default;

void TableEvents::OnTableInformationReceived(const YarvelTableInfoStruct& info) {
    dialogs_.removeMessageDialog();
    pendingTableId_ = info.tableJid;
    questions_.resetQuestionFlow();
    table_.setMaxNumberOfQuestionsInRound(info.maxNumOfQuestions);
    table_.setGameType(info.type);
    const std::shared_ptr<YarvelGame> game = createYarvelGameFromTableInfo(info);
    table_.setCurrentGame(game);
    wallet_.setMoney(info.money);
    wallet_.withdraw(advance_cause::kJoin);  // the server has told what is left
    if (auto friends = party_.takePartyChallengeInvitees()) {
        invitations_.sendGameChallenge(game->getTableId(), std::move(*friends));
    }
    showTable(*game);
}

std::shared_ptr<YarvelGame> TableEvents::createYarvelGameFromTableInfo(const YarvelTableInfoStruct& info) const {
    auto game = std::make_shared<YarvelGame>(*host_);
    game->initWithTableInfoStruct(info);
    return game;
}

void TableEvents::showTable(const YarvelGame& game) {
    if (!joining_.joiningActiveTable()) return finishTableStart();
    if (auto* play = screen_.runningPlay()) {
        play->resetButtons();
        finishTableStart();
        navigation_.resyncScene();
    } else if (belongsInPlayScene(game.getGameState())) {
        navigation_.playGate().wait([this] { finishTableStart(); });
        navigation_.showGamePlayScene();
    } else {
        finishTableStart();
    }
}

void TableEvents::finishTableStart() {
    navigation_.playGate().clear();
    const std::string tableId = std::exchange(pendingTableId_, "");
    if (!table_.isCurrentTable(tableId)) return;

    YarvelGame& game = *table_.currentGame();
    game.addOnIncomingNetworkEvent({Event::TableShown});
    if (auto* play = screen_.runningPlay()) play->createElementsIfMissing();
    if (headToHead_.takeWatchingPlayerStateHTH()) {
        game.setMyStatus(STATUS_WATCHING);
        party_.activatePlayer(tableId, false);
    }
    if (headToHead_.takeJoinPlayerStateHTH()) {
        game.setMyStatus(STATUS_PLAYING);
        party_.activatePlayer(tableId, true);
    }
}

void TableEvents::OnTableUpdateReceived(const YarvelTableUpdate& update) {
    if (!table_.currentGame()) {
        dialogs_.showError(update.message, 2);
        navigation_.goBackToGameSelection(false);
    } else if (update.kill && table_.isCurrentTable(update.sender)) {
        onCurrentTableClosed(update);
    }
    banners_.removeNotificationWithMessage(kYouAreAdmin);
}

void TableEvents::onCurrentTableClosed(const YarvelTableUpdate& update) {
    table_.currentGame()->addOnIncomingNetworkEvent({Event::TableClosed, std::make_shared<YarvelTableUpdate>(update)});
    auto* lobby = screen_.runningLobby();
    if (!lobby) return navigation_.goBackToGameSelection(false);

    dialogs_.removeInputDialog();
    lobby->resetBackToGameSelection();
    if (navigation_.isTableSyncPending()) navigation_.OnJoinPublicTableSuccess();
    if (!update.message.empty()) banners_.showNotificationMessage(update.message, kBannerSeconds, true);
}

void TableEvents::OnNewPlayerJoined(std::unique_ptr<CPPPlayerInfo> player) {
    if (!table_.isCurrentTable(player->tableId)) return;
    YarvelGame& game = *table_.currentGame();
    if (!player->playerId.empty()) pictures_.getSpriteForId(player->playerId);  // which fetches the picture
    if (isParty(game) && me_.getMineInfo() && !me_.isMe(player->playerId)) {
        banners_.showNotificationMessage(player->playerName + " has joined", kBannerSeconds, false);
    }
    game.insertOnIncomingNetworkEvent({Event::PlayerJoined, std::move(player)});
}

void TableEvents::OnLeaveTableReceived(std::unique_ptr<SeatUpdate> leave) {
    if (!table_.isCurrentTable(leave->sender)) return;
    YarvelGame& game = *table_.currentGame();
    const std::string newAdmin = leave->tableOwner;
    if (!newAdmin.empty()) {
        game.setPartyAdmin(newAdmin);
        if (engine::settings().getBool(keys::kNearbyCheckBox)) {  // published with its old admin
            nearby_.PartyAdminChanged(true);
            nearby_.setPartyCheckBoxState(false);
            nearby_.nearbyActions(NEARBY_ACTIONS::StopPublish);
        }
    }
    announceLeaving(game, leave->leave);
    game.addOnIncomingNetworkEvent({Event::PlayerLeft, std::move(leave)});
    if (!newAdmin.empty()) announceNewAdmin(newAdmin);
}

void TableEvents::announceLeaving(const YarvelGame& game, const std::string& playerId) const {
    const YarvelGame::Player player = game.getPlayerInfoForId(playerId);
    if (!player) return;
    const std::string text = player->playerName + " has left" + (isParty(game) ? " the party" : "");
    banners_.showNotificationMessage(text, kBannerSeconds, false);
}

void TableEvents::announceNewAdmin(const std::string& playerId) const {
    if (me_.isMe(playerId)) {
        banners_.showNotificationMessage(kYouAreAdmin, kBannerSeconds, true);
    } else if (const auto known = host_->findFriend(playerId)) {
        banners_.showNotificationMessage(known->GetFriendName() + " is the new Admin", kBannerSeconds, true);
    }
}

void TableEvents::OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> info) {
    table_.setMaxNumberOfQuestionsInRound(info->maxNumOfQuestions);  // from whichever table
    if (!table_.isCurrentTable(info->sender)) return;
    dialogs_.removeMessageDialog();
    table_.currentGame()->insertOnIncomingNetworkEvent({Event::GameInfo, std::move(info)});
}

}  // namespace roles
