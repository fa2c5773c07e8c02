/*
 * Supplies sprites for players and fills them as soon as a picture is available. loadPlayerPicture
 * prefers what is close at hand: a cached file comes before a known URL, and the server is asked
 * last, though the local player's own Facebook picture precedes them all. A URL from the server
 * passes through onGetImageURLSuccess, which saves it, starts the download and updates the views.
 * Two sets of names control the vCards: one prevents repeated requests, the other lists the files
 * to delete after the table.
 */
#include "controller/content/player_pictures.h"

#include <algorithm>
#include <cstdio>

#include "controller/role_includes.h"
#include "engine/pictures/sprite.h"
#include "platform/deployment_config.h"
#include "platform/device/game_helper.h"
#include "platform/web/lifetimes.h"
#include "protocol/social/player_requests.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kDefaultIcon[] = "defaultplayericon.png";

// Width and height are both set to `side`, so 100 for the account "12" gives a URL that ends in
// "/12/picture?width=100&height=100".
std::string facebookPictureUrl(const std::string& facebookId, int side) {
    const std::string pixels = std::to_string(side);
    return "https://" + quobi::deploymentConfig().text("hosts", "facebook_pictures") + "/" + facebookId +
           "/picture?width=" + pixels + "&height=" + pixels;
}

// Returns the path of the player's cached picture, or "" if there is none.
std::string cachedPicturePath(const std::string& name) {
    // Both the lookup and the deletion build a path from the name, so each of them first rejects a
    // name that is not a bare file name.
    if (!Downloads::isFileNameWithoutPath(name)) return "";
    // The order decides if several files exist: a .png hides a .jpg of the same player.
    for (const char* ending : {".png", ".jpg", ".jpeg"}) {
        const std::string file = CMainApp::GetImageCacheFilePath() + name + ending;
        if (engine::fileExists(file)) return file;
    }
    return "";
}

// Fits the picture to the size of the icon that it replaces, because the view has already scaled the sprite for that
// icon.
void setFittedTexture(engine::Sprite& sprite, engine::Ref<engine::Texture> picture) {
    // Width and height must be read first, because the picture is moved away below. Both sides are
    // scaled by the same factor. If the icon's longer side is 80, a picture of 160 by 320 gets the
    // factor 80 / 320 and becomes 40 by 80.
    const auto [width, height] = picture->size();
    const float iconSize = std::max(sprite.width(), sprite.height());
    const float longest = std::max(width, height);
    sprite.setTexture(std::move(picture));
    sprite.setContentSize({iconSize * width / longest, iconSize * height / longest});
}

}  // namespace

PlayerPictures::PlayerPictures(const CommonRoles& commonRoles) : Role(commonRoles) {
    // After a logout, each vCard may be requested once more. The list of names for the deletion is
    // kept until the table is left.
    me_.SignalLoggedOut.connect([this] { requestedVcards_.clear(); });
    table_.SignalTableLeft.connect([this] { deletePicturesOfNonFriends(); });
}

engine::Ref<engine::Sprite> PlayerPictures::getSpriteForId(const std::string& id) {
    auto sprite = engine::Sprite::fromFile(kDefaultIcon);
    loadPlayerPicture(id, sprite);
    return sprite;
}

// Can run several times for one sprite, because an invalid cached file starts it again. Each
// branch either fills this sprite or, in the last one, leaves the default icon in place and relies
// on a later update of the views.
void PlayerPictures::loadPlayerPicture(const std::string& id, const engine::Ref<engine::Sprite>& sprite) {
    const buzz::Jid jid(id);
    const bool isFacebookPlayer = jid.domain() == quobi::deploymentConfig().text("domains", "default");
    // Whether the id belongs to the local player matters below, so players of the default domain
    // have to wait for the local player's record.
    if (isFacebookPlayer && !me_.getMineInfo()) return;

    // An empty link means that no Facebook account is saved. The local player is then treated like
    // the others and gets the cached file or the known URL.
    if (const std::string own = getFbImageLinkForMainPlayer(); isFacebookPlayer && me_.isMe(id) && !own.empty()) {
        updateAvatarWithDownloadedImage(own, sprite);
    } else if (const std::string file = cachedPicturePath(jid.node()); !file.empty()) {
        openPictureFile(file, sprite, [this, id, sprite] { loadPlayerPicture(id, sprite); });
    } else if (const std::string url = knownPictureUrl(id); !url.empty()) {
        updateAvatarWithDownloadedImage(url, sprite);
    } else {
        retriveYarvelPlayerAvatarImageForId(id);
    }
}

