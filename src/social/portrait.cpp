/*
 * Changes the shown picture, either by a download or from the controller's avatar cache.
 */
#include "social/portrait.h"

#include "controller/game_controller.h"
#include "platform/device/game_helper.h"
#include "talk/jid.h"

using namespace engine;

void Portrait::fetch(const std::string& pictureUrl, const char* breadcrumb) {
    // Drops an earlier download, so that an older picture cannot arrive late and replace the newer
    // one.
    download_.cancelAll();
    download_.load(pictureUrl, [this, breadcrumb](Ref<Texture> texture) {
        GameHelper::getInstance()->printCrashlyticsLog(breadcrumb);
        show(Sprite::fromTexture(std::move(texture)));
    });
}

void Portrait::renew(const std::string& playerId, const std::string& pictureUrl, const char* breadcrumb) {
    if (!pictureUrl.empty()) return fetch(pictureUrl, breadcrumb);
    const auto stored = controller().getAvatarImageFromCacheWithName(buzz::Jid(playerId).node());
    // Without a cached picture, the current one stays.
    if (stored) show(stored);
}
