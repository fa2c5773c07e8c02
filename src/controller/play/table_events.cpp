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
#include "controller/social/nearby.h"
#include "engine/pictures/sprite.h"
#include "protocol/game/question_requests.h"
#include "protocol/game/table_requests.h"
#include "session/main_app.h"
#include "table/same_address.h"
#include "table/table_host.h"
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
    engine::Ref<Insistence> SelectAnswer(const std::string& tableId, const std::string& answer,
                                         const std::string& questionId) override {
        return Insist<game_tasks::YarvelSelectAnswerTask>(
            [=](auto& task) {
                // If the reply is missing, the connection counts as lost and the login ends. This cannot end one login
                // after the other, because the answer is only sent again while its question is open.
                task.is_asked_again = false;
                task.selectAnswer(buzz::Jid(tableId), answer, questionId);
            },
            [](bool ok, const auto&) { return ok; });
    }
    void SendBid(const std::string& tableId, const std::vector<YarvelCategoryBids>& bids, bool finalBid) override {
        launchRequest<game_tasks::YarvelBidCategoriesTask>(
            [=](auto& task) { task.sendBids(buzz::Jid(tableId), bids, finalBid); });
    }
    void leaveGame(const std::string&) override { events_.joining_.leaveGame(); }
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
                         Nearby& nearby)
    : Role(basics),
      navigation_(navigation),
      invitations_(invitations),
      joining_(joining),
      party_(party),
      questions_(questions),
      wallet_(wallet),
      pictures_(pictures),
      nearby_(nearby),
      host_(std::make_unique<Host>(*this, profiles)) {}

TableEvents::~TableEvents() = default;

void TableEvents::OnTableInformationReceived(const YarvelTableInfoStruct& info) {
    // If the player has left this table and now returns to it, the state is TABLE_DESTROYED. The table then counts as
    // new.
    const bool isNew = !table_.isCurrentTable(info.tableJid) || model()->getGameState() == TABLE_DESTROYED;
    if (isNew && !seat().hears(info.tableJid)) return;
    if (leadsAwayFrom(info)) return joining_.leaveForLink();

    const Seat::Wish wish = seat().hears(info.tableJid) && seat().wish ? *seat().wish : Seat::Wish{};
    // The server may have removed the player from the previous table without a message. The lobby then still shows a
    // page for that table, so the page is closed here.
    LobbyScreen* const roomBefore = isNew && table_.currentGame() ? screen_.runningLobby() : nullptr;
    if (roomBefore) roomBefore->resetBackToGameSelection();
    questions_.resetQuestionFlow();
    table_.setMaxNumberOfQuestionsInRound(info.maxNumOfQuestions);
    const std::shared_ptr<YarvelGame> game = createYarvelGameFromTableInfo(info);
    table_.setCurrentGame(game);
    if (roomBefore) navigation_.OnJoinPublicTableSuccess();  // opens the lobby's page for the new table
    // The player may have joined by a link or a code while the banner with the invitation is still open.
    banners_.remove(Banner::Kind::Challenge, game->getTableId());
    wallet_.setMoney(info.money);
    if (!wish.invitees.empty()) invitations_.sendGameChallenge(game->getTableId(), wish.invitees);
    showTable(*game, isNew, wish.plays);
    joining_.arrive(info.tableJid);
}

// Returns whether the player has followed a link to another party while they were disconnected from this table. Returns
// false if the saved link leads to this table, because then the player has already joined, and only the server's reply
// was lost.
bool TableEvents::leadsAwayFrom(const YarvelTableInfoStruct& info) const {
    if (!seat().isReturning()) return false;
    const std::string party = engine::settings().getText(keys::kParkedPartyCode);
    return !party.empty() && party != info.tableInvitePassword && party != info.tableJid;
}

std::shared_ptr<YarvelGame> TableEvents::createYarvelGameFromTableInfo(const YarvelTableInfoStruct& info) const {
    auto game = std::make_shared<YarvelGame>(*host_);
    game->initWithTableInfoStruct(info);
    return game;
}

// If a game is running, opens the play scene, unless that scene already shows this table. If no game is running, does
// not change the scene: an open play scene switches to the lobby itself.
void TableEvents::showTable(const YarvelGame& game, bool isNew, std::optional<bool> plays) {
    auto* play = screen_.runningPlay();
    if (!isInPlay(game.getGameState())) {
        finishTableStart(plays);
    } else if (play && !isNew) {
        play->resetButtons();
        finishTableStart(plays);
        navigation_.resyncScene();
    } else {
        navigation_.playGate().wait([this, plays] { finishTableStart(plays); });
        navigation_.showGamePlayScene();
    }
}