void PlayerPictures::updateAvatarWithDownloadedImage(const std::string& url, engine::Ref<engine::Sprite> sprite) {
    // The lambda owns a reference to the sprite, so the sprite outlives a view that closes during
    // the download.
    const auto show = [sprite = std::move(sprite)](auto picture) { setFittedTexture(*sprite, std::move(picture)); };
    downloads_.downloadPicture(Downloads::makeUrgentRequest(url), show, Downloads::kMaxPlayerPictureSize);
}

engine::Ref<engine::Sprite> PlayerPictures::getAvatarImageFromCacheWithName(const std::string& name) {
    const std::string file = cachedPicturePath(name);
    // Null lets the caller tell a missing file from a picture that is still loading, for which a
    // sprite with the default icon is returned.
    if (file.empty()) return nullptr;
    auto sprite = engine::Sprite::fromFile(kDefaultIcon);
    openPictureFile(file, sprite, [] {});
    return sprite;
}

void PlayerPictures::openPictureFile(const std::string& file, engine::Ref<engine::Sprite> sprite,
                                     std::function<void()> onInvalidFile) {
    // The lambda copies the path, the sprite and the callback, because the picture can arrive
    // after this function has returned.
    pictureLoader_.loadFile(file, Downloads::kMaxPlayerPictureSize, [=](auto picture) {
        if (picture) return setFittedTexture(*sprite, std::move(picture));
        // If the file cannot be deleted, the callback is not called. loadPlayerPicture would find
        // the file again and never reach the next source.
        if (std::remove(file.c_str()) == 0) onInvalidFile();
    });
}

std::string PlayerPictures::knownPictureUrl(const std::string& playerId) const {
    // The local player's own record comes first. If it has no link, the current game's record is
    // used, and "" is returned if that is missing too.
    if (me_.isMe(playerId) && !me_.getMineInfo()->getImageLink().empty()) return me_.getMineInfo()->getImageLink();
    const YarvelGame* game = table_.currentGame();
    const auto player = game ? game->getPlayerInfoForId(playerId) : nullptr;
    return player ? player->getImageURL() : "";
}

// Writes to the records that knownPictureUrl reads. A player who is neither the local player nor
// in the current game has no record, so their URL is not kept.
void PlayerPictures::savePictureUrl(const std::string& playerId, const std::string& url) {
    if (me_.isMe(playerId)) return me_.getMineInfo()->setImageLink(url);
    const YarvelGame* game = table_.currentGame();
    if (const auto player = game ? game->getPlayerInfoForId(playerId) : nullptr) player->setImageURL(url);
}

void PlayerPictures::retriveYarvelPlayerAvatarImageForId(const std::string& id) {
    const buzz::Jid jid(id);
    const std::string name = jid.IsValid() ? jid.node() : id;
    // A cached file makes a request unnecessary, whoever the player is. While logged out, nothing
    // is requested and nothing is noted, so the request remains possible after the login.
    if (!cachedPicturePath(name).empty() || !me_.isLoggedIn()) return;
    if (me_.isSocialLogin(id)) return getImageURLForID(id);
    // Must come after the checks above. A name that was inserted without a request being sent
    // would block the player's vCard later.
    if (!requestedVcards_.insert(name).second) return;
    vcardsRequestedAtTable_.insert(name);
    // The vCard's picture goes to the cache folder, where cachedPicturePath finds it the next time
    // a view asks.
    CJabber::getInstance()->GetVcardInfo(
        {.avatar_path = CMainApp::GetImageCacheFilePath(), .fb_id = name, .domain = jid.domain()});
}

void PlayerPictures::getImageURLForID(const std::string& id) {
    request<game_tasks::GetImageURLTask>(
        [id](auto& task, const buzz::Jid& gameServer) {
            // A missing reply must not log the player out. The next view that shows the picture sends the request
            // again.
            task.keeps_login_without_reply = true;
            task.GetImageURL(gameServer, id);
        },
        [this](bool ok, const ImageURLStruct& answer) {
            if (ok) onGetImageURLSuccess(answer);
        });
}

void PlayerPictures::onGetImageURLSuccess(const ImageURLStruct& answer) {
    if (answer.image.empty()) return;
    // Must precede the update of the views, which may ask for the picture at once. With the URL
    // saved, loadPlayerPicture downloads the picture and sends no second request.
    savePictureUrl(answer.jid, answer.image);
    downloads_.downloadImage(
        answer.image, [](const quobi::QbResponse&) { CurrentScreen::refreshMineAvatar(); }, answer.jid);
    updatePictureInViews(answer.jid, answer.image);

    if (!table_.currentGame() || answer.jid.empty()) return;
    getPlayerAvatarImageForId(buzz::Jid(answer.jid));
    // No URL has been saved if the table's model does not contain the player. In this case, updating the scene would
    // only request the picture again.
    if (knownPictureUrl(answer.jid).empty()) return;
    if (CallBackHandler* scene = screen_.currentHandler()) scene->updateAvatarForID(answer.jid);
}

