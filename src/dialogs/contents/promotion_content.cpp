/*
 * Puts up an empty panel, starts the download, and fits the panel to the picture when it arrives.
 * The panel then turns transparent and serves as the picture's holder.
 */
#include "dialogs/contents/promotion_content.h"

#include "dialogs/frame/dialog_kinds.h"
#include "platform/web/web_address.h"
#include "widgets/kit.h"

using namespace engine;

PromotionContent::PromotionContent(DialogFrame& frame, const std::string& pictureUrl, std::string link)
    : promotionLink_(std::move(link)) {
    panel_ = &frame.replacePanel("popopbg.png", panelSizeOf(POPUP_TYPE::Message));
    pendingDownloads_.load(pictureUrl, [this](Ref<Texture> texture) { showPicture(std::move(texture)); });
}

void PromotionContent::showPicture(Ref<Texture> texture) {
    const auto picture = Sprite::fromTexture(std::move(texture));
    // There must be an outside left to touch.
    const Size room = visibleSize() * 0.94f;
    if (picture->width() > room.width || picture->height() > room.height) fitInto(*picture, room);
    panel_->setContentSize(picture->bounds().size());
    panel_->setOpacity(0);
    putInMiddle(*panel_, picture);

    swallowTouches(*picture)->began = [this](Touch& touch) {
        // A touch beside the picture is declined. Within the picture it is claimed even when there
        // is no link.
        if (!touch.target().covers(touch.location())) return false;
        if (!promotionLink_.empty()) quobi::openOutside(promotionLink_);
        return true;
    };
}