void TableEvents::finishTableStart(std::optional<bool> plays) {
    navigation_.playGate().clear();
    if (!table_.currentGame()) return;  // the player has left the table while its scene was opening

    YarvelGame& game = *model();
    game.addOnIncomingNetworkEvent({Event::TableShown});
    if (auto* play = screen_.runningPlay()) play->createElementsIfMissing();
    if (!plays) return;
    // Only watching is set here, because the server decides who plays.
    if (!*plays) game.setMyStatus(STATUS_WATCHING);
    party_.activatePlayer(game.getTableId(), *plays);
}

void TableEvents::OnTableUpdateReceived(const YarvelTableUpdate& update) {
    if (!update.kill) return;
    const bool isAwaited = seat().isOnWay() ? seat().isAt(update.sender) : !table_.currentGame();
    if (table_.isCurrentTable(update.sender)) {
        onCurrentTableClosed(update);
    } else if (isAwaited && seat().hears(update.sender)) {
        joining_.turnBack(update.message, 2);
    }
    joining_.loseSeat(update.sender);
    banners_.removeNotificationWithMessage(kYouAreAdmin);
}

void TableEvents::onCurrentTableClosed(const YarvelTableUpdate& update) {
    model()->addOnIncomingNetworkEvent({Event::TableClosed, std::make_shared<YarvelTableUpdate>(update)});
    auto* lobby = screen_.runningLobby();
    if (!lobby) return navigation_.goBackToGameSelection();

    lobby->resetBackToGameSelection();
    if (seat().wish) navigation_.OnJoinPublicTableSuccess();
    if (!update.message.empty()) banners_.showNotificationMessage(update.message, kBannerSeconds, true);
}

void TableEvents::OnNewPlayerJoined(const YarvelPlayerStruct& player) {
    if (!table_.isCurrentTable(player.sender)) return;
    YarvelGame& game = *model();
    if (!player.playerId.empty()) pictures_.getSpriteForId(player.playerId);  // starts the download of the picture
    if (isParty(game) && me_.getMineInfo() && !me_.isMe(player.playerId)) tellOfPresence(player.name + " has joined");
    game.insertOnIncomingNetworkEvent({Event::PlayerJoined, std::make_shared<CPPPlayerInfo>(PlayerInfoOf(player))});
}

void TableEvents::OnLeaveTableReceived(std::unique_ptr<SeatUpdate> leave) {
    if (!table_.isCurrentTable(leave->sender)) return;
    YarvelGame& game = *model();
    const std::string newAdmin = leave->tableOwner;
    if (!newAdmin.empty()) {
        game.setPartyAdmin(newAdmin);
        nearby_.publishAnew();
    }
    announceLeaving(game, leave->leave);
    const bool hasLostSeat = me_.isMe(leave->leave);
    game.addOnIncomingNetworkEvent({Event::PlayerLeft, std::move(leave)});
    if (!newAdmin.empty()) announceNewAdmin(newAdmin);
    if (hasLostSeat) joining_.doubtSeat();
}

void TableEvents::tellOfPresence(const std::string& text) const {
    banners_.show({.kind = Banner::Kind::Presence, .text = text, .seconds = kBannerSeconds});
}

void TableEvents::announceLeaving(const YarvelGame& game, const std::string& playerId) const {
    const YarvelGame::Player player = game.getPlayerInfoForId(playerId);
    if (!player) return;
    tellOfPresence(player->playerName + " has left" + (isParty(game) ? " the party" : ""));
}

void TableEvents::announceNewAdmin(const std::string& playerId) const {
    if (me_.isMe(playerId)) {
        banners_.showNotificationMessage(kYouAreAdmin, kBannerSeconds, true);
    } else if (const auto known = host_->findFriend(playerId)) {
        banners_.showNotificationMessage(known->GetFriendName() + " is the new Admin", kBannerSeconds, true);
    }
}

void TableEvents::OnGameInfoReceived(std::unique_ptr<YarvelGameInfo> info) {
    table_.setMaxNumberOfQuestionsInRound(info->maxNumOfQuestions);  // applies to all tables
    if (!table_.isCurrentTable(info->sender)) return;
    model()->insertOnIncomingNetworkEvent({Event::GameInfo, std::move(info)});
}

}  // namespace roles
