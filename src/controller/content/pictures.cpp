/*
 * Finds a picture for a player and puts it into a sprite that the caller already holds. findFace
 * tries the sources in turn: the local player's Facebook picture, a cached file, a known URL and
 * finally the server. The first three fill the sprite itself, while an answer from the server is
 * saved and then announced to the views. cardsAskedFor_ limits the requests for vCards, and
 * facesOfTable_ records whose files must go when the table is let go.
 */
#include "controller/content/pictures.h"

#include <algorithm>
#include <cstdio>

#include "controller/role_body.h"
#include "engine/pictures/sprite.h"
#include "platform/deployment.h"
#include "platform/device/game_helper.h"
#include "platform/web/lifetimes.h"
#include "protocol/social/player_requests.h"
#include "session/main_app.h"
#include "table/yarvel_game.h"

namespace roles {
namespace {

constexpr char kDefaultIcon[] = "defaultplayericon.png";

// The picture is requested as a square. For the id "12" and a side of 70, the URL ends in
// "/12/picture?width=70&height=70".
std::string facebookPictureUrl(const std::string& facebookId, int side) {
    const std::string pixels = std::to_string(side);
    return "https://" + quobi::deployment().text("hosts", "facebook_pictures") + "/" + facebookId +
           "/picture?width=" + pixels + "&height=" + pixels;
}

// Returns the path of the player's cached picture, or "" if there is none.
std::string storedPicture(const std::string& name) {
    // The name becomes part of a path, so a name that is not a plain file name counts as having no
    // picture.
    if (!Downloads::isPlainFileName(name)) return "";
    for (const char* ending : {".png", ".jpg", ".jpeg"}) {
        const std::string file = CMainApp::GetImageCacheFilePath() + name + ending;
        if (engine::fileExists(file)) return file;
    }
    return "";
}

// Shows the picture at the size of the default icon that it replaces, because the view has already scaled the sprite
// for that icon.
void showFace(engine::Sprite& sprite, engine::Ref<engine::Texture> picture) {
    // The size is copied before the picture is moved into the sprite. The longer side then fills
    // the icon's longer side and the proportions stay: in an icon of 100 by 100, a picture of 200
    // by 50 becomes 100 by 25.
    const auto [width, height] = picture->size();
    const float place = std::max(sprite.width(), sprite.height());
    const float longest = std::max(width, height);
    sprite.setTexture(std::move(picture));
    sprite.setContentSize({place * width / longest, place * height / longest});
}

}  // namespace

Pictures::Pictures(const Basics& basics) : Role(basics) {
    // A logout clears only the requests. facesOfTable_ stays, so the files of strangers are still
    // deleted when the table is let go.
    me_.SignalLoggedOut.connect([this] { cardsAskedFor_.clear(); });
    table_.SignalLetGo.connect([this] { forgetStrangers(); });
}

engine::Ref<engine::Sprite> Pictures::getSpriteForId(const std::string& id) {
    auto sprite = engine::Sprite::fromFile(kDefaultIcon);
    findFace(id, sprite);
    return sprite;
}

void Pictures::findFace(const std::string& id, const engine::Ref<engine::Sprite>& sprite) {
    const buzz::Jid jid(id);
    const bool isFacebookPlayer = jid.domain() == quobi::deployment().text("domains", "default");
    // Until the local player's record exists, nothing is looked up for players of the default
    // domain, and the sprite keeps the default icon.
    if (isFacebookPlayer && !me_.getMineInfo()) return;

    if (const std::string own = getFbImageLinkForMainPlayer(); isFacebookPlayer && me_.isMe(id) && !own.empty()) {
        updateAvatarWithDownloadedImage(own, sprite);
    } else if (const std::string file = storedPicture(jid.node()); !file.empty()) {
        // The retry cannot find the same file again, because openFace calls it only after deleting
        // that file. With a broken .png and a good .jpg, the second pass opens the .jpg.
        openFace(file, sprite, [this, id, sprite] { findFace(id, sprite); });
    } else if (const std::string url = knownPictureUrl(id); !url.empty()) {
        updateAvatarWithDownloadedImage(url, sprite);
    } else {
        // The sprite is not passed on. The picture reaches the screen later, when the views are
        // told to update.
        retriveYarvelPlayerAvatarImageForId(id);
    }
}

void Pictures::updateAvatarWithDownloadedImage(const std::string& url, engine::Ref<engine::Sprite> sprite) {
    const auto show = [sprite = std::move(sprite)](auto picture) { showFace(*sprite, std::move(picture)); };
    downloads_.downloadPicture(Downloads::awaited(url), show, Downloads::kFacePlace);
}

engine::Ref<engine::Sprite> Pictures::getAvatarImageFromCacheWithName(const std::string& name) {
    const std::string file = storedPicture(name);
    if (file.empty()) return nullptr;
    auto sprite = engine::Sprite::fromFile(kDefaultIcon);
    // There is no other source to try here. If the file turns out to be invalid, it is deleted and
    // the sprite keeps the default icon.
    openFace(file, sprite, [] {});
    return sprite;
}

void Pictures::openFace(const std::string& file, engine::Ref<engine::Sprite> sprite, std::function<void()> whenNone) {
    files_.openFile(file, Downloads::kFacePlace, [=](auto picture) {
        if (picture) return showFace(*sprite, std::move(picture));
        // Continues only if the file is really gone. Otherwise findFace would choose the same
        // broken file again and again.
        if (std::remove(file.c_str()) == 0) whenNone();
    });
}

std::string Pictures::knownPictureUrl(const std::string& id) const {
    // An empty link of the local player's own does not end the search, because the table's record
    // of the same player may still have one.
    if (me_.isMe(id) && !me_.getMineInfo()->getImageLink().empty()) return me_.getMineInfo()->getImageLink();
    const YarvelGame* game = table_.currentGame();
    const auto player = game ? game->getPlayerInfoForId(id) : nullptr;
    return player ? player->getImageURL() : "";
}

void Pictures::rememberPictureUrl(const std::string& id, const std::string& url) {
    if (me_.isMe(id)) return me_.getMineInfo()->setImageLink(url);
    const YarvelGame* game = table_.currentGame();
    // The URL of another player is kept only in the current game's record. Without a game, or if
    // the game does not know the player, it is dropped.
    if (const auto player = game ? game->getPlayerInfoForId(id) : nullptr) player->setImageURL(url);
}

void Pictures::retriveYarvelPlayerAvatarImageForId(const std::string& id) {
    const buzz::Jid jid(id);
    // An id that is not a valid JID is taken as the name itself.
    const std::string name = jid.IsValid() ? jid.node() : id;
    if (!storedPicture(name).empty() || !me_.isLoggedIn()) return;
    // Players with a social login leave here, so cardsAskedFor_ does not limit their requests.
    if (me_.isSocialLogin(id)) return getImageURLForID(id);
    // insert reports false in `second` if the name was already there, which ends a repeated
    // request.
    if (!cardsAskedFor_.insert(name).second) return;
    facesOfTable_.insert(name);
    CJabber::getInstance()->GetVcardInfo(
        {.avatar_path = CMainApp::GetImageCacheFilePath(), .fb_id = name, .domain = jid.domain()});
}

void Pictures::getImageURLForID(const std::string& id) {
    request<game_tasks::GetImageURLTask>(
        [id](auto& task, const buzz::Jid& gameServer) {
            // Without this flag, a missing reply would log the player out. The request counts as repeated, because each
            // view that shows the picture sends it again.
            task.is_asked_again = true;
            task.GetImageURL(gameServer, id);
        },
        [this](bool ok, const ImageURLStruct& answer) {
            if (ok) onGetImageURLSuccess(answer);
        });
}

void Pictures::onGetImageURLSuccess(const ImageURLStruct& answer) {
    if (answer.image.empty()) return;
    // The URL is saved before the views are told, so that a view that calls getSpriteForId in
    // response finds it and does not ask the server again.
    rememberPictureUrl(answer.jid, answer.image);
    downloads_.downloadImage(
        answer.image, [](const quobi::QbResponse&) { CurrentScreen::refreshMineAvatar(); }, answer.jid);
    spreadPicture(answer.jid, answer.image);

    if (!table_.currentGame() || answer.jid.empty()) return;
    getPlayerAvatarImageForId(buzz::Jid(answer.jid));
    // No URL has been saved if the player has already left the table. In this case, updating the scene would only
    // request the picture again.
    if (knownPictureUrl(answer.jid).empty()) return;
    if (CallBackHandler* scene = screen_.currentHandler()) scene->updateAvatarForID(answer.jid);
}

void Pictures::spreadPicture(const std::string& id, const std::string& url) {
    if (LobbyScreen* lobby = screen_.runningLobby()) {
        lobby->updateParallaxPageView(id, "", url);
        if (auto* invite = panels_.findOpenPanel<InvitePanel>(PanelKind::Invite)) invite->updateInvitePageView(id, url);
    }
    if (PlayScreen* play = screen_.runningPlay()) {
        if (me_.isMe(id)) play->refreshPlayerAvatar();
        play->updateGamePlayPageView(id, "", url);
    }
    if (auto* board = panels_.findOpenPanel<LeaderBoardPanel>(PanelKind::LeaderBoard)) {
        board->updateAvatarForID(id, url);
    }
    // An empty URL still reaches the lobby, the play scene and the leaderboard above, but not the
    // views below.
    if (url.empty()) return;
    auto* nearby = panels_.findOpenPanel<NearbyPanel>(PanelKind::Nearby);
    if (nearby && !id.empty()) nearby->updatePlayerAvatars(id, url);
    banners_.updateChallengerPicture(id, url);
    if (auto* alerts = panels_.findPanel<AlertsPanel>(PanelKind::Alerts)) alerts->updatePicURL(url, id);
}

void Pictures::getPlayerAvatarImageForId(const buzz::Jid& jid) {
    if (!jid.node().empty() && me_.isSocialLogin(jid.Str())) addToFacebookAvatarImageQueue(jid.Str());
}

void Pictures::addToFacebookAvatarImageQueue(const std::string& id) {
    const auto report = [](const quobi::QbResponse& response) {
        GameHelper::getInstance()->printCrashlyticsLog("GameController::addToFacebookAvatarImageQueue");
        if (Downloads::hasBody(response)) quobi::logLine("GameController", " PreCached FB Image ");
    };
    downloads_.getWebPage({.url = getFacebookURLForID(id), .ttl = lifetimes::kHour, .callback = report});
}

std::string Pictures::getFacebookURLForID(const std::string& id) {
    std::string facebookId = id;
    // "fb_12@domain" first becomes "12@domain" and is then cut at the "@", which leaves "12".
    // Without an "@", find returns npos and substr keeps the whole text. An id without the prefix
    // is used unchanged.
    if (GameHelper::getInstance()->replace(facebookId, "fb_", "")) {
        facebookId = facebookId.substr(0, facebookId.find('@'));
    }
    return facebookPictureUrl(facebookId, 70);
}

std::string Pictures::getFBURLFor(const std::string& facebookId) { return facebookPictureUrl(facebookId, 100); }

std::string Pictures::getFbImageLinkForMainPlayer() {
    const std::string facebookId = engine::settings().getText(keys::kFacebookUserId);
    return facebookId.empty() ? "" : getFacebookURLForID(facebookId);
}

void Pictures::removePlayerAvatarImageForFbId(const std::string& id) {
    // The name stays in facesOfTable_, so the file is still deleted when the table is let go,
    // unless it belongs to a friend or the local player.
    cardsAskedFor_.erase(id);
    engine::settings().remove(id + keys::kPictureTimeSuffix);
}

void Pictures::forgetStrangers() {
    // The set is emptied before the loop starts. Friends and the local player are skipped but stay
    // in cardsAskedFor_, so their vCards are not requested again just because the table was let
    // go.
    for (const std::string& name : std::exchange(facesOfTable_, {})) {
        if (g_mainApp->GetFriendStore().GetFriend(name) || name == buzz::Jid(me_.myJid()).node()) continue;
        cardsAskedFor_.erase(name);
        if (!Downloads::isPlainFileName(name)) continue;
        // Deletes only pictures from vCards, which are saved as .jpg.
        std::remove((CMainApp::GetImageCacheFilePath() + name + ".jpg").c_str());
    }
}

}  // namespace roles
