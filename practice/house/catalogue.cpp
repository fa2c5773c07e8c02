/*
 * Holds the fixed lists of products and tournaments, and builds the message that offers some of
 * the products to a person. Both lists are built on first use and stay unchanged until the program
 * ends, so the pointer from a tournament search stays valid. The gold ticket and the gold
 * tournament name each other, so their ids must change together.
 */
#include "practice/house/catalogue.h"

namespace practice {
namespace {

const std::string gold_ticket = "com.quobi.ticket.gold";

// Takes its keys from `power_up_kinds`, so a kind added there joins each mixed pack without a
// change here.
Counts ofEachKind(int count) {
    Counts power_ups;
    for (const auto& kind : power_up_kinds) power_ups[kind] = count;
    return power_ups;
}

}  // namespace

const std::vector<Product>& products() {
    using enum Product::Place;
    // The coin products fill the first four fields by position: id, place, picture and coins.
    // Reordering the fields of `Product` would break them. Power-up keys must match
    // `power_up_kinds`, because `House::tellPowerUps` reports only those kinds.
    static const std::vector<Product> all = {
        {"com.quobi.chips.25000", BestBuy, "coins", 25000},
        {"com.quobi.chips.500", Shelf, "coins", 500},
        {"com.quobi.chips.2000", Shelf, "coins", 2000},
        {"com.quobi.chips.5000", Shelf, "coins", 5000},
        {"com.quobi.chips.10000", Shelf, "coins", 10000},
        {.id = "com.quobi.energy.full", .place = BestBuy, .picture = "energy", .energy = full_energy},
        {.id = "com.quobi.energy.carrots", .place = Shelf, .picture = "carrot", .energy_items = {{"carrot", 5}}},
        {.id = "com.quobi.energy.almonds", .place = Shelf, .picture = "almond", .energy_items = {{"almond", 5}}},
        {.id = "com.quobi.energy.spinach", .place = Shelf, .picture = "spinach", .energy_items = {{"spinach", 5}}},
        {.id = "com.quobi.energy.broccoli", .place = Shelf, .picture = "broccoli", .energy_items = {{"broccoli", 5}}},
        {.id = "com.quobi.power.mega", .place = BestBuy, .picture = "pack", .power_ups = ofEachKind(10)},
        {.id = "com.quobi.power.fifty", .place = Shelf, .picture = "fifty", .power_ups = {{"50-50", 5}}},
        {.id = "com.quobi.power.chance", .place = Shelf, .picture = "chance", .power_ups = {{second_chance, 5}}},
        {.id = "com.quobi.power.poll", .place = Shelf, .picture = "poll", .power_ups = {{"public poll", 5}}},
        {.id = "com.quobi.power.offer.small", .place = Offer, .picture = "pack", .power_ups = ofEachKind(3)},
        {.id = "com.quobi.power.offer.large", .place = Offer, .picture = "pack", .power_ups = ofEachKind(20)},
        {.id = gold_ticket, .place = Page, .picture = "ticket", .tournament = "gold"},
    };
    return all;
}

const std::vector<Tournament>& tournaments() {
    static const std::vector<Tournament> all = {
        {"open", "The Open", "", 1000},
        {"gold", "The Gold Cup", gold_ticket, 10000},
    };
    return all;
}

// Returns null for an unknown id, so a caller that passes on an id from outside has to check.
const Tournament* findTournament(const std::string& id) {
    for (const auto& tournament : tournaments()) {
        if (tournament.id == id) return &tournament;
    }
    return nullptr;
}

Xml offeredProducts(std::string_view list_name) {
    auto list = group(list_name);
    for (const auto& product : products()) {
        // With the present list this adds two `sku` entries, the small and the large offer pack.
        if (product.place == Product::Place::Offer) list.add({{"sku", product.id}});
    }
    return list;
}

// Names no sender, so the push leaves as `game_domain` and keeps its order with other pushes from
// there. Nothing is sent if the person is offline.
void sendOffer(House& house, const Account& person) {
    house.post.push(person, query("quobi:game:paywallinfo", {{"header_message1", "Out of power-ups?"},
                                                             {"header_message2", "These are just for you."},
                                                             offeredProducts("sku_list")}));
}

}  // namespace practice
