#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "practice/house/house.h"

// What can be bought. The titles and prices are the device's matter: assets/store_catalogue.ini names the same ids.
namespace practice {

struct Product {
    enum class Place { BestBuy, Shelf, Offer, Page };  // a store shows the first two, and the best buy first

    std::string id;  // the stores sort by the words "chips", "energy" and "power" in it
    Place place;
    std::string picture;
    std::int64_t coins = 0;
    int energy = 0;
    Counts energy_items;
    Counts power_ups;
    std::string tournament;  // that it is the ticket for
};

struct Tournament {
    std::string id;
    std::string name;
    std::string ticket;       // the product; without one anybody may enter
    std::int64_t best_prize;  // each of the next two places gets half of the one before
};

const std::vector<Product>& products();
const std::vector<Tournament>& tournaments();
const Tournament* findTournament(const std::string& id);

Xml offeredProducts(std::string_view list_name);  // their ids, each as `sku`
void sendOffer(House& house, const Account& person);

}  // namespace practice
