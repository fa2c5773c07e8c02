#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/store/store.h"
#include "widgets/panels/product_row.h"

// Returns the products whose IDs are in `skus`, in the order of the catalog. A product appears twice if its ID is in
// `skus` twice.
std::vector<ProductInfoStruct> findProducts(const std::vector<std::string>& skus,
                                            const ProductAndOfferInfoStruct& catalog);

// A vertical list of products. It stores copies of the products. A tap on a row starts the purchase.
//
//     const auto setIcon = [](ProductRow& row) { row.setPicture(makeSprite("yq_energy_carrot.png"), 0.9f); };
//     auto list = create<ProductList>(size, ProductList::makePictureRowFactory("EnergyPurchaseLayer", {}, setIcon));
//     list->setProducts(products);
class ProductList : public engine::Node, public engine::ListSource, public engine::ListDelegate {
public:
    struct RowFactory {
        float height = 120;
        std::function<engine::Ref<ProductRow>(float listWidth)> make;
        // Sets everything in the row except the price. If `reused` is true, the row still has the content of its
        // previous use, and the function must replace all of it.
        std::function<void(ProductRow&, const ProductInfoStruct&, bool reused)> fill;
    };
    // Returns a factory for rows with a picture and two lines of text. Each row shows the default picture until the
    // product's picture has been downloaded. `ownerName` appears in the messages to the crash reporter.
    static RowFactory makePictureRowFactory(std::string ownerName, ProductRow::Style style,
                                            std::function<void(ProductRow&)> setDefaultPicture);

    ProductList(engine::Size size, RowFactory rowFactory);

    void setProducts(std::vector<ProductInfoStruct> products);
    engine::ListView& view() const { return *listView_; }

private:
    int rowCount(engine::ListView&) override { return static_cast<int>(products_.size()); }
    engine::Size rowSize(engine::ListView&, int) override { return {listView_->width(), rowFactory_.height}; }
    engine::Ref<engine::ListRow> makeRow(engine::ListView&, int index) override;
    void onRowTapped(engine::ListView&, engine::ListRow& row) override;

    RowFactory rowFactory_;
    engine::Ref<engine::ListView> listView_;
    std::vector<ProductInfoStruct> products_;
};
