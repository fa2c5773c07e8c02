#include "controller/social/friends.h"

#include <filesystem>

#include "controller/content/player_pictures.h"
#include "controller/role_includes.h"
#include "platform/device/game_helper.h"
#include "platform/files/writable_files.h"
#include "platform/text/md5.h"
#include "platform/text/name_in_sentence.h"
#include "session/main_app.h"
#include "table/bare_jid.h"

namespace roles {
namespace {

constexpr int kMaxNameLength = 16;
constexpr int kBannerSeconds = 2;

std::shared_ptr<CFriend> makeFriendRecord(const FriendInfo& entry) {
    return std::make_shared<CFriend>(entry.name, entry.fb_id, entry.jabber_id, entry.status);
}

// Returns the player's id without the prefix "fb_".
std::string accountIdOf(const FriendInfo& entry) {
    constexpr std::string_view kPrefix = "fb_";
    const std::size_t prefix = entry.fb_id.find(kPrefix);
    return prefix == std::string::npos ? entry.fb_id : entry.fb_id.substr(prefix + kPrefix.size());
}

bool isOwnGuest(const FriendInfo& entry) {
    return OwnPlayer::isLoggedInViaGuest() && !entry.fb_id.empty() &&
           entry.fb_id == g_mainApp->GetClientSettings().user;
}

// The game first saves a restored picture as a .jpg file. Such a file may be deleted when it is old, or when another
// account is used. So this function copies the picture to the .png file, which the game keeps. It does not rename the
// .jpg file, because a view may be loading it. If the disk is full, the next login tries again.
void copyRestoredPictureToPng() {
    engine::Settings& settings = engine::settings();
    std::filesystem::path file = settings.getText(keys::kGuestAvatar);
    if (file.extension() != ".jpg") return;
    const std::string picture = engine::readFile(file.string());
    file.replace_extension(".png");
    // Earlier versions of the game did not copy the picture. If they have deleted the .jpg file, the .png file usually
    // exists, because it is written when the player's picture is published.
    const bool hasPng = picture.empty() ? engine::fileExists(file.string()) : quobi::replaceFile(file, picture);
    if (hasPng) settings.setText(keys::kGuestAvatar, file.string());
}

}  // namespace

Friends::Friends(const CommonRoles& commonRoles, PlayerPictures& pictures)
    : Role(commonRoles), playerPictures_(pictures) {
    me_.SignalAccountChanged.connect([this] { clearOnlinePlayers(); });
}

void Friends::UpdateFriendsList(const std::vector<FriendInfo>& entries) {
    for (const FriendInfo& entry : entries) {
        if (isOwnGuest(entry)) {
            updateOwnGuestAccount(completeOwnEntry(entry));
        } else if (isOwnAccount(entry)) {
            updateOwnAccount(completeOwnEntry(entry));
        } else {
            updateFriend(entry);
        }
    }
    dialogs_.setFriendListLoading(false);
}

bool Friends::isOwnAccount(const FriendInfo& entry) const {
    const std::string account = me_.isLoggedInViaGoogle() ? quobi::md5(g_mainApp->account().google_user_id())
                                                          : engine::settings().getText(keys::kFacebookUserId);
    return (!account.empty() && account == accountIdOf(entry)) ||
           isSameBareJid(entry.jabber_id, g_mainApp->GetJabber().GetMyJid().Str());
}

// The server may leave out fields of the player's own entry. These keep the values that are already known.
FriendInfo Friends::completeOwnEntry(FriendInfo entry) const {
    const auto known = me_.getMineInfo();
    if (!known) return entry;
    if (entry.name.empty()) entry.name = known->GetFriendName();
    if (entry.fb_id.empty()) entry.fb_id = known->GetFriendId();
    if (entry.jabber_id.empty()) entry.jabber_id = known->GetJid().Str();
    return entry;
}

void Friends::updateOwnAccount(const FriendInfo& entry) {
    g_mainApp->GetFriendStore().AddFriend(makeFriendRecord(entry));
    const auto own = makeFriendRecord(entry);
    own->SetAvatarImagePath(CMainApp::GetImageCacheFilePath() + own->GetJid().node() + ".png");
    me_.setPlayerRecord(own);
    screen_.updateChips();
    const std::string facebookId = engine::settings().getText(keys::kFacebookUserId);
    if (!facebookId.empty()) playerPictures_.addToFacebookAvatarImageQueue(facebookId);
    screen_.refreshMineAvatar();
}

void Friends::updateOwnGuestAccount(const FriendInfo& entry) {
    g_mainApp->GetFriendStore().AddFriend(makeFriendRecord(entry));
    me_.setPlayerRecord(makeFriendRecord(entry));
    const engine::Settings& settings = engine::settings();
    const std::string name = settings.getText(keys::kGuestNickName);
    const bool hasChosenNothing = g_mainApp->HasMadeUpGuestName() && settings.getText(keys::kGuestAvatar).empty();
    const bool isMadeUpNamePublished = hasChosenNothing && entry.name == name;
    if (name.empty() || isMadeUpNamePublished) {
        screen_.refreshMineAvatar();
    } else if (hasChosenNothing) {
        requestOwnGuestCard();
    } else {
        publishOwnGuestCard();
    }
}

// If the player has installed the game again, the server still has the card that they had before. So this restores
// their name and picture from it. Publishes the made-up name only if the card contains no name, or one that reveals the
// device's id.
void Friends::requestOwnGuestCard() const {
    request<buzz::GetVcardInfoTask>(
        [card = VCardInfoStrt{.avatar_path = CMainApp::GetImageCacheFilePath(),
                              .fb_id = me_.getMineInfo()->GetFriendId(),
                              .domain = buzz::Jid(me_.myJid()).domain()}](auto& task, const buzz::Jid& gameServer) {
            task.SendGetVcard(card, gameServer);
        },
        [this](bool, const VCardInfoStrt& card) {
            engine::Settings& settings = engine::settings();
            if (!card.nickname.empty()) {
                // The player may have chosen another name or picture since the request.
                if (g_mainApp->HasMadeUpGuestName()) settings.setText(keys::kGuestNickName, card.nickname);
                if (settings.getText(keys::kGuestAvatar).empty() && engine::fileExists(card.avatar_path))
                    settings.setText(keys::kGuestAvatar, card.avatar_path);
                copyRestoredPictureToPng();
                g_mainApp->EnsureGuestName();
            }
            if (settings.getText(keys::kGuestNickName) != card.nickname) return publishOwnGuestCard();
            screen_.refreshMineAvatar();
        });
}

void Friends::publishOwnGuestCard() const {
    copyRestoredPictureToPng();
    const engine::Settings& settings = engine::settings();
    me_.setVcard(settings.getText(keys::kGuestNickName), settings.getText(keys::kGuestAvatar));
}

void Friends::updateFriend(const FriendInfo& entry) {
    CFriendStore& store = g_mainApp->GetFriendStore();
    if (const auto known = store.GetFriendByJabberId(entry.jabber_id)) updateFriendPresence(*known, entry);
    const auto stored = store.AddFriend(makeFriendRecord(entry));
    if (stored->isLocalFriend()) stored->SetFriendName(entry.name);
    if (!entry.vcard.empty()) playerPictures_.addToFacebookAvatarImageQueue(entry.jabber_id);
}

void Friends::updateFriendPresence(CFriend& friendRecord, const FriendInfo& entry) {
    const bool online = entry.status == "online";
    const bool changed = entry.status != friendRecord.status();
    if (entry.status.empty() || (!changed && !online)) return;

    const std::string& fullName = entry.name.empty() ? friendRecord.GetFriendName() : entry.name;
    const std::string name = GameHelper::getInstance()->getTrimmedStringWithRange(fullName, kMaxNameLength);
    if (!name.empty()) {
        banners_.show({.kind = Banner::Kind::Presence,
                       .text = quobi::nameInSentence(name) + " is " + entry.status,
                       .key = entry.jabber_id,
                       .seconds = kBannerSeconds,
                       .persist = online});
    }
    friendRecord.setStatus(online ? "online" : "offline");
    if (online) {
        setOnlinePlayersList(friendRecord.GetJid().Str());
    } else {
        onlinePlayers_.erase(friendRecord.GetJid().Str());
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
