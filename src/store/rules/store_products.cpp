#include "store/rules/store_products.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "widgets/kit/texts.h"
#include "widgets/panels/product_row.h"

namespace {

struct IdWord {
    ProductKind goods;
    const char* word;
};
constexpr IdWord kIdWords[] = {
    {ProductKind::Coins, "chips"}, {ProductKind::Energy, "energy"}, {ProductKind::PowerUps, "power"}};

bool namesOtherKind(const std::string& productId, ProductKind own) {
    return std::ranges::any_of(kIdWords, [&](const IdWord& mark) {
        return mark.goods != own && productId.find(mark.word) != std::string::npos;
    });
}

// Reads the number of coins in a pack. The title may contain it as "10000", "10,000" or "10.000".
std::int64_t coinsIn(const ProductInfoStruct& pack) {
    std::string digits = splitCoinPackTitle(pack.title).amount;
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return quobi::readInt64(digits);
}

// Returns the part of the text before `position`. If `position` is 0, returns the whole text.
std::string textBefore(const std::string& text, std::size_t position) {
    return position == 0 ? text : text.substr(0, position);
}

}  // namespace

StoreProducts selectProducts(ProductKind productKind, const ProductAndOfferInfoStruct& catalog) {
    StoreProducts selected;
    for (const ProductInfoStruct& product : catalog.products) {
        if (product.isListed && !namesOtherKind(product.productId, productKind)) selected.products.push_back(product);
    }
    selected.hasFeaturedProduct = !selected.products.empty() && selected.products.front().isBestBuy;
    return selected;
}

CoinPackTexts splitCoinPackTitle(const std::string& title) {
    const std::string whole = titleWithoutAppName(title);
    const std::size_t blank = whole.find(' ');
    return {.amount = textBefore(whole, blank),
            .name = toUpperCase(blank == std::string::npos ? whole : whole.substr(blank + 1))};
}

std::string featuredCoinsText(const std::string& title) {
    // Removes the name of the game first. A title in another language does not contain "COINS", and would otherwise be
    // shown with the name of the game.
    const std::string capitals = toUpperCase(titleWithoutAppName(title));
    return textBefore(capitals, capitals.find("COINS"));
}

int coinHeapNumber(const ProductInfoStruct& pack, const StoreProducts& storeProducts, int heapCount) {
    const auto smaller = std::ranges::count_if(
        storeProducts.products,
        [coins = coinsIn(pack)](const ProductInfoStruct& other) { return coinsIn(other) < coins; });
    const auto others = std::max<std::ptrdiff_t>(std::ssize(storeProducts.products) - 1, 1);
    return static_cast<int>(1 + smaller * (heapCount - 1) / others);
}

void StoreProducts::filterList() {
    const auto isIncomplete = [](const ProductInfoStruct& product) {
        return product.productId.empty() || product.title.empty() || product.price.empty() ||
               product.description.empty();
    };
    products.erase(std::remove_if(products.begin() + hasFeaturedProduct, products.end(), isIncomplete), products.end());
}
