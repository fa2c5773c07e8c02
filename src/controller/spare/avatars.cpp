/*
 * Supplies a player's icon, checks when a stored picture expires, and writes pictures to the image
 * cache.
 */
#include "controller/spare/avatars.h"

#include "controller/content/player_pictures.h"
#include "controller/role_includes.h"
#include "engine/pictures/sprite.h"
#include "session/main_app.h"

namespace roles {

engine::Ref<engine::Sprite> getYarvelPlayerAvatarImageForId(PlayerPictures& pictures, const std::string& id) {
    // The call is made for its download; its result is not used.
    pictures.getPlayerAvatarImageForId(buzz::Jid(id));
    return engine::Sprite::fromFile("defaultplayericon.png");
}

bool isAvatarUpdationNeededFor(const std::string& id) {
    const double expiry = engine::settings().getDouble(id + keys::kPictureTimeSuffix);
    // With a stored expiry of 1000, the picture is still valid at 1000 and expired at 1001.
    return expiry < static_cast<double>(CMainApp::GetUTCTimeIntervalSince1970());
}

void saveImageInCache(const engine::Image& image, const std::string& name) {
    // Keeps the file inside the cache folder.
    if (!Downloads::isFileNameWithoutPath(name)) return;
    const std::string path = CMainApp::GetImageCacheFilePath() + name;
    // JPG is tried only if saving as PNG fails.
    if (image.save(path + ".png") || image.save(path + ".jpg")) return;
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "GameController", "Could NOT write file : %s", path.c_str());
}

}  // namespace roles
