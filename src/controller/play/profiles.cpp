/*
 * Loads player profiles and pictures and hands them to whichever dialogs, panels and scenes are
 * open when they arrive. For a profile, the info dialog has to be open first, because the request
 * to a server is sent only if that dialog exists, and its reply fills the same dialog. Picture
 * cards arrive separately and are spread to the visible views, then written to the player's own
 * record or a friend's. Replies can come late, so the handlers look up their targets again and
 * skip those that are gone.
 */
#include "controller/play/profiles.h"

#include "controller/flow/navigation.h"
#include "controller/overlays/panel_sounds.h"
#include "controller/role_includes.h"
#include "engine/sound/audio.h"
#include "platform/deployment_config.h"
#include "protocol/social/player_requests.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kLoadingNoticeTimer[] = "loading";

}  // namespace

void Profiles::showInfoDialog() {
    // A visible party dialog takes precedence: this call only hides it, without closing it, and
    // opens no profile.
    if (Dialog* partyInfo = dialogs_.findVisibleDialog(DialogSlot::PartyInfo)) {
        partyInfo->node().setVisible(false);
        return;
    }
    panels_.hideAnyOpenLayers();
    dialogs_.openDialog(DialogSlot::Info);
    engine::playEffect(kPanelOpenSound);
}

// Asks the current table's model if the id matches. An id of another table, a game in progress or
// a missing own record leads to the retry dialog instead.
void Profiles::getPlayerInfo(const std::string& tableId, const std::string& playerId) {
    if (table_.isCurrentTable(tableId)) {
        model()->getPlayerInfo(playerId);
    } else if (!tableId.empty() || table_.currentGame() || !me_.getMineInfo()) {
        navigation_.showNetworkRetryDialog();
    } else {
        // Without a table, `playerId` is ignored and the player's own profile is requested.
        GetPlayerInfo(g_mainApp->GetClientSettings().game_server, me_.myBareJid());
    }
}

void Profiles::GetPlayerInfo(const std::string& to, const std::string& playerId) {
    Dialog* openDialog = dialogs_.findDialog(DialogSlot::Info);
    if (!openDialog) return;
    // The dialog keeps the notice in a timer until the reply arrives. If the dialog closes earlier, the notice
    // disappears with it.
    openDialog->node().schedule(kLoadingNoticeTimer, 0,
                                [notice = dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading")] {});
    request<game_tasks::GetPlayerInfoTask>(
        [to, playerId](auto& task) { task.GetPlayerInfo(buzz::Jid(to), playerId); },
        [this, dialog = engine::Weak(openDialog)](bool ok, const YarvelPlayerStruct& profile) {
            // The weak reference is empty once this dialog is gone, so a late reply cannot fill or
            // close a dialog that was opened afterwards.
            if (!dialog) return;
            // Destroys the timer's callback and the notice it holds, before the profile or an
            // error appears.
            dialog->node().unschedule(kLoadingNoticeTimer);
            if (!ok) return OnGetPlayerInfoError(profile.error);
            OnGetPlayerInfoSuccess(profile);
        });
}

void Profiles::OnGetPlayerInfoSuccess(const YarvelPlayerStruct& profile) const {
    // Drops replies from a table that the player has left, but accepts their own profile from any
    // sender.
    const bool isStillRelevant = table_.isCurrentTable(profile.sender) || me_.isMe(profile.playerId);
    if (isStillRelevant) updatePlayerInfoDialogForPlayerInfo(profile);
}

void Profiles::OnGetPlayerInfoError(const std::string& error) const {
    dialogs_.removeInfoDialog();
    dialogs_.showError(error, 2);
}

void Profiles::updatePlayerInfoDialogForPlayerInfo(const YarvelPlayerStruct& profile) const {
    if (auto* dialog = dialogs_.findDialog<ProfileDialog>(DialogSlot::Info)) dialog->updateProfileInfo(profile);
}

void Profiles::OnVcardInfoSuccess(const VCardInfoStrt& card) {
    // For example, "42" and "d" give "42@d". Views use this full id, while the friend store below
    // uses only "42".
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
    // Takes the picture first and the id second, unlike the calls above.
    if (auto* alerts = panels_.findOpenPanel<AlertsPanel>(PanelKind::Alerts)) alerts->updatePicURL("", id);

    if (card.fb_id == g_mainApp->GetClientSettings().user) {
        applyOwnVcard(card);
    } else if (const auto friendRecord = g_mainApp->GetFriendStore().GetFriend(card.fb_id)) {
        friendRecord->SetAvatarImagePath(card.avatar_path);
        friendRecord->SetFriendName(card.nickname);
    }

    CallBackHandler* scene = screen_.currentHandler();
    // If either part were empty, the id would be incomplete, such as "@d".
    if (scene && table_.currentGame() && !card.fb_id.empty() && !card.domain.empty()) scene->updateAvatarForID(id);
}

void Profiles::applyOwnVcard(const VCardInfoStrt& card) const {
    if (const auto me = me_.getMineInfo()) {
        me->SetAvatarImagePath(card.avatar_path);
        // Only guests take their name from the card, and an empty nickname keeps the present one.
        if (me_.isLoggedInViaGuest() && !card.nickname.empty()) {
            me->SetFriendName(card.nickname);
            engine::settings().setText(keys::kGuestNickName, card.nickname);
        }
    }
    screen_.refreshMineAvatar();
    if (auto* dialog = dialogs_.findDialog<GuestNameDialog>(DialogSlot::EditGuestName)) dialog->refreshPlayerAvatar();
}

void Profiles::getVcardInfoForWeb(std::vector<std::string> ids) {
    const buzz::Jid service(quobi::deploymentConfig().serviceDomain("web"));
    request<game_tasks::GetVcardForIdNotifierTask>(
        [service, ids = std::move(ids)](auto& task) { task.sendIds(service, ids); },
        [this](bool ok, const VcardInfoForWebStruct& reply) {
            if (ok) onGetVcardInfoForWebSucess(reply);
        });
}

void Profiles::onGetVcardInfoForWebSucess(const VcardInfoForWebStruct& reply) const {
    auto* lobby = screen_.runningLobby();
    if (!lobby) return;
    std::string cards;
    // Each card ends with a semicolon, so "a" and "b" become "a;b;".
    for (const std::string& card : reply.vcards) cards += card + ";";
    lobby->notifyVcardInfoToWebView(cards);
}

}  // namespace roles
