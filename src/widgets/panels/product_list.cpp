#include "widgets/panels/product_list.h"

#include <algorithm>

#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

std::string pictureAddressOf(const std::string& productId) {
    const auto& pictures = controller().store().getProductIdURlVector();
    const auto found = std::ranges::find(pictures, productId, &ProductIdUrlStruct::productid);
    return found == pictures.end() ? "" : found->url;
}

}  // namespace

std::vector<ProductInfoStruct> productsNamed(const std::vector<std::string>& skus,
                                             const ProductAndOfferInfoStruct& record) {
    std::vector<ProductInfoStruct> named;
    for (const ProductInfoStruct& product : record.products) {
        named.insert(named.end(), std::ranges::count(skus, product.productId), product);
    }
    return named;
}

ProductList::Rows ProductList::picturedRows(std::string owner, ProductRow::Look look,
                                            std::function<void(ProductRow&)> putFixedPicture) {
    const auto make = [look](float listWidth) {
        ProductRow::Look fitted = look;
        fitted.listWidth = listWidth;
        return create<ProductRow>(fitted);
    };
    const auto fill = [owner = std::move(owner), putFixedPicture = std::move(putFixedPicture)](
                          ProductRow& row, const ProductInfoStruct& product, bool reused) {
        putFixedPicture(row);
        row.loadPicture(pictureAddressOf(product.productId),
                        owner + "::tableCellAtIndex " + (reused ? "elseCase" : "ifCase"));
        row.setLines(productLines(product.title));
    };
    return {.make = make, .fill = fill};
}

ProductList::ProductList(Size size, Rows rows) : rows_(std::move(rows)) {
    list_ = put(*this, create<ListView>(this, size));
    list_->setDelegate(this);
}

void ProductList::setProducts(std::vector<ProductInfoStruct> products) {
    products_ = std::move(products);
    list_->reload();
}

Ref<ListRow> ProductList::makeRow(ListView& list, int index) {
    const ProductInfoStruct& product = products_.at(index);
    const Ref<ListRow> freed = list.freeRow();
    const Ref<ProductRow> row = freed ? Ref<ProductRow>(as<ProductRow>(freed)) : rows_.make(list.width());
    rows_.fill(*row, product, freed != nullptr);
    row->setPrice(product.price);
    return row;
}

void ProductList::rowTouched(ListView&, ListRow& row) {
    row.run(pulse());
    playTapSound();
    controller().store().purchaseListed(products_.at(row.index()));
}
