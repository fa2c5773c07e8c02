/*
 * Keeps one sprite inside a circular clip and swaps it as pictures arrive. Player pictures and
 * finished downloads both end in show, which removes the old sprite and then scales and adds the
 * new one. showPlayer and load first cancel the running download, so that its late reply cannot
 * replace a newer picture.
 */
#include "widgets/pictures/round_picture.h"

#include "controller/content/player_pictures.h"
#include "controller/game_controller.h"
#include "talk/jid.h"
#include "widgets/kit/node_helpers.h"
#include "widgets/pictures/mask.h"

using namespace engine;

namespace {

void scalePLayerImage(Sprite& picture, float box, RoundPicture::ScaleMode scaleMode) {
    // One short side is enough: with a box of 75, ShrinkOnly leaves a picture of 60 by 200
    // unscaled, but fits one of 100 by 150.
    const bool isSmall = picture.width() < box || picture.height() < box;
    if (scaleMode == RoundPicture::ScaleMode::GrowOrShrink || !isSmall) fitInto(picture, {box, box});
}

}  // namespace

RoundPicture::RoundPicture(float radius, float pictureSize, ScaleMode scaleMode)
    : ClippingNode(Mask::makeCircle(radius)), pictureSize_(pictureSize), scaleMode_(scaleMode) {}

void RoundPicture::show(Ref<Sprite> picture) {
    // The old sprite must leave the node before its reference is overwritten, or it would stay on
    // screen with the new one.
    if (picture_) picture_->removeFromParent();
    picture_ = std::move(picture);
    if (!picture_) return;
    scalePLayerImage(*picture_, pictureSize_, scaleMode_);
    put(*this, picture_);
}

void RoundPicture::showPlayer(const std::string& playerId) {
    // Cancels the previous download, which may be for another player.
    downloads_.cancelAll();
    show(controller().playerPictures().getSpriteForId(playerId));
}

void RoundPicture::load(const std::string& url, int cacheLifetimeSeconds) {
    // Happens for an empty URL too: the old download stops, no new one starts and the current
    // picture stays.
    downloads_.cancelAll();
    downloads_.loadPlayerPicture(
        url, [this](Ref<Texture> texture) { show(Sprite::fromTexture(std::move(texture))); }, cacheLifetimeSeconds);
}

void RoundPicture::loadWithCrashLogMessage(const std::string& url, const char* crashLogMessage) {
    // The message remains set for later calls of load.
    downloads_.setCrashLogMessage(crashLogMessage);
    load(url);
}

void RoundPicture::updatePlayerPicture(const std::string& playerId, const std::string& url,
                                       const char* crashLogMessage) {
    if (!url.empty()) return loadWithCrashLogMessage(url, crashLogMessage);
    if (const auto stored = controller().playerPictures().getAvatarImageFromCacheWithName(buzz::Jid(playerId).node()))
        show(stored);
}
