#include "widgets/panels/tab_pair.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr char kActivePicture[] = "topbtn_active.png";
constexpr char kInactivePicture[] = "topbtn_deactive.png";
constexpr Color kActiveText{90, 72, 68};
constexpr Color kInactiveText{240, 190, 8};
constexpr int kPressedOpacity = 180;

}  // namespace

TabPair::TabPair(const std::string& leftCaption, const std::string& rightCaption, Size size,
                 std::function<void(Tab)> whenSwitched)
    : whenSwitched_(std::move(whenSwitched)) {
    if (size.height == 0) size.height = 1.5f * makeSprite(kActivePicture)->height();
    setContentSize(size);
    setAnchor({0, 1});
    left_ = makeHalf(Tab::Left, leftCaption);
    right_ = makeHalf(Tab::Right, rightCaption);
    right_.picture->setFlippedX(true);
    select(Tab::Left);
}

void TabPair::select(Tab tab) {
    selected_ = tab;
    dress(left_, tab == Tab::Left);
    dress(right_, tab == Tab::Right);
}

TabPair::Half TabPair::makeHalf(Tab tab, const std::string& caption) {
    const Vec2 middle = at(tab == Tab::Left ? 0.25f : 0.75f, 0.5f);
    const Half half{put(*this, makeNineSlice(kActivePicture), middle),
                    put(*this, makeLabel(caption, fonts::kBold, 22), middle, 1)};

    auto touches = swallowTouches(*half.picture);
    touches->began = [](Touch& touch) {
        if (!touch.target().covers(touch.location())) return false;
        touch.target().setOpacity(kPressedOpacity);
        return true;
    };
    touches->cancelled = [](Touch& touch) { touch.target().setOpacity(255); };
    touches->ended = [this, tab](Touch& touch) {
        touch.target().setOpacity(255);
        if (tab == selected_) return;
        const Ref<TabPair> kept = this;
        select(tab);
        whenSwitched_(tab);
    };
    return half;
}

void TabPair::dress(const Half& half, bool active) {
    half.picture->setFrame(active ? kActivePicture : kInactivePicture);
    half.picture->setContentSize({width() / 2, height()});
    half.caption->setColor(active ? kActiveText : kInactiveText);
}
