#pragma once

#include <gmock/gmock.h>

#include "screens/screen_world.h"
#include "session/jabber.h"

// The stores over a bare sky. There is no Java here, so the test says what is for sale.
class StoreTest : public testing::Test {
protected:
    using Products = std::vector<ProductInfoStruct>;

    GameController& game() { return world.game(); }

    void stock(Products products) {
        const ProductAndOfferInfoStruct record{.products = std::move(products)};
        world.session().purchases().SignalProductList(std::make_shared<ProductAndOfferInfoStruct>(record));
    }
    // "energy.7" is "Pack 7: 7 things" for "$7", from 1 on.
    static Products numbered(const std::string& goods, int count) {
        Products products;
        for (int number = 1; number <= count; ++number) {
            const std::string n = std::to_string(number);
            const std::string title = goods == "chips" ? n + " Coins" : "Pack " + n + ": " + n + " things";
            products.push_back({.productId = goods + "." + n, .price = "$" + n, .title = title + " (Yarvel Quiz)"});
        }
        return products;
    }
    void letItMove() { world.run(0.5f); }

    ScreenWorld world{{.house = {.energy = 4}, .plainLobby = true}};
};
