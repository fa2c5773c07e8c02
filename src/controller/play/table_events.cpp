#include "controller/play/table_events.h"

#include "controller/content/player_pictures.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/play/invitations.h"
#include "controller/play/party.h"
#include "controller/play/profiles.h"
#include "controller/play/questions.h"
#include "controller/play/seat_manager.h"
#include "controller/role_includes.h"
#include "controller/social/nearby_party_discovery.h"
#include "engine/pictures/sprite.h"
#include "platform/text/name_in_sentence.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "session/main_app.h"
#include "table/bare_jid.h"
#include "table/table_delegate.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

using Event = IncomingNetworkEvent::Type;

constexpr char kYouAreAdmin[] = "You are the new Admin";
constexpr int kBannerSeconds = 2;

bool isParty(const YarvelGame& game) { return game.getTableType() == game_type::kParty; }

}  // namespace

// Gives the table's model access to the controller, and sends the requests of the model. Answers and bids from a scene
// also go through the model: see Questions.
class TableEvents::TableModelDelegate final : public TableDelegate {
public:
    TableModelDelegate(TableEvents& events, Profiles& profiles) : events_(events), profiles_(profiles) {}

    const CFriend* getMineInfo() const override { return events_.me_.getMineInfo().get(); }
    std::shared_ptr<CFriend> findFriend(const std::string& jid) const override {
        return g_mainApp->GetFriendStore().GetFriendByJabberId(jid);
    }

    void updateUIOnNetworkEvent(const YarvelAnimations& event) override {
        events_.screen_.updateUIOnNetworkEvent(event);
    }
    void activatePlayer(const std::string& playerId) override {
        if (CallBackHandler* scene = events_.screen_.currentHandler()) scene->activatePlayer(playerId);
    }
    void OnStakesCollected(const std::string& money) override { events_.wallet_.OnStakesCollected(money); }
    void removePlayerAvatarImageForFbId(const std::string& id) override {
        events_.playerPictures_.removePlayerAvatarImageForFbId(id);
    }

    void GetPlayerInfo(const std::string& tableId, const std::string& playerId) override {
        profiles_.GetPlayerInfo(tableId, playerId);
    }
    engine::Ref<PersistentRequest> SelectAnswer(const std::string& tableId, const std::string& answer,
                                                const std::string& questionId) override {
        return RequestUntilAccepted<game_tasks::YarvelSelectAnswerTask>(
            [=, isRelearning = events_.table_.getGameType() == game_type::kRelearning](auto& task) {
                // If the reply is missing, the connection counts as lost and the login ends. After the question's
                // result, a missing reply has no effect, because the model has released the request.
                //
                // In a relearning game, no result follows a question. A missing reply may then only mean that the
                // server is busy, so the login continues, and pings detect a lost connection.
                task.keeps_login_without_reply = isRelearning;
                task.selectAnswer(buzz::Jid(tableId), answer, questionId);
            },
            [](bool ok, const auto&) { return ok; });
    }
    void SendBid(const std::string& tableId, const std::vector<YarvelCategoryBids>& bids, bool finalBid) override {
        sendRequest<game_tasks::YarvelBidCategoriesTask>(
            [=](auto& task) { task.sendBids(buzz::Jid(tableId), bids, finalBid); });
    }
    void leaveGame(const std::string&) override { events_.seatManager_.leaveGame(); }
    void performChatActionFor(const std::string& tableId, const std::string& playerId,
                              const std::string& action) override {
        g_mainApp->GetJabber().performChatActionFor(tableId, playerId, action);
    }

private:
    TableEvents& events_;
    Profiles& profiles_;
};

TableEvents::TableEvents(const CommonRoles& commonRoles, Navigation& navigation, Profiles& profiles,
                         Invitations& invitations, SeatManager& seatManager, Party& party, Questions& questions,
                         Wallet& wallet, PlayerPictures& pictures, NearbyPartyDiscovery& nearby)
    : Role(commonRoles),
      navigation_(navigation),
      invitations_(invitations),
      seatManager_(seatManager),
      party_(party),
      questions_(questions),
      wallet_(wallet),
      playerPictures_(pictures),
      nearbyPartyDiscovery_(nearby),
      tableModelDelegate_(std::make_unique<TableModelDelegate>(*this, profiles)) {}

TableEvents::~TableEvents() = default;

