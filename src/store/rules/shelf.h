#pragma once

#include <string>
#include <vector>

#include "protocol/store/store.h"

// What a store offers of all that the server sells. A shelf holds copies, so a new product list leaves it whole.

enum class Goods { Coins, Energy, PowerUps };

struct Shelf {
    std::vector<ProductInfoStruct> products;
    bool hasFeatured = false;  // the first product stands in the banner, and is no row

    const ProductInfoStruct* featured() const { return hasFeatured ? &products.front() : nullptr; }
    std::vector<ProductInfoStruct> rows() const { return {products.begin() + hasFeatured, products.end()}; }

public:  // Spare: nothing calls these.
    // Drops the rows that the platform's store has not described fully.
    void filterList();
};

// All listed products whose ids do not name other goods.
Shelf shelfOf(Goods goods, const ProductAndOfferInfoStruct& record);

// The packs of coins are titled "500 Coins".
struct CoinPackTexts {
    std::string amount;
    std::string name;  // in capitals
    friend bool operator==(const CoinPackTexts&, const CoinPackTexts&) = default;
};
CoinPackTexts coinPackTexts(const std::string& title);
// All that stands before the word "coins", in capitals.
std::string featuredCoinsText(const std::string& title);
// Which of so many heaps of coins goes with a pack, from 1 on: the larger it is among those on the shelf, the later.
int heapOf(const ProductInfoStruct& pack, const Shelf& shelf, int heaps);
