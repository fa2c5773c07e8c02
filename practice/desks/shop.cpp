/*
 * Lists the products, honours purchases and hands out coins, energy, power-ups and tournament
 * tickets. A purchase passes through takeReceipt, which finds the product, records the fingerprint
 * of the receipt and calls deliver. Energy from purchases, items and invitations goes through
 * giveEnergy, which also pushes the new balance. Handlers that push new balances answer the
 * request first. Tickets and free registrations end up in the same set, person.tournaments.
 */
#include "practice/desks/shop.h"

#include <rapidjson/document.h>

#include <algorithm>

#include "practice/house/catalogue.h"
#include "practice/text.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

constexpr std::int64_t largest_video_reward = 1000;
constexpr std::int64_t most_rewarded_invitations = 5;

struct EnergyItem {
    const char* name;
    int energy;
};

constexpr EnergyItem energy_items[] = {{"carrot", 1}, {"almond", 2}, {"spinach", 3}, {"broccoli", 5}};

// Products for the shelf and the best buy go straight into the reply, all others into the group
// "hproductid". A best buy is listed twice, once as "productid" like the rest and once as
// "bestbuy".
void listProducts(const Request& request) {
    using enum Product::Place;
    auto reply = request.reply();
    auto hidden = group("hproductid");
    for (const auto& product : products()) {
        (product.place == BestBuy || product.place == Shelf ? reply : hidden).add({{"productid", product.id}});
        if (product.place == BestBuy) reply.add({{"bestbuy", product.id}});
    }
    // The group is added only now, after the loop has filled it. It is sent even if it is empty.
    request.answer(reply.add({hidden}));
}

// Finds the product that a purchase names. Returns null if the text is not a JSON object, has no
// "productId" or names an unknown product.
const Product* productOf(const std::string& purchase_json) {
    rapidjson::Document purchase;
    // The iterative parser does not recurse, so deeply nested input from a client cannot exhaust
    // the stack.
    purchase.Parse<rapidjson::kParseIterativeFlag>(purchase_json.c_str());
    // After a parse error the document is still null and thus no object. The member must be
    // checked before it is read below, because RapidJSON asserts that it exists.
    if (!purchase.IsObject() || !purchase.HasMember("productId")) return nullptr;
    for (const auto& product : products()) {
        // A "productId" that is not a string equals none of the ids, so it needs no check of its
        // own.
        if (purchase["productId"] == product.id.c_str()) return &product;
    }
    return nullptr;
}

void confirmTicket(House& house, Account& person, const Tournament& tournament) {
    // This entry is what registerForTournament looks for when a tournament needs a ticket.
    person.tournaments.insert(tournament.id);
    const auto push =
        query("yarvel:iq:paidregistration", {{"tour_id", tournament.id},
                                             {"reply", "You have a ticket for " + tournament.name + "."},
                                             {"redirection_url", pageFor(house, "/tournaments", person)}});
    house.post.push(person, describeTournamentMedia(push, house, tournament.id));
}

void deliver(House& house, Account& person, const Product& product) {
    // The coins come before the energy, because giveEnergy ends with tellMoney. That one push
    // reports both, and it happens even if the product contains no energy.
    house.ledger.grant(person, product.coins, "purchase");
    giveEnergy(house, person, product.energy);
    for (const auto& [item, count] : product.energy_items) person.energy_items[item] += count;
    for (const auto& [kind, count] : product.power_ups) person.power_ups[kind] += count;
    if (!product.energy_items.empty()) tellEnergyItems(house, person);
    if (!product.power_ups.empty()) house.tellPowerUps(person);
    if (const auto tournament = findTournament(product.tournament)) confirmTicket(house, person, *tournament);
}

// Checks the receipts of all accounts, because a device that has missed the reply sends the receipt again, perhaps from
// another account.
bool isHonoured(House& house, const std::string& receipt) {
    return std::ranges::any_of(house.accounts.all(),
                               [&](const auto& entry) { return entry.second.receipts.contains(receipt); });
}

void takeReceipt(House& house, const Request& request) {
    const auto purchase = decodeBase64(request.text("token"));
    const auto product = productOf(purchase);
    if (!product) return request.refuseWithCode(400, "We do not sell that.");
    // The fingerprint covers the decoded purchase, not the token, so tokens that decode to the
    // same bytes count as one receipt.
    const auto receipt = fingerprint(purchase);
    if (isHonoured(house, receipt)) return request.refuseWithCode(409, "This receipt has been honoured already.");
    // The receipt is recorded after the check, which would otherwise find it, and before the
    // delivery, so that a repeated request is refused.
    request.person().receipts.insert(receipt);
    request.grant({{"token", request.text("token")}, {"signature", request.text("signature")}});
    deliver(house, request.person(), *product);
}

