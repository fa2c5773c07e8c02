#include "widgets/pictures/round_picture.h"

#include "controller/content/pictures.h"
#include "controller/game_controller.h"
#include "talk/jid.h"
#include "widgets/kit/building.h"
#include "widgets/pictures/mask.h"

using namespace engine;

namespace {

void scalePLayerImage(Sprite& picture, float box, RoundPicture::Fit fit) {
    const bool isSmall = picture.width() < box || picture.height() < box;
    if (fit == RoundPicture::Fit::Always || !isSmall) fitInto(picture, {box, box});
}

}  // namespace

RoundPicture::RoundPicture(float radius, float box, Fit fit) : ClippingNode(Mask::disc(radius)), box_(box), fit_(fit) {}

void RoundPicture::show(Ref<Sprite> picture) {
    if (picture_) picture_->removeFromParent();
    picture_ = std::move(picture);
    if (!picture_) return;
    scalePLayerImage(*picture_, box_, fit_);
    put(*this, picture_);
}

void RoundPicture::showPlayer(const std::string& playerId) {
    // Cancels the previous download, which may be for another player.
    loads_.cancelAll();
    show(controller().pictures().getSpriteForId(playerId));
}

void RoundPicture::load(const std::string& address, int lifetime) {
    loads_.cancelAll();
    loads_.loadFace(
        address, [this](Ref<Texture> texture) { show(Sprite::fromTexture(std::move(texture))); }, lifetime);
}

void RoundPicture::fetch(const std::string& address, const char* breadcrumb) {
    loads_.setBreadcrumb(breadcrumb);
    load(address);
}

void RoundPicture::renew(const std::string& playerId, const std::string& address, const char* breadcrumb) {
    if (!address.empty()) return fetch(address, breadcrumb);
    if (const auto stored = controller().pictures().getAvatarImageFromCacheWithName(buzz::Jid(playerId).node()))
        show(stored);
}
