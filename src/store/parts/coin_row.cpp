#include "store/parts/coin_row.h"

#include <algorithm>

#include "widgets/kit.h"

using namespace engine;

namespace {
constexpr float kNameWidth = 125;
constexpr float kGap = 10;
}  // namespace

CoinRow::CoinRow(float listWidth) : ProductRow({.listWidth = listWidth, .holderHeight = 0.8f, .buttonScale = 0.8f}) {
    amount_ = putFromLeft(board(), makeLabel("10000", fonts::kBold, 48), {});
    columnWidth_ = amount_->width();
    name_ = putFromLeft(board(), makeParagraph("", fonts::kBold, 18, colors::white, kNameWidth, Align::Left), {});
}

void CoinRow::show(Ref<Sprite> heap, const CoinPackTexts& texts) {
    setPicture(std::move(heap), 0.82f, makeSprite("yq_ui_shop_ui_item_holder.png"));

    name_->setString(texts.name);
    name_->setScale(1);
    const Size nameRoom{kNameWidth, 0.8f * board().height()};
    if (name_->width() > nameRoom.width || name_->height() > nameRoom.height) fitInto(*name_, nameRoom);

    amount_->setString(texts.amount);
    shrinkToWidth(*amount_, textRight() - textLeft() - kGap - name_->bounds().width);
    const float indent = std::max(0.0f, columnWidth_ - amount_->bounds().width);
    amount_->setPosition({textLeft() + indent, board().height() / 2});
    placeBeside(*amount_, *name_, Side::Right, kGap);
}
