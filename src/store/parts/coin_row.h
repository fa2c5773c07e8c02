#pragma once

#include "store/rules/shelf.h"
#include "widgets/panels/product_row.h"

// A row of the coin store: a heap of coins, the amount in large figures, and behind it a small name.
class CoinRow : public ProductRow {
public:
    explicit CoinRow(float listWidth);

    void show(engine::Ref<engine::Sprite> heap, const CoinPackTexts& texts);

private:
    engine::Ref<QuobiLabel> amount_;
    engine::Ref<QuobiLabel> name_;
    float columnWidth_;  // amounts of up to five figures end below each other
};
