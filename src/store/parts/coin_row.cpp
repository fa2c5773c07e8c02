/*
 * Fills a store row with a picture, an amount and a pack name. The constructor creates both labels
 * once, and show() replaces their texts and lays them out again, name first, because the room for
 * the amount depends on the name's final width.
 */
#include "store/parts/coin_row.h"

#include <algorithm>

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kNameWidth = 125;
constexpr float kGap = 10;
}  // namespace

CoinRow::CoinRow(float listWidth)
    : ProductRow({.listWidth = listWidth, .backgroundHeightScale = 0.8f, .priceButtonScale = 0.8f}) {
    coinAmountLabel_ = putLeftAligned(rowBackground(), makeLabel("10,000", fonts::kBold, 48), {});
    // Measured while the label still has the text "10,000", before show() replaces it.
    amountColumnWidth_ = coinAmountLabel_->width();
    packNameLabel_ = putLeftAligned(rowBackground(),
                                    makeParagraph("", fonts::kBold, 18, colors::white, kNameWidth, Align::Left), {});
}

void CoinRow::show(Ref<Sprite> heap, const CoinPackTexts& texts) {
    setPicture(std::move(heap), 0.82f, makeSprite("yq_ui_shop_ui_item_holder.png"));

    packNameLabel_->setString(texts.name);
    // Undoes the shrinking for an earlier, longer name.
    packNameLabel_->setScale(1);
    const Size nameRoom{kNameWidth, 0.8f * rowBackground().height()};
    if (packNameLabel_->width() > nameRoom.width || packNameLabel_->height() > nameRoom.height)
        fitInto(*packNameLabel_, nameRoom);

    coinAmountLabel_->setString(texts.amount);
    shrinkToWidth(*coinAmountLabel_, textRightEdge() - textLeftEdge() - kGap - packNameLabel_->bounds().width);
    // With a column of 150, an amount 110 wide is indented by 40, and one wider than 150 starts at
    // the left edge.
    const float indent = std::max(0.0f, amountColumnWidth_ - coinAmountLabel_->bounds().width);
    coinAmountLabel_->setPosition({textLeftEdge() + indent, rowBackground().height() / 2});
    moveBeside(*coinAmountLabel_, *packNameLabel_, Side::Right, kGap);
}