void TableEvents::OnTableInformationReceived(const YarvelTableInfoStruct& info) {
    // If the player has left this table and now returns to it, the state is TABLE_DESTROYED. The table then counts as
    // new.
    const bool isNew = !table_.isCurrentTable(info.tableJid) || model()->getGameState() == TABLE_DESTROYED;
    if (isNew && !seatState().canShowTable(info.tableJid)) return seatManager_.checkForSeatAt(info.tableJid);
    if (hasSavedLinkToOtherParty(info)) return seatManager_.leaveAndFollowSavedLink();

    const SeatState::RequestedSeat requestedSeat = seatState().canShowTable(info.tableJid) && seatState().requestedSeat
                                                       ? *seatState().requestedSeat
                                                       : SeatState::RequestedSeat{};
    // The server may have removed the player from the previous table without a message. The lobby then still shows a
    // page for that table, so the page is closed here.
    LobbyScreen* const lobbyWithOldTable = isNew && table_.currentGame() ? screen_.runningLobby() : nullptr;
    if (lobbyWithOldTable) lobbyWithOldTable->resetBackToGameSelection();
    questions_.resetQuestionFlow();
    table_.setMaxNumberOfQuestionsInRound(info.maxNumOfQuestions);
    const std::shared_ptr<YarvelGame> game = createYarvelGameFromTableInfo(info, isNew);
    table_.setCurrentGame(game);
    if (lobbyWithOldTable) navigation_.OnJoinPublicTableSuccess();  // opens the lobby's page for the new table
    // The player may have joined by a link or a code while the banner with the invitation is still open.
    banners_.remove(Banner::Kind::Challenge, game->getTableId());
    wallet_.setMoney(info.money);
    if (!requestedSeat.invitees.empty()) invitations_.sendGameChallenge(game->getTableId(), requestedSeat.invitees);
    showTable(*game, isNew, requestedSeat.wantsToPlay);
    seatManager_.onTableJoined(info.tableJid);
}

// Returns whether the player has followed a link to another party while they were disconnected from this table. Returns
// false if the saved link leads to this table, because then the player has already joined. For example, the server's
// reply may have been lost.
bool TableEvents::hasSavedLinkToOtherParty(const YarvelTableInfoStruct& info) const {
    if (!seatState().isReturningToTable()) return false;
    const std::string partyCode = engine::settings().getText(keys::kPendingPartyCode);
    return !partyCode.empty() && partyCode != info.tableInvitePassword && partyCode != info.tableJid;
}

std::shared_ptr<YarvelGame> TableEvents::createYarvelGameFromTableInfo(const YarvelTableInfoStruct& info,
                                                                       bool isNewTable) const {
    auto game = std::make_shared<YarvelGame>(*tableModelDelegate_,
                                             isNewTable ? std::vector<PowerUPStruct>() : model()->powerUps());
    game->initWithTableInfoStruct(info);
    return game;
}

// If the game is in play, opens the play scene, unless that scene already shows this table. Otherwise does not change
// the scene: an open play scene switches to the lobby itself.
void TableEvents::showTable(const YarvelGame& game, bool isNewTable, std::optional<bool> wantsToPlay) {
    auto* play = screen_.runningPlay();
    // After a restart, the player may have opened a web page in the lobby before the server described the table.
    if (isNewTable && !play) screen_.factory().closeWebView();
    if (!isInPlay(game.getGameState())) {
        onTableSceneReady(wantsToPlay);
    } else if (play && !isNewTable) {
        play->resetButtons();
        onTableSceneReady(wantsToPlay);
        navigation_.resyncSceneWithTable();
    } else {
        navigation_.playSceneReadyCallback().setIfEmpty([this, wantsToPlay] { onTableSceneReady(wantsToPlay); });
        navigation_.showGamePlayScene();
    }
}

void TableEvents::onTableSceneReady(std::optional<bool> wantsToPlay) {
    navigation_.playSceneReadyCallback().clear();
    if (!table_.currentGame()) return;  // the player has left the table while its scene was opening

    YarvelGame& game = *model();
    game.addOnIncomingNetworkEvent({Event::TableShown});
    if (auto* play = screen_.runningPlay()) play->createElementsIfMissing();
    if (wantsToPlay) party_.activatePlayer(game.getTableId(), *wantsToPlay);
}

