/*
 * Holds the fixed lists of products and tournaments, and builds the special offer from the product
 * list. A product row states what a purchase contains, and its placement states where it is shown.
 * A tournament and its ticket refer to each other by id. Both lists are created on the first call
 * and never change, so references and pointers to their entries stay valid.
 */
#include "practice/state/catalogue.h"

namespace practice {
namespace {

// Shared by the product and the tournament, so that the two ids cannot drift apart.
const std::string gold_ticket = "com.quobi.ticket.gold";

// The count applies to each kind, not to the whole pack: with three kinds, ofEachKind(10) gives 30
// power-ups.
Counts ofEachKind(int count) {
    Counts power_ups;
    for (const auto& kind : power_up_kinds) power_ups[kind] = count;
    return power_ups;
}

}  // namespace

const std::vector<Product>& products() {
    using enum Product::Placement;
    // The short rows fill id, placement, picture and coins by position, so they depend on the
    // order of the fields in Product. The other rows name their fields, and what they leave out
    // stays 0 or empty.
    static const std::vector<Product> all = {
        {"com.quobi.chips.25000", BestBuy, "coins", 25000},
        {"com.quobi.chips.500", Regular, "coins", 500},
        {"com.quobi.chips.2000", Regular, "coins", 2000},
        {"com.quobi.chips.5000", Regular, "coins", 5000},
        {"com.quobi.chips.10000", Regular, "coins", 10000},
        {.id = "com.quobi.energy.full", .placement = BestBuy, .picture = "energy", .energy = base_energy_capacity},
        {.id = "com.quobi.energy.carrots", .placement = Regular, .picture = "carrot", .energy_items = {{"carrot", 5}}},
        {.id = "com.quobi.energy.almonds", .placement = Regular, .picture = "almond", .energy_items = {{"almond", 5}}},
        {.id = "com.quobi.energy.spinach",
         .placement = Regular,
         .picture = "spinach",
         .energy_items = {{"spinach", 5}}},
        {.id = "com.quobi.energy.broccoli",
         .placement = Regular,
         .picture = "broccoli",
         .energy_items = {{"broccoli", 5}}},
        {.id = "com.quobi.power.mega", .placement = BestBuy, .picture = "pack", .power_ups = ofEachKind(10)},
        {.id = "com.quobi.power.fifty", .placement = Regular, .picture = "fifty", .power_ups = {{"50-50", 5}}},
        {.id = "com.quobi.power.chance", .placement = Regular, .picture = "chance", .power_ups = {{second_chance, 5}}},
        {.id = "com.quobi.power.poll", .placement = Regular, .picture = "poll", .power_ups = {{"public poll", 5}}},
        {.id = "com.quobi.power.offer.small", .placement = SpecialOffer, .picture = "pack", .power_ups = ofEachKind(3)},
        {.id = "com.quobi.power.offer.large",
         .placement = SpecialOffer,
         .picture = "pack",
         .power_ups = ofEachKind(20)},
        {.id = gold_ticket, .placement = TournamentPage, .picture = "ticket", .tournament_id = "gold"},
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

// Returns null for an unknown id, so check the result before you use it.
const Tournament* findTournament(const std::string& id) {
    for (const auto& tournament : tournaments()) {
        if (tournament.id == id) return &tournament;
    }
    return nullptr;
}

// The caller chooses the name of the outer element, so the same list fits into different messages.
// The ids keep the order of products(), which puts the small offer before the large one.
Xml describeSpecialOffer(std::string_view element_name) {
    auto list = makeElement(element_name);
    for (const auto& product : products()) {
        if (product.placement == Product::Placement::SpecialOffer) list.add({{"sku", product.id}});
    }
    return list;
}

void sendSpecialOffer(ServerState& state, const Account& person) {
    state.connections.push(person, makeQuery("quobi:game:paywallinfo", {{"header_message1", "Out of power-ups?"},
                                                                        {"header_message2", "These are just for you."},
                                                                        describeSpecialOffer("sku_list")}));
}

}  // namespace practice
