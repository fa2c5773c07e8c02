#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/store/store.h"
#include "widgets/panels/product_row.h"

// The products that an offer names, in the order of the record; one that it names twice comes twice.
std::vector<ProductInfoStruct> productsNamed(const std::vector<std::string>& skus,
                                             const ProductAndOfferInfoStruct& record);

// Things to buy, one below the other. It keeps its own copies of them; a tap on a row starts the purchase.
//
//     const auto putIcon = [](ProductRow& row) { row.setPicture(makeSprite("yq_energy_carrot.png"), 0.9f); };
//     auto list = create<ProductList>(size, ProductList::picturedRows("EnergyPurchaseLayer", {}, putIcon));
//     list->setProducts(products);
class ProductList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct Rows {
        float height = 120;
        std::function<engine::Ref<ProductRow>(float listWidth)> make;
        // All but the price, and so that nothing stays of the product that a reused row showed.
        std::function<void(ProductRow&, const ProductInfoStruct&, bool reused)> fill;
    };
    // Two lines of text beside the server's picture of the product; until that has come, beside the fixed one. The
    // owner's name is for the crash reporter.
    static Rows picturedRows(std::string owner, ProductRow::Look look,
                             std::function<void(ProductRow&)> putFixedPicture);

    ProductList(engine::Size size, Rows rows);

    void setProducts(std::vector<ProductInfoStruct> products);
    engine::ListView& view() const { return *list_; }

private:
    int rowCount(engine::ListView&) override { return static_cast<int>(products_.size()); }
    engine::Size rowSize(engine::ListView&, int) override { return {list_->width(), rows_.height}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void rowTouched(engine::ListView&, engine::ListRow& row) override;

    Rows rows_;
    engine::Ref<engine::ListView> list_;
    std::vector<ProductInfoStruct> products_;
};
