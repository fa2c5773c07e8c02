#include "dialogs/lists/masked_picture.h"

#include "widgets/kit/building.h"

using namespace engine;

MaskedPicture::MaskedPicture(Ref<Sprite> shape, float box) : ClippingNode(std::move(shape)), box_(box) {
    setAlphaThreshold(0);
}

void MaskedPicture::show(Ref<Sprite> picture) {
    if (!picture) return;
    removeAllChildren();
    fitInto(*put(*this, std::move(picture)), {box_, box_});
}
