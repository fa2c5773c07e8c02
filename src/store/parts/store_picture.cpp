#include "store/parts/store_picture.h"

#include "widgets/kit.h"

using namespace engine;

StorePicture::StorePicture(Ref<Sprite> shipped, const char* breadcrumb) : loads_(breadcrumb) {
    setAnchor({0.5f, 0.5f});
    setContentSize(shipped->contentSize());
    putInMiddle(*this, std::move(shipped));
}

void StorePicture::show(Ref<Sprite> picture) {
    removeAllChildren();
    fitInto(*putInMiddle(*this, std::move(picture)), contentSize());
}

void StorePicture::load(const std::string& address, std::function<void()> whenShown) {
    const auto showIt = [this, whenShown = std::move(whenShown)](const Ref<Texture>& texture) {
        show(Sprite::fromTexture(texture));
        if (whenShown) whenShown();
    };
    loads_.cancelAll();
    loads_.load(address, showIt, lifetimes::kHalfYear);
}
