#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "widgets/kit.h"
#include "widgets/pictures/picture_loads.h"

namespace lobby {

// A category in the list: its icon and name, the coins that were bid on it, and a button that removes some of them.
class CategoryRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 90;

    // The pot into which the coins of a chosen category fly.
    struct Pot {
        engine::Vec2 inWorld;
        std::function<void()> shake;
    };

    CategoryRow(float width, const std::string& name, const std::string& iconUrl,
                std::function<void(CategoryRow&)> onUndo);

    void showBid(std::int64_t amount);
    // Replaces the amount with a check mark.
    void showSelected();

    void flash();
    void animateUndo();
    void collapse(std::function<void()> whenGone);
    // Lets the coins fly into the pot, and then shows the check mark.
    void markSelected(const Pot& pot, std::function<void()> whenMarked);

private:
    void loadIcon(const std::string& url);
    void fadeAmount();
    void decreaseContentSize(const std::function<void()>& whenGone);
    void animateBiddingChips(const Pot& pot);

    engine::Ref<engine::NineSlice> background_;
    engine::Ref<engine::Sprite> icon_;
    engine::Ref<QuobiLabel> name_;
    engine::Ref<engine::NineSlice> plate_;
    engine::Ref<QuobiLabel> amount_;
    engine::Ref<engine::Sprite> amountCoin_;
    engine::Ref<engine::MenuItem> undoButton_;
    PictureLoads loads_{"ParallaxScene::tableCellAtIndex"};
};

}  // namespace lobby
