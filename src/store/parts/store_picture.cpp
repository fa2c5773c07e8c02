/*
 * Shows one child picture at a time inside an area whose size comes from the default picture and
 * stays the same afterwards.
 */
#include "store/parts/store_picture.h"

#include "widgets/kit.h"

using namespace engine;

StorePicture::StorePicture(Ref<Sprite> defaultPicture, const char* crashLogMessage) : downloads_(crashLogMessage) {
    setAnchor({0.5f, 0.5f});
    // The size is read before the next line moves defaultPicture away.
    setContentSize(defaultPicture->contentSize());
    putInCenter(*this, std::move(defaultPicture));
}

void StorePicture::show(Ref<Sprite> picture) {
    removeAllChildren();
    fitInto(*putInCenter(*this, std::move(picture)), contentSize());
}

void StorePicture::load(const std::string& url, std::function<void()> onShown) {
    const auto showIt = [this, onShown = std::move(onShown)](const Ref<Texture>& texture) {
        show(Sprite::fromTexture(texture));
        if (onShown) onShown();
    };
    // Otherwise an older, slower download could replace the newer picture.
    downloads_.cancelAll();
    downloads_.load(url, showIt, lifetimes::kHalfYear);
}