void TableEvents::OnTableUpdateReceived(const YarvelTableUpdate& update) {
    if (!update.kill) return;
    const bool isExpectedTable =
        seatState().isJoiningOrReturningToTable() ? seatState().mayHaveSeatAt(update.sender) : !table_.currentGame();
    // The goal can be Leave although the player has no seat, for example after closing the result of a table that they
    // had already left. canShowTable() then returns false for every table, but the message must still be shown.
    const bool hasLeftSeat = seatState().seatGoal == SeatState::SeatGoal::Leave && seatState().tableId.empty();
    if (table_.isCurrentTable(update.sender)) {
        onCurrentTableClosed(update);
    } else if (isExpectedTable && (hasLeftSeat || seatState().canShowTable(update.sender))) {
        seatManager_.reportFailedJoin(update.message, 2);
    }
    seatManager_.onSeatLost(update.sender);
    banners_.removeNotificationWithMessage(kYouAreAdmin);
}

void TableEvents::onCurrentTableClosed(const YarvelTableUpdate& update) {
    model()->addOnIncomingNetworkEvent({Event::TableClosed, std::make_shared<YarvelTableUpdate>(update)});
    auto* lobby = screen_.runningLobby();
    if (!lobby) return navigation_.goBackToGameSelection();

    lobby->resetBackToGameSelection();
    if (seatState().requestedSeat) navigation_.OnJoinPublicTableSuccess();
    if (!update.message.empty()) banners_.showNotificationMessage(update.message, kBannerSeconds, true);
}

void TableEvents::OnNewPlayerJoined(const YarvelPlayerStruct& player) {
    if (!table_.isCurrentTable(player.sender)) return;
    YarvelGame& game = *model();
    if (!player.playerId.empty())
        playerPictures_.getSpriteForId(player.playerId);  // starts the download of the picture
    if (isParty(game) && me_.getMineInfo() && !me_.isMe(player.playerId))
        showPresenceBanner(quobi::nameInSentence(player.name) + " has joined");
    game.insertOnIncomingNetworkEvent({Event::PlayerJoined, std::make_shared<CPPPlayerInfo>(MakePlayerInfo(player))});
}

void TableEvents::OnLeaveTableReceived(std::unique_ptr<SeatUpdate> seatUpdate) {
    if (!table_.isCurrentTable(seatUpdate->sender)) return;
    YarvelGame& game = *model();
    const std::string newAdmin = seatUpdate->tableOwner;
    if (!newAdmin.empty()) {
        game.setPartyAdmin(newAdmin);
        nearbyPartyDiscovery_.republishParty();
    }
    showPlayerLeftBanner(game, seatUpdate->leave);
    const bool hasLostSeat = me_.isMe(seatUpdate->leave);
    game.addOnIncomingNetworkEvent({Event::PlayerLeft, std::move(seatUpdate)});
    if (!newAdmin.empty()) showNewAdminBanner(newAdmin);
    if (hasLostSeat) seatManager_.recheckSeat();
}

void TableEvents::showPresenceBanner(const std::string& text) const {
    banners_.show({.kind = Banner::Kind::Presence, .text = text, .seconds = kBannerSeconds});
}

void TableEvents::showPlayerLeftBanner(const YarvelGame& game, const std::string& playerId) const {
    const YarvelGame::Player player = game.getPlayerInfoForId(playerId);
    if (!player) return;
    showPresenceBanner(quobi::nameInSentence(player->playerName) + " has left" + (isParty(game) ? " the party" : ""));
}

void TableEvents::showNewAdminBanner(const std::string& playerId) const {
    if (me_.isMe(playerId)) {
        banners_.showNotificationMessage(kYouAreAdmin, kBannerSeconds, true);
    } else if (const auto friendRecord = tableModelDelegate_->findFriend(playerId)) {
        banners_.showNotificationMessage(quobi::nameInSentence(friendRecord->GetFriendName()) + " is the new Admin",
                                         kBannerSeconds, true);
    }
}

void TableEvents::OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> info) {
    table_.setMaxNumberOfQuestionsInRound(info->maxNumOfQuestions);  // also if another table has sent it
    seatManager_.onGameStarted(info->sender);
    if (!table_.isCurrentTable(info->sender)) return;
    model()->insertOnIncomingNetworkEvent({Event::GameInfo, std::move(info)});
}

}  // namespace roles
