#include "controller/social/friends.h"

#include "controller/content/pictures.h"
#include "controller/role_body.h"
#include "platform/device/game_helper.h"
#include "platform/text/md5.h"
#include "session/main_app.h"
#include "table/same_address.h"

namespace roles {
namespace {

constexpr int kLongestNameInBanner = 16;
constexpr int kSecondsOfBanner = 2;

std::shared_ptr<CFriend> recordOf(const FriendInfo& entry) {
    return std::make_shared<CFriend>(entry.name, entry.fb_id, entry.jabber_id, entry.status);
}

// Returns the player's account id at Facebook or Google.
std::string accountOf(const FriendInfo& entry) {
    constexpr std::string_view kPrefix = "fb_";
    const std::size_t prefix = entry.fb_id.find(kPrefix);
    return prefix == std::string::npos ? entry.fb_id : entry.fb_id.substr(prefix + kPrefix.size());
}

bool isOwnGuest(const FriendInfo& entry) {
    return OwnPlayer::isLoggedInViaGuest() && !entry.fb_id.empty() &&
           entry.fb_id == g_mainApp->GetClientSettings().user;
}

}  // namespace

Friends::Friends(const Basics& basics, Pictures& pictures) : Role(basics), pictures_(pictures) {
    me_.SignalAccountChanged.connect([this] { clearOnlinePlayers(); });
}

void Friends::UpdateFriendsList(const std::vector<FriendInfo>& entries) {
    for (const FriendInfo& entry : entries) {
        if (isOwnGuest(entry)) {
            takeOwnGuest(entry);
        } else if (isOwnAccount(entry)) {
            takeOwnAccount(entry);
        } else {
            takeFriend(entry);
        }
    }
    dialogs_.setInvitesLoading(false);
}

bool Friends::isOwnAccount(const FriendInfo& entry) const {
    const std::string account = me_.isLoggedInViaGoogle() ? quobi::md5(g_mainApp->account().google_user_id())
                                                          : engine::settings().getText(keys::kFacebookUserId);
    return (!account.empty() && account == accountOf(entry)) ||
           sameAddress(entry.jabber_id, g_mainApp->GetJabber().GetMyJid().Str());
}

void Friends::takeOwnAccount(const FriendInfo& entry) {
    g_mainApp->GetFriendStore().AddFriend(recordOf(entry));
    const auto own = recordOf(entry);
    own->SetAvatarImagePath(CMainApp::GetImageCacheFilePath() + own->GetJid().node() + ".png");
    me_.setMineInfo(own);
    screen_.updateChips();
    const std::string facebookId = engine::settings().getText(keys::kFacebookUserId);
    if (!facebookId.empty()) pictures_.addToFacebookAvatarImageQueue(facebookId);
    screen_.refreshMineAvatar();
}

void Friends::takeOwnGuest(const FriendInfo& entry) {
    g_mainApp->GetFriendStore().AddFriend(recordOf(entry));
    me_.setMineInfo(recordOf(entry));
    const std::string nickname = engine::settings().getText(keys::kGuestNickName);
    if (nickname.empty()) {
        screen_.refreshMineAvatar();
    } else {
        me_.setVcard(nickname, engine::settings().getText(keys::kGuestAvatar));
    }
}

void Friends::takeFriend(const FriendInfo& entry) {
    CFriendStore& store = g_mainApp->GetFriendStore();
    if (const auto known = store.GetFriendByJabberId(entry.jabber_id)) announcePresence(*known, entry);
    const auto stored = store.AddFriend(recordOf(entry));
    if (stored->isLocalFriend()) stored->SetFriendName(entry.name);
    if (!entry.vcard.empty()) pictures_.addToFacebookAvatarImageQueue(entry.jabber_id);
}

void Friends::announcePresence(CFriend& known, const FriendInfo& entry) {
    const bool online = entry.status == "online";
    const bool changed = entry.status != known.status();
    if (entry.status.empty() || (!changed && !online)) return;

    const std::string name = GameHelper::getInstance()->getTrimmedStringWithRange(entry.name, kLongestNameInBanner);
    banners_.show({.kind = Banner::Kind::Presence,
                   .text = name + " is " + entry.status,
                   .key = entry.jabber_id,
                   .seconds = kSecondsOfBanner,
                   .persist = online});
    known.setStatus(online ? "online" : "offline");
    if (online) {
        setOnlinePlayersList(known.GetJid().Str());
    } else {
        onlinePlayers_.erase(known.GetJid().Str());
    }
    animateHTHBUtton();
    auto* board = panels_.findOpenPanel<LeaderBoardPanel>(PanelKind::LeaderBoard);
    if (board && changed) board->reload();
}

void Friends::setOnlinePlayersList(const std::string& jid) {
    if (!me_.isMe(jid)) onlinePlayers_.insert(jid);
}

void Friends::animateHTHBUtton() const {
    if (LobbyScreen* lobby = screen_.runningLobby()) lobby->AnimateHTHButton(!onlinePlayers_.empty());
}

}  // namespace roles