void PlayerPictures::updatePictureInViews(const std::string& playerId, const std::string& url) {
    if (LobbyScreen* lobby = screen_.runningLobby()) {
        lobby->updateParallaxPageView(playerId, "", url);
        if (auto* invite = panels_.findOpenPanel<InvitePanel>(PanelKind::Invite))
            invite->updateInvitePageView(playerId, url);
    }
    if (PlayScreen* play = screen_.runningPlay()) {
        if (me_.isMe(playerId)) play->refreshPlayerAvatar();
        play->updateGamePlayPageView(playerId, "", url);
    }
    if (auto* board = panels_.findOpenPanel<LeaderBoardPanel>(PanelKind::LeaderBoard)) {
        board->updateAvatarForID(playerId, url);
    }
    // With an empty URL, the views above are still notified, but the nearby panel, the banners and
    // the alerts keep what they show.
    if (url.empty()) return;
    auto* nearby = panels_.findOpenPanel<NearbyPanel>(PanelKind::Nearby);
    if (nearby && !playerId.empty()) nearby->updatePlayerAvatars(playerId, url);
    banners_.updateChallengerPicture(playerId, url);
    if (auto* alerts = panels_.findPanel<AlertsPanel>(PanelKind::Alerts)) alerts->updatePicURL(url, playerId);
}

void PlayerPictures::getPlayerAvatarImageForId(const buzz::Jid& jid) {
    // Other players have no Facebook picture to fetch. Their pictures come with their vCards.
    if (!jid.node().empty() && me_.isSocialLogin(jid.Str())) addToFacebookAvatarImageQueue(jid.Str());
}

void PlayerPictures::addToFacebookAvatarImageQueue(const std::string& id) {
    const auto report = [](const quobi::QbResponse& response) {
        GameHelper::getInstance()->printCrashlyticsLog("GameController::addToFacebookAvatarImageQueue");
        if (Downloads::hasBody(response)) quobi::logLine("GameController", " PreCached FB Image ");
    };
    // The callback only writes to the log. The purpose of the request is the cached response,
    // which has a lifetime of one hour.
    downloads_.getWebPage({.url = getFacebookURLForID(id), .ttl = lifetimes::kHour, .callback = report});
}

std::string PlayerPictures::getFacebookURLForID(const std::string& id) {
    std::string facebookId = id;
    if (GameHelper::getInstance()->replace(facebookId, "fb_", "")) {
        // Runs only if the prefix was found. "fb_12@domain" is "12@domain" at this point, the "@"
        // is at index 2, and the first two characters are kept.
        facebookId = facebookId.substr(0, facebookId.find('@'));
    }
    return facebookPictureUrl(facebookId, 70);
}

std::string PlayerPictures::getFBURLFor(const std::string& facebookId) { return facebookPictureUrl(facebookId, 100); }

std::string PlayerPictures::getFbImageLinkForMainPlayer() {
    const std::string facebookId = engine::settings().getText(keys::kFacebookUserId);
    return facebookId.empty() ? "" : getFacebookURLForID(facebookId);
}

void PlayerPictures::removePlayerAvatarImageForFbId(const std::string& id) {
    // Names are stored as nodes, so a full JID would match nothing here. vcardsRequestedAtTable_
    // is left alone, which means that the file is deleted later with those of the other
    // non-friends.
    requestedVcards_.erase(id);
    engine::settings().remove(id + keys::kPictureTimeSuffix);
}

void PlayerPictures::deletePicturesOfNonFriends() {
    // Takes the names out of the member in one step, so the next table starts with an empty list.
    for (const std::string& name : std::exchange(vcardsRequestedAtTable_, {})) {
        if (g_mainApp->GetFriendStore().GetFriend(name) || name == buzz::Jid(me_.myJid()).node()) continue;
        // Forgetting the request has to go with deleting the file, or the player would have
        // neither a picture nor a way to get one at the next table. It happens even if the name
        // cannot be used for a path.
        requestedVcards_.erase(name);
        if (!Downloads::isFileNameWithoutPath(name)) continue;
        // Deletes only pictures from vCards, which are saved as .jpg.
        std::remove((CMainApp::GetImageCacheFilePath() + name + ".jpg").c_str());
    }
}

}  // namespace roles
