#include "store/rules/shelf.h"

#include <algorithm>

#include "platform/text/read_number.h"
#include "widgets/kit/texts.h"
#include "widgets/panels/product_row.h"

namespace {

struct IdWord {
    Goods goods;
    const char* word;
};
constexpr IdWord kIdWords[] = {{Goods::Coins, "chips"}, {Goods::Energy, "energy"}, {Goods::PowerUps, "power"}};

bool namesOtherGoods(const std::string& productId, Goods own) {
    return std::ranges::any_of(kIdWords, [&](const IdWord& mark) {
        return mark.goods != own && productId.find(mark.word) != std::string::npos;
    });
}

// Reads the number of coins in a pack. The title may contain it as "10000", "10,000" or "10.000".
std::int64_t coinsIn(const ProductInfoStruct& pack) {
    std::string digits = coinPackTexts(pack.title).amount;
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return quobi::readLongNumber(digits);
}

// Returns the part of the text before `position`. If `position` is 0, returns the whole text.
std::string before(const std::string& text, std::size_t mark) { return mark == 0 ? text : text.substr(0, mark); }

}  // namespace

Shelf shelfOf(Goods goods, const ProductAndOfferInfoStruct& record) {
    Shelf shelf;
    for (const ProductInfoStruct& product : record.products) {
        if (product.isListed && !namesOtherGoods(product.productId, goods)) shelf.products.push_back(product);
    }
    shelf.hasFeatured = !shelf.products.empty() && shelf.products.front().isBestBuy;
    return shelf;
}

CoinPackTexts coinPackTexts(const std::string& title) {
    const std::string whole = productName(title);
    const std::size_t blank = whole.find(' ');
    return {.amount = before(whole, blank),
            .name = inCapitals(blank == std::string::npos ? whole : whole.substr(blank + 1))};
}

std::string featuredCoinsText(const std::string& title) {
    // Removes the name of the game first. A title in another language does not contain "COINS", and would otherwise be
    // shown with the name of the game.
    const std::string capitals = inCapitals(productName(title));
    return before(capitals, capitals.find("COINS"));
}

int heapOf(const ProductInfoStruct& pack, const Shelf& shelf, int heaps) {
    const auto smaller = std::ranges::count_if(
        shelf.products, [coins = coinsIn(pack)](const ProductInfoStruct& other) { return coinsIn(other) < coins; });
    const auto others = std::max<std::ptrdiff_t>(std::ssize(shelf.products) - 1, 1);
    return static_cast<int>(1 + smaller * (heaps - 1) / others);
}

void Shelf::filterList() {
    const auto isIncomplete = [](const ProductInfoStruct& product) {
        return product.productId.empty() || product.title.empty() || product.price.empty() ||
               product.description.empty();
    };
    products.erase(std::remove_if(products.begin() + hasFeatured, products.end(), isIncomplete), products.end());
}
