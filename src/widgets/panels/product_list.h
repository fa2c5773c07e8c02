#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/store/store.h"
#include "widgets/panels/product_row.h"

// Returns the products whose IDs are in `skus`, in the order of the catalog. A product appears twice if its ID is in
// `skus` twice.
std::vector<ProductInfoStruct> productsNamed(const std::vector<std::string>& skus,
                                             const ProductAndOfferInfoStruct& record);

// A vertical list of products. It stores copies of the products. A tap on a row starts the purchase.
//
//     const auto setIcon = [](ProductRow& row) { row.setPicture(makeSprite("yq_energy_carrot.png"), 0.9f); };
//     auto list = create<ProductList>(size, ProductList::makePictureRowFactory("EnergyPurchaseLayer", {}, setIcon));
//     list->setProducts(products);
class ProductList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct Rows {
        float height = 120;
        std::function<engine::Ref<ProductRow>(float listWidth)> make;
        // Sets everything in the row except the price. If `reused` is true, the row still shows another product, so the
        // function must replace all of its content.
        std::function<void(ProductRow&, const ProductInfoStruct&, bool reused)> fill;
    };
    // Returns a factory for rows with a picture and two lines of text. Each row shows the default picture until the
    // product's picture has been downloaded. `ownerName` appears in the messages to the crash reporter.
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
