#pragma once

#include <string>
#include <vector>

#include "protocol/store/store.h"

// The products that one store offers. They are copies, so they remain valid when the server sends a new product list.

enum class ProductKind { Coins, Energy, PowerUps };

struct StoreProducts {
    std::vector<ProductInfoStruct> products;
    bool hasFeaturedProduct = false;  // true if the first product is shown in the banner instead of a row

    const ProductInfoStruct* featuredProduct() const { return hasFeaturedProduct ? &products.front() : nullptr; }
    std::vector<ProductInfoStruct> rows() const { return {products.begin() + hasFeaturedProduct, products.end()}; }

public:  // The rest of this class is unused so far, but kept for later features.
    // Removes rows without an ID, a title, a price or a description.
    void filterList();
};

// Returns the products for one store: all listed products, except those whose ID contains the word for another kind.
StoreProducts selectProducts(ProductKind productKind, const ProductAndOfferInfoStruct& catalog);

// The two texts in the title of a coin pack. "500 Coins" has the amount "500" and the name "COINS".
struct CoinPackTexts {
    std::string amount;
    std::string name;  // in capitals
    friend bool operator==(const CoinPackTexts&, const CoinPackTexts&) = default;
};
CoinPackTexts splitCoinPackTitle(const std::string& title);
// Returns the title in capitals, without the name of the game. Cuts off the word "coins" and the text after it.
std::string featuredCoinsText(const std::string& title);
// Selects one of `heapCount` pictures of coin heaps for a pack. Returns a number from 1 to `heapCount`, which grows
// with the number of smaller packs in the store.
int coinHeapNumber(const ProductInfoStruct& pack, const StoreProducts& storeProducts, int heapCount);
