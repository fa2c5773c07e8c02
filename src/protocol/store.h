#pragma once

#include <string>
#include <vector>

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
