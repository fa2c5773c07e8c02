#pragma once

#include <gmock/gmock.h>

#include "screens/screen_world.h"
#include "session/jabber.h"

// Tests the stores over an empty scene. There is no Java device, so the test sets the products that are for sale.
class StoreTest : public testing::Test {
protected:
    using Products = std::vector<ProductInfoStruct>;

    GameController& game() { return world.game(); }

    void setProducts(Products products) {
        const ProductAndOfferInfoStruct record{.products = std::move(products)};
        world.session().purchases().SignalProductList(std::make_shared<ProductAndOfferInfoStruct>(record));
    }
    // Makes numbered products, beginning with 1. For example, "energy.7" has the price "$7" and the title "Pack 7: 7
    // things (Yarvel Quiz)".
    static Products makeProducts(const std::string& idPrefix, int count) {
        Products products;
        for (int number = 1; number <= count; ++number) {
            const std::string n = std::to_string(number);
            const std::string title = idPrefix == "chips" ? n + " Coins" : "Pack " + n + ": " + n + " things";
            products.push_back({.productId = idPrefix + "." + n, .price = "$" + n, .title = title + " (Yarvel Quiz)"});
        }
        return products;
    }
    void waitForAnimation() { world.run(0.5f); }

    ScreenWorld world{{.serverOptions = {.initial_energy = 4}, .hasEmptyLobby = true}};
};
