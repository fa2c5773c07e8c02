/*
 * Builds two tab halves from one picture and keeps their look in step with selectedTab_. The
 * constructor and a tap both go through selectTab, which restyles both halves; only the tap then
 * calls onTabSelected_. Each half handles its own touches: a press dims it, and lifting the finger
 * restores it and selects its tab.
 */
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
                 std::function<void(Tab)> onTabSelected)
    : onTabSelected_(std::move(onTabSelected)) {
    // The sprite is made only to read its height: a picture 60 high gives tabs 90 high.
    if (size.height == 0) size.height = 1.5f * makeSprite(kActivePicture)->height();
    setContentSize(size);
    setAnchor({0, 1});
    leftTab_ = makeTabView(Tab::Left, leftCaption);
    rightTab_ = makeTabView(Tab::Right, rightCaption);
    rightTab_.picture->setFlippedX(true);
    // Must come last: it gives both halves their frame, size and color, and needs the pair's
    // content size for that.
    selectTab(Tab::Left);
}

void TabPair::selectTab(Tab tab) {
    selectedTab_ = tab;
    updateTabView(leftTab_, tab == Tab::Left);
    updateTabView(rightTab_, tab == Tab::Right);
}

TabPair::TabView TabPair::makeTabView(Tab tab, const std::string& caption) {
    const Vec2 middle = at(tab == Tab::Left ? 0.25f : 0.75f, 0.5f);
    const TabView tabView{put(*this, makeNineSlice(kActivePicture), middle),
                          put(*this, makeLabel(caption, fonts::kBold, 22), middle, 1)};

    auto touches = swallowTouches(*tabView.picture);
    touches->began = [](Touch& touch) {
        if (!touch.target().containsPoint(touch.location())) return false;
        touch.target().setOpacity(kPressedOpacity);
        return true;
    };
    touches->cancelled = [](Touch& touch) { touch.target().setOpacity(255); };
    touches->ended = [this, tab](Touch& touch) {
        touch.target().setOpacity(255);
        if (tab == selectedTab_) return;
        // The callback may release the last other reference to this pair. This one keeps the pair
        // alive until the handler returns.
        const Ref<TabPair> kept = this;
        selectTab(tab);
        onTabSelected_(tab);
    };
    return tabView;
}

void TabPair::updateTabView(const TabView& tabView, bool isSelected) {
    tabView.picture->setFrame(isSelected ? kActivePicture : kInactivePicture);
    // A pair 400 wide and 90 high gives halves of 200 by 90, which makeTabView has placed at x =
    // 100 and x = 300.
    tabView.picture->setContentSize({width() / 2, height()});
    tabView.caption->setColor(isSelected ? kActiveText : kInactiveText);
}
