/*
 * Shows one picture at a time, clipped to a shape. A null picture is rejected before the old one
 * is removed, so a failed load leaves the old one visible.
 */
#include "dialogs/lists/masked_picture.h"

#include "widgets/kit/node_helpers.h"

using namespace engine;

MaskedPicture::MaskedPicture(Ref<Sprite> shape, float pictureSize)
    : ClippingNode(std::move(shape)), pictureSize_(pictureSize) {
    setAlphaThreshold(0);
}

void MaskedPicture::show(Ref<Sprite> picture) {
    if (!picture) return;
    removeAllChildren();
    fitInto(*put(*this, std::move(picture)), {pictureSize_, pictureSize_});
}
