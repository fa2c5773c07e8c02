/*
 * Shows products in a list view, for which this node is both the row source and the delegate.
 * `setProducts` replaces the stored copies and reloads the view, which then gets its rows from
 * `makeRow`. The row factory creates and fills the rows, while the price and the purchase are
 * handled here. Row indices refer to `products_`, so the two must stay in step.
 */
#include "widgets/panels/product_list.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

// An unknown ID gives an empty URL, with which the row keeps its default picture.
std::string pictureUrlOf(const std::string& productId) {
    const auto& pictures = controller().store().getProductIdURlVector();
    const auto found = std::ranges::find(pictures, productId, &ProductIdUrlStruct::productid);
    return found == pictures.end() ? "" : found->url;
}

}  // namespace

std::vector<ProductInfoStruct> findProducts(const std::vector<std::string>& skus,
                                            const ProductAndOfferInfoStruct& catalog) {
    std::vector<ProductInfoStruct> found;
    for (const ProductInfoStruct& product : catalog.products) {
        // Inserts one copy per occurrence in `skus`: the IDs {a, b, a} with the catalog {b, a}
        // give b, a, a. An ID that the catalog lacks adds nothing.
        found.insert(found.end(), std::ranges::count(skus, product.productId), product);
    }
    return found;
}

ProductList::RowFactory ProductList::makePictureRowFactory(std::string ownerName, ProductRow::Style style,
                                                           std::function<void(ProductRow&)> setDefaultPicture) {
    const auto make = [style](float listWidth) {
        ProductRow::Style fitted = style;
        fitted.listWidth = listWidth;
        return create<ProductRow>(fitted);
    };
    const auto fill = [ownerName = std::move(ownerName), setDefaultPicture = std::move(setDefaultPicture)](
                          ProductRow& row, const ProductInfoStruct& product, bool reused) {
        // The default picture comes first: it replaces the previous product's picture in a reused
        // row, and the text position below depends on its right edge.
        setDefaultPicture(row);
        row.loadPicture(pictureUrlOf(product.productId),
                        ownerName + "::tableCellAtIndex " + (reused ? "elseCase" : "ifCase"));
        row.setTextLines(splitProductTitle(product.title));
    };
    return {.make = make, .fill = fill};
}

ProductList::ProductList(Size size, RowFactory rowFactory) : rowFactory_(std::move(rowFactory)) {
    listView_ = put(*this, create<ListView>(this, size));
    listView_->setDelegate(this);
}

void ProductList::setProducts(std::vector<ProductInfoStruct> products) {
    products_ = std::move(products);
    listView_->reload();
}

Ref<ListRow> ProductList::makeRow(ListView& list, int index) {
    const ProductInfoStruct& product = products_.at(index);
    const Ref<ListRow> freed = list.takeReusableRow();
    // The cast relies on the factory being the source of the rows in this list. Only a new row
    // gets the list's width.
    const Ref<ProductRow> row = freed ? Ref<ProductRow>(as<ProductRow>(freed)) : rowFactory_.make(list.width());
    rowFactory_.fill(*row, product, freed != nullptr);
    row->setPrice(product.price);
    return row;
}

void ProductList::onRowTapped(ListView&, ListRow& row) {
    row.run(pulse());
    playTapSound();
    controller().store().purchaseProduct(products_.at(row.index()));
}
