#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "widgets/kit.h"
#include "widgets/pictures/picture_downloads.h"

namespace lobby {

// A category in the list: its icon and name, the coins that were bid on it, and a button that removes some of them.
class CategoryRow : public CustomTableViewCell {
public:
    static constexpr float kHeight = 90;

    // The pot into which the coins of a chosen category fly.
    struct CoinTarget {
        engine::Vec2 worldPosition;
        std::function<void()> shake;
    };

    CategoryRow(float width, const std::string& name, const std::string& iconUrl,
                std::function<void(CategoryRow&)> onUndo);

    void showBid(std::int64_t amount);
    // Replaces the amount with a check mark.
    void showCheckMark();

    void flash();
    void animateUndo();
    void collapse(std::function<void()> onCollapsed);
    // Lets the coins fly into the pot, and then shows the check mark.
    void animateSelection(const CoinTarget& pot, std::function<void()> onMarked);

private:
    void loadCategoryIcon(const std::string& url);
    void fadeAmountOut();
    void decreaseContentSize(const std::function<void()>& onCollapsed);
    void animateBiddingChips(const CoinTarget& pot);

    engine::Ref<engine::NineSlice> rowBackground_;
    engine::Ref<engine::Sprite> categoryIcon_;
    engine::Ref<QuobiLabel> nameLabel_;
    engine::Ref<engine::NineSlice> amountBackground_;
    engine::Ref<QuobiLabel> amountLabel_;
    engine::Ref<engine::Sprite> amountCoin_;
    engine::Ref<engine::MenuItem> undoButton_;
    PictureDownloads downloads_{"ParallaxScene::tableCellAtIndex"};
};

}  // namespace lobby
