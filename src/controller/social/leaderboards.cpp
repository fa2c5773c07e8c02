/*
 * Requests the friends' leaderboard and the global one from the game server, and keeps the replies
 * for the panel and other roles. A friends' reply first updates the session's friend store, then
 * opens the panel if that was asked for, and at last passes the online friends to the friends
 * role. Opening a panel that does not exist yet also requests the global lists, which arrive
 * separately and update the panel if it is still there.
 */
#include "controller/social/leaderboards.h"

#include "controller/role_includes.h"
#include "controller/social/friends.h"
#include "protocol/social/leaderboard_requests.h"
#include "session/main_app.h"

namespace roles {
namespace {

// The node is the part of a Jabber ID before '@'. A Facebook player is recognized by the stored
// Facebook user ID, a guest by the user name in the client settings.
bool isOwnNode(const std::string& node) {
    return node == engine::settings().getText(keys::kFacebookUserId) ||
           (OwnPlayer::isLoggedInViaGuest() && node == g_mainApp->GetClientSettings().user);
}

void saveFriend(const YarvelLeaderInfoStruct& leader) {
    CFriendStore& store = g_mainApp->GetFriendStore();
    // A friend who is already stored gets only the new picture. The stored name stays as it is.
    if (const auto known = store.GetFriendByJabberId(leader.user)) return known->setImageLink(leader.image);
    // "anna@host" gives "anna". Without an '@', find returns npos and the whole text is kept.
    const std::string node = leader.user.substr(0, leader.user.find('@'));
    // Without this check, the player's own leaderboard entry would be stored as a friend.
    if (isOwnNode(node)) return;
    auto added = std::make_shared<CFriend>(leader.name, node, leader.user, "");
    added->setImageLink(leader.image);
    store.AddFriend(std::move(added));
}

}  // namespace

Leaderboards::Leaderboards(const CommonRoles& commonRoles, Friends& friends) : Role(commonRoles), friends_(friends) {
    me_.SignalLoggedOut.connect([this] { leaderBoardInfo_.friends.clear(); });
}

void Leaderboards::getLeaderBoard(bool show) {
    if (panels_.closePanel(PanelKind::LeaderBoard)) return;
    const Notice notice = show ? dialogs_.showMessageDialog(POPUP_TYPE::Message, "Loading") : nullptr;
    request<game_tasks::YarvelGetLeaderBoardTask>(
        [](auto& task, const buzz::Jid& gameServer) {
            // Prevents a missing reply from ending the login. Otherwise the next login would send this request again,
            // and could end for the same reason.
            task.keeps_login_without_reply = true;
            task.GetLeaderBoard(gameServer);
        },
        [this, show, notice, isScreenUnchanged = popUpQueue_.makeScreenUnchangedCheck()](
            bool ok, const YarvelLeaderBoardInfo& info) {
            // The screen is checked when the reply arrives. If the player has moved on, the result
            // is still stored, but neither the panel nor the error appears.
            if (!ok) return OnGetYarvelLeaderBoardError(info.error, show && isScreenUnchanged());
            OnGetYarvelLeaderBoardSuccess(info, show && isScreenUnchanged());
        });
}

void Leaderboards::OnGetYarvelLeaderBoardSuccess(const YarvelLeaderBoardInfo& info, bool show) {
    leaderBoardInfo_.friends = info.friends;
    // The friend store must be filled before the loop over online friends below, which looks up
    // each player there.
    for (const YarvelLeaderInfoStruct& leader : info.friends) saveFriend(leader);
    if (show) showLeaderBoard(info);

    // The online list is built anew, so friends who have gone offline since the last reply drop
    // out.
    friends_.clearOnlinePlayers();
    for (const YarvelLeaderInfoStruct& leader : info.friends) {
        const auto known = g_mainApp->GetFriendStore().GetFriendByJabberId(leader.user);
        if (known && known->isOnline()) friends_.setOnlinePlayersList(known->GetJid().Str());
    }
    friends_.animateHTHBUtton();
}

void Leaderboards::OnGetYarvelLeaderBoardError(const std::string& error, bool show) {
    leaderBoardInfo_.error = error;
    if (show) dialogs_.showError(error);
}

void Leaderboards::showLeaderBoard(const YarvelLeaderBoardInfo& info) {
    if (!me_.isLoggedInViaFacebook()) return dialogs_.showError("Login via Facebook to get the Leaderboard.", 2);
    // This must come before openPanel, which would make the check fail. A panel that exists
    // already is given the new friends' list without another global request.
    if (!panels_.findPanel(PanelKind::LeaderBoard)) getYarvelGlobalLeaderBoard();
    panels_.openPanel<LeaderBoardPanel>(PanelKind::LeaderBoard, [&](LeaderBoardPanel& panel) { panel.setList(info); });
}

void Leaderboards::getYarvelGlobalLeaderBoard() {
    request<game_tasks::YarvelGetGlobalLeaderboardTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.GetGlobalLeaderBoard(gameServer); },
        [this](bool ok, const YarvelLeaderBoardInfo& info) {
            // A failed request changes nothing: the earlier global lists stay.
            if (ok) OnGetYarvelGlobalLeaderBoardSuccess(info);
        });
}

void Leaderboards::OnGetYarvelGlobalLeaderBoardSuccess(const YarvelLeaderBoardInfo& info) {
    topPlayers_ = info.topPlayers;
    playersNearOwnRank_ = info.playersNearOwnRank;
    // The player may have closed the panel before the reply came. The update call passes no data,
    // so the lists are stored first.
    if (auto* panel = panels_.findPanel<LeaderBoardPanel>(PanelKind::LeaderBoard)) panel->updateGlobalLeaderboard();
}

}  // namespace roles
