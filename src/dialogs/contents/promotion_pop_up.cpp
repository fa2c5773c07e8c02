/*
 * A call drops the downloads still running, puts up a fresh panel and loads the new picture, which
 * then gives the panel its size while the panel itself turns transparent.
 */
#include "dialogs/contents/promotion_pop_up.h"

#include "platform/web/external_urls.h"
#include "widgets/kit.h"

using namespace engine;

void PromotionPopUp::showPromotionDialog(const std::string& pictureUrl, const std::string& link) {
    // Without this, a picture requested by an earlier call could arrive late and land on the new
    // panel with the old link.
    pendingDownloads_.cancelAll();
    replacePanel("popopbg.png", {0.47f * visibleSize().width, 0.27f * visibleSize().height});
    pendingDownloads_.load(pictureUrl, [this, link](Ref<Texture> texture) { showPicture(std::move(texture), link); });
}

void PromotionPopUp::showPicture(Ref<Texture> texture, const std::string& link) {
    const auto picture = Sprite::fromTexture(std::move(texture));
    // Some space must stay free around the picture, because a touch there closes the dialog.
    const Size maxSize = visibleSize() * 0.94f;
    if (picture->width() > maxSize.width || picture->height() > maxSize.height) fitInto(*picture, maxSize);
    getBackground().setContentSize(picture->bounds().size());
    getBackground().setOpacity(0);
    putInCenter(getBackground(), picture);

    // The link is captured by copy, because the handler outlives this call.
    swallowTouches(*picture)->began = [link](Touch& touch) {
        if (!touch.target().containsPoint(touch.location())) return false;
        if (!link.empty()) quobi::openExternally(link);
        return true;
    };
}
