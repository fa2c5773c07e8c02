#pragma once

#include <string>
#include <vector>

// Records about products, offers and receipts. Those from the server are created on the XMPP thread and passed to the
// main thread.

// An offer of products to a player who has run out of something, such as power-ups.
struct PaywallInfoStruct {
    std::string header_message1;
    std::string header_message2;
    std::vector<std::string> sku_list;  // product IDs
};

struct ProductIdUrlStruct {
    std::string productid;
    std::string url;  // URL of the picture
};

struct ProductIdUrlInfo {
    std::vector<ProductIdUrlStruct> products;
};

enum class OfferKind { Wall, Video };

// An offer from the offer wall, or for watching a video. The game does not use it yet.
struct OfferStruct {
    std::string text;
    std::string label;
    std::string count = "0";
    OfferKind kind = OfferKind::Wall;
};

// A product that the server sells. The session adds the description, the price and the title, which come from the app
// store.
struct ProductInfoStruct {
    std::string productId;
    std::string description;
    std::string price;  // in the format of the app store, with the currency
    std::string title;
    std::string value;
    bool isSubscription = false;
    bool isPopular = false;
    bool isBestBuy = false;
    bool isListed = true;  // false if the stores do not list the product
};

struct ProductAndOfferInfoStruct {
    std::vector<ProductInfoStruct> products;
    std::vector<OfferStruct> offers;
    std::string errorText;  // error message if the list or its prices could not be loaded
};

// The server's reply after the game has sent the receipt of a purchase.
struct PaymentReceiptResult {
    std::string signature;
    std::string purchaseData;
    std::string errorText;
    std::string errorCode;
    // True if it is useless to send the receipt again, because it is invalid or the server already knows it.
    bool is_final_rejection = false;
};
