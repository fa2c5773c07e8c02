#pragma once

#include "store/rules/store_products.h"
#include "widgets/panels/product_row.h"

// A row of the coin store. It shows a heap of coins, the amount in large digits, and to the right a small name.
class CoinRow : public ProductRow {
public:
    explicit CoinRow(float listWidth);

    void show(engine::Ref<engine::Sprite> heap, const CoinPackTexts& texts);

private:
    engine::Ref<QuobiLabel> coinAmountLabel_;
    engine::Ref<QuobiLabel> packNameLabel_;
    float amountColumnWidth_;  // the width of a five-digit amount; shorter amounts are right-aligned in this width
};
