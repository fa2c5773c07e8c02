#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "practice/state/server_state.h"

// The products and tournaments. The device's store provides titles and prices. On the desktop these come from
// assets/store_catalogue.ini, which lists the same product ids.
namespace practice {

struct Product {
    // The store dialogs show only BestBuy and Regular products. List the BestBuy product of a dialog before the others.
    enum class Placement { BestBuy, Regular, SpecialOffer, TournamentPage };

    // The word "chips", "energy" or "power" in the id determines which store dialog shows the product.
    std::string id;
    Placement placement;
    std::string picture;
    std::int64_t coins = 0;
    int energy = 0;
    Counts energy_items;
    Counts power_ups;
    std::string tournament_id;  // Set if the product is a ticket for a tournament.
};

struct Tournament {
    std::string id;
    std::string name;
    std::string ticket_product_id;  // If this is empty, anybody may enter.
    // The second prize is half of the first, and the third prize is half of the second.
    std::int64_t first_prize;
};

const std::vector<Product>& products();
const std::vector<Tournament>& tournaments();
const Tournament* findTournament(const std::string& id);

Xml describeSpecialOffer(std::string_view element_name);  // Lists the product ids as `sku` elements.
void sendSpecialOffer(ServerState& state, const Account& person);

}  // namespace practice