void registerForTournament(House& house, const Request& request) {
    const auto tournament = findTournament(request.text("tour_id"));
    if (!tournament) return request.refuse("There is no such tournament.");
    auto& registered = request.person().tournaments;
    // A free tournament registers the person on the spot. For any other, the id must already be in
    // the set, put there by confirmTicket. Registering twice changes nothing.
    if (tournament->ticket.empty()) registered.insert(tournament->id);
    if (!registered.contains(tournament->id)) return request.refuse("This tournament needs a ticket.");
    const auto reply = request.reply({{"tour_id", tournament->id}, {"reply", "registered"}, {"registration", true}});
    request.answer(describeTournamentMedia(reply, house, tournament->id));
}

// Tells the client when to request its energy again. Does this even if the energy is full, because the person can spend
// some at any moment, and the server then refills it.
void tellNextEnergy(const House& house, const Request& request) {
    auto& person = request.person();
    // Brings the energy up to date first, because the due time and the level below are read from
    // the account.
    person.growEnergy(house.agenda.now());
    // The extra 0.999 seconds make up for the fraction that is lost in whole seconds. If 12.3
    // seconds remain, 13.299 are converted, which gives at least 13, so the client does not ask
    // too early.
    const auto due = person.energy_since + energy_period + seconds(0.999);
    request.grant({{"energy", person.energy},
                   {"next_etime", wholeSeconds(due - house.agenda.now())},
                   {"utc_next_etime", person.energy < person.energyCapacity() ? wholeSeconds(due) : 0}});
}

void useEnergyItem(House& house, const Request& request) {
    auto& person = request.person();
    // The client's spelling may differ in case. "Spinach" finds "spinach", which takes one from
    // the stock and gives 3 energy.
    const auto item = std::ranges::find(energy_items, lowerCase(request.text("energyid")), &EnergyItem::name);
    // The end must be tested first, because item points to nothing there. Looking up a kind that
    // the person has never had creates an entry of 0, which is refused like an unknown kind.
    if (item == std::end(energy_items) || person.energy_items[item->name] < 1) {
        return request.refuse("You have none left.");
    }
    request.grant({{"energyid", request.text("energyid")}});
    --person.energy_items[item->name];
    giveEnergy(house, person, item->energy);
    tellEnergyItems(house, person);
}

void rewardVideo(House& house, const Request& request) {
    // The client names the amount, so it is forced into the range from 1 to 1000: 0 becomes 1, and
    // 5000 becomes 1000.
    const auto coins = std::clamp<std::int64_t>(request.number("amount"), 1, largest_video_reward);
    request.grant({{"amount", coins}});
    house.ledger.grant(request.person(), coins, "video");
    house.tellMoney(request.person());
}

void rewardInvitations(House& house, const Request& request) {
    // Counts the "friend" elements directly inside the request. Each gives one energy up to the
    // limit, so 3 friends give 3 and 8 give 5.
    const std::int64_t friends = std::ranges::count(request.content().children, "friend", &Element::name);
    request.grant();
    giveEnergy(house, request.person(), static_cast<int>(std::min(friends, most_rewarded_invitations)));
}

}  // namespace

void routeShop(House& house, Routes& routes) {
    routes["game:iq:productlist"] = listProducts;
    routes["quobi:iq:payment"] = std::bind_front(takeReceipt, std::ref(house));
    routes["yarvel:iq:notifyregistration"] = std::bind_front(registerForTournament, std::ref(house));
    routes["yarvel:iq:energyrefill"] = std::bind_front(tellNextEnergy, std::ref(house));
    routes["yarvel:iq:claimenergy"] = std::bind_front(useEnergyItem, std::ref(house));
    routes["yarvel:iq:get:rewardForVideo"] = std::bind_front(rewardVideo, std::ref(house));
    routes["yarvel:iq:get:shareviachips"] = std::bind_front(rewardInvitations, std::ref(house));
}

void tellProductPictures(House& house, const Account& person) {
    auto list = query("game:iq:producturls");
    // Covers hidden products too, since it does not look at their place.
    for (const auto& product : products()) {
        const auto url = house.artAddress("product_" + product.picture + ".png");
        list.add({group("product", {{"productid", product.id}, {"url", url}})});
    }
    house.post.push(person, list);
}

// Lists all kinds of item, even those of which the person has none, because the client ignores kinds that were missing
// in its first list.
void tellEnergyItems(House& house, Account& person) {
    auto list = query("yarvel:iq:energyupdate");
    for (const auto& [name, energy] : energy_items) {
        // The lookup adds a missing kind with amount 0, which is why this function needs an
        // account that it can change.
        list.add(
            {group("energy", {{"name", name}, {"amount", person.energy_items[name]}, {"energyonconsume", energy}})});
    }
    house.post.push(person, list);
}

void giveEnergy(House& house, Account& person, int energy) {
    // The growth up to now is settled before the gift is added, so that it is worked out from the
    // level that the person had until this moment.
    person.growEnergy(house.agenda.now());
    person.energy += energy;
    house.tellMoney(person);
}

}  // namespace practice
