#pragma once

#include <string>
#include <vector>

// Products, offers and receipts. Plain records: read on the XMPP thread, then owned by whoever gets them on the main
// thread.

// An offer of products to a player who has run out of something.
struct PaywallInfoStruct {
    std::string header_message1;
    std::string header_message2;
    std::vector<std::string> sku_list;  // the products' ids
};

struct ProductIdUrlStruct {
    std::string productid;
    std::string url;  // its picture
};

struct ProductIdUrlInfo {
    std::vector<ProductIdUrlStruct> products;
};

enum class OfferKind { Wall, Video };

// Free coins for something other than money.
struct OfferStruct {
    std::string text;
    std::string label;
    std::string count = "0";
    OfferKind kind = OfferKind::Wall;
};

// What the server sells. The platform's store knows its description, price and title, and the session fills them in.
struct ProductInfoStruct {
    std::string productId;
    std::string description;
    std::string price;  // as the store writes it, with its currency
    std::string title;
    std::string value;
    bool isSubscription = false;
    bool isPopular = false;
    bool isBestBuy = false;
    bool isListed = true;  // false for what only an offer may show
};

struct ProductAndOfferInfoStruct {
    std::vector<ProductInfoStruct> products;
    std::vector<OfferStruct> offers;
    std::string errorText;  // why there is no list
};

// What the server says to the receipt of a purchase.
struct PaymentReceiptResult {
    std::string signature;
    std::string purchaseData;
    std::string errorText;
    std::string errorCode;
    bool is_final = false;  // the receipt itself is at fault
};
