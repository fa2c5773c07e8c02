#include "controller/play/profiles.h"

#include "controller/flow/navigation.h"
#include "controller/overlays/panel_sounds.h"
#include "controller/role_body.h"
#include "engine/sound/audio.h"
#include "platform/deployment.h"
#include "protocol/social/player_requests.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kLoading[] = "loading";

}  // namespace

void Profiles::showInfoDialog() {
    if (Dialog* partyInfo = dialogs_.findVisibleDialog(DialogSlot::PartyInfo)) {
        partyInfo->node().setVisible(false);
        return;
    }
    panels_.hideAnyOpenLayers();
    dialogs_.openDialog(DialogSlot::Info);
    engine::playEffect(kPanelOpenSound);
}

void Profiles::getPlayerInfo(const std::string& tableId, const std::string& playerId) {
    if (table_.isCurrentTable(tableId)) {
        model()->getPlayerInfo(playerId);
    } else if (!tableId.empty() || table_.currentGame() || !me_.getMineInfo()) {
        navigation_.showNetworkRetryDialog();
    } else {
        GetPlayerInfo(g_mainApp->GetClientSettings().game_server, me_.myBareJid());
    }
}

void Profiles::GetPlayerInfo(const std::string& to, const std::string& playerId) {
    Dialog* open = dialogs_.findDialog(DialogSlot::Info);
    if (!open) return;
    // A timer of the dialog owns the notice, so that the notice disappears when the dialog closes. The reply may arrive
    // much later, or never.
    open->node().schedule(kLoading, 0, [notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading")] {});
    request<game_tasks::GetPlayerInfoTask>(
        [to, playerId](auto& task) { task.GetPlayerInfo(buzz::Jid(to), playerId); },
        [this, card = engine::Weak(open)](bool ok, const YarvelPlayerStruct& profile) {
            if (!card) return;
            card->node().unschedule(kLoading);
            if (!ok) return OnGetPlayerInfoError(profile.error);
            OnGetPlayerInfoSuccess(profile);
        });
}

void Profiles::OnGetPlayerInfoSuccess(const YarvelPlayerStruct& profile) const {
    const bool stillOfInterest = table_.isCurrentTable(profile.sender) || me_.isMe(profile.playerId);
    if (stillOfInterest) updatePlayerInfoDialogForPlayerInfo(profile);
}

void Profiles::OnGetPlayerInfoError(const std::string& error) const {
    dialogs_.removeInfoDialog();
    dialogs_.showError(error, 2);
}

void Profiles::updatePlayerInfoDialogForPlayerInfo(const YarvelPlayerStruct& profile) const {
    if (auto* dialog = dialogs_.findDialog<ProfileDialog>(DialogSlot::Info)) dialog->updateProfileInfo(profile);
}

void Profiles::OnVcardInfoSuccess(const VCardInfoStrt& card) {
    const std::string id = card.fb_id + "@" + card.domain;
    if (auto* lobby = screen_.runningLobby(); lobby && !card.avatar_path.empty()) {
        lobby->updateParallaxPageView(id, card.avatar_path, "");
    }
    // The play scene needs the pictures, too, because a player who joins a running game has not loaded them in the
    // lobby.
    if (auto* play = screen_.runningPlay(); play && !card.avatar_path.empty()) {
        if (me_.isMe(id)) play->refreshPlayerAvatar();
        play->updateGamePlayPageView(id, card.avatar_path, "");
    }
    if (auto* nearby = panels_.findOpenPanel<NearbyPanel>(PanelKind::Nearby)) nearby->updatePlayerAvatars(id, "");
    if (auto* board = panels_.findOpenPanel<LeaderBoardPanel>(PanelKind::LeaderBoard)) board->updateAvatarForID(id, "");
    banners_.updateChallengerPicture(id, "");
    if (auto* alerts = panels_.findOpenPanel<AlertsPanel>(PanelKind::Alerts)) alerts->updatePicURL("", id);

    if (card.fb_id == g_mainApp->GetClientSettings().user) {
        takeOwnCard(card);
    } else if (const auto known = g_mainApp->GetFriendStore().GetFriend(card.fb_id)) {
        known->SetAvatarImagePath(card.avatar_path);
        known->SetFriendName(card.nickname);
    }

    CallBackHandler* scene = screen_.currentHandler();
    if (scene && table_.currentGame() && !card.fb_id.empty() && !card.domain.empty()) scene->updateAvatarForID(id);
}

void Profiles::takeOwnCard(const VCardInfoStrt& card) const {
    if (const auto me = me_.getMineInfo()) {
        me->SetAvatarImagePath(card.avatar_path);
        if (me_.isLoggedInViaGuest() && !card.nickname.empty()) {
            me->SetFriendName(card.nickname);
            engine::settings().setText(keys::kGuestNickName, card.nickname);
        }
    }
    screen_.refreshMineAvatar();
    if (auto* dialog = dialogs_.findDialog<GuestNameDialog>(DialogSlot::EditGuestName)) dialog->refreshPlayerAvatar();
}

void Profiles::getVcardInfoForWeb(std::vector<std::string> ids) {
    const buzz::Jid service(quobi::deployment().text("domains", "web"));
    request<game_tasks::GetVcardForIdNotifierTask>(
        [service, ids = std::move(ids)](auto& task) { task.sendIds(service, ids); },
        [this](bool ok, const VcardInfoForWebStruct& answer) {
            if (ok) onGetVcardInfoForWebSucess(answer);
        });
}

void Profiles::onGetVcardInfoForWebSucess(const VcardInfoForWebStruct& answer) const {
    auto* lobby = screen_.runningLobby();
    if (!lobby) return;
    std::string cards;
    for (const std::string& card : answer.cards) cards += card + ";";
    lobby->notifyVcardInfoToWebView(cards);
}

}  // namespace roles
