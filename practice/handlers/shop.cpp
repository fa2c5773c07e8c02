/*
 * Lists products, turns receipts and rewards into goods, and registers people for tournaments. A
 * receipt is decoded, matched to a product, compared with the receipts of all accounts, recorded
 * and answered before deliverProduct hands out the goods. Coins pass through the ledger, while
 * energy passes through addEnergy, which also sends the new totals. Tickets and registrations
 * share one set of tournament ids in the account: a purchase fills it, and registration later
 * looks there.
 */
#include "practice/handlers/shop.h"

#include <rapidjson/document.h>

#include <algorithm>

#include "practice/state/catalogue.h"
#include "practice/text.h"
#include "practice/web/downloads.h"
#include "practice/web/pages.h"

namespace practice {
namespace {

// The client names the amount for a video, so this bounds what one request can bring.
constexpr std::int64_t max_video_reward = 1000;
// Also the most energy that one request can bring, as each invitation counts for one unit.
constexpr std::int64_t max_rewarded_invitations = 5;

struct EnergyItem {
    const char* name;
    int energy;
};

// The names must be in lower case, because useEnergyItem converts the requested name before it
// searches here. They are also the keys of Account::energy_items.
constexpr EnergyItem energy_items[] = {{"carrot", 1}, {"almond", 2}, {"spinach", 3}, {"broccoli", 5}};

// Best buys and regular products stand directly in the reply, and all others inside "hproductid".
// A best buy appears twice: as a "productid" like the rest, and again as "bestbuy".
void listProducts(const Request& request) {
    using enum Product::Placement;
    auto reply = request.reply();
    auto hidden = makeElement("hproductid");
    for (const auto& product : products()) {
        (product.placement == BestBuy || product.placement == Regular ? reply : hidden)
            .add({{"productid", product.id}});
        if (product.placement == BestBuy) reply.add({{"bestbuy", product.id}});
    }
    request.answer(reply.add({hidden}));
}

// Returns null if the text is not a JSON object, has no "productId" or names an unknown product. A
// parse error leaves the document null, so the check for an object covers it too.
const Product* productOf(const std::string& purchase_json) {
    rapidjson::Document purchase;
    // The iterative parser needs no recursion, so deeply nested input cannot exhaust the call
    // stack.
    purchase.Parse<rapidjson::kParseIterativeFlag>(purchase_json.c_str());
    if (!purchase.IsObject() || !purchase.HasMember("productId")) return nullptr;
    for (const auto& product : products()) {
        // A "productId" that is not a string simply compares unequal.
        if (purchase["productId"] == product.id.c_str()) return &product;
    }
    return nullptr;
}

// The id recorded here is what lets registerForTournament accept a tournament that needs a ticket.
void confirmTicket(ServerState& state, Account& person, const Tournament& tournament) {
    person.registered_tournament_ids.insert(tournament.id);
    const auto push =
        makeQuery("yarvel:iq:paidregistration", {{"tour_id", tournament.id},
                                                 {"reply", "You have a ticket for " + tournament.name + "."},
                                                 {"redirection_url", pageUrl(state, "/tournaments", person)}});
    state.connections.push(person, describeTournamentMedia(push, state, tournament.id));
}

void deliverProduct(ServerState& state, Account& person, const Product& product) {
    // The coins must come before addEnergy, which sends coins and energy together, even when the
    // product brings no energy. In the other order that message would show the old balance.
    state.ledger.grant(person, product.coins, "purchase");
    addEnergy(state, person, product.energy);
    // A kind that the person has never had starts at 0, because the map creates missing entries.
    for (const auto& [item, count] : product.energy_items) person.energy_items[item] += count;
    for (const auto& [kind, count] : product.power_ups) person.power_ups[kind] += count;
    if (!product.energy_items.empty()) sendEnergyItems(state, person);
    if (!product.power_ups.empty()) state.sendPowerUps(person);
    if (const auto tournament = findTournament(product.tournament_id)) confirmTicket(state, person, *tournament);
}

// Checks the receipts of all accounts, because a device that has missed the reply sends the receipt again, perhaps from
// another account.
bool isReceiptUsed(ServerState& state, const std::string& receipt) {
    return std::ranges::any_of(state.accounts.all(),
                               [&](const auto& entry) { return entry.second.receipt_fingerprints.contains(receipt); });
}

void handleReceipt(ServerState& state, const Request& request) {
    const auto purchase = decodeBase64(request.text("token"));
    const auto product = productOf(purchase);
    if (!product) return request.refuseWithErrorCode(400, "We do not sell that.");
    // The fingerprint is taken from the decoded purchase, so it does not depend on how the Base64
    // text was written.
    const auto receipt = fingerprint(purchase);
    if (isReceiptUsed(state, receipt))
        return request.refuseWithErrorCode(409, "This receipt has been honoured already.");
    // Recorded before anything is delivered, so that a repeated request ends at the 409 above. The
    // reply also precedes the messages that deliverProduct pushes.
    request.person().receipt_fingerprints.insert(receipt);
    request.accept({{"token", request.text("token")}, {"signature", request.text("signature")}});
    deliverProduct(state, request.person(), *product);
}

void registerForTournament(ServerState& state, const Request& request) {
    const auto tournament = findTournament(request.text("tour_id"));
    if (!tournament) return request.refuse("There is no such tournament.");
    auto& registered = request.person().registered_tournament_ids;
    // A tournament without a ticket product is free, and asking is enough. For the others the id
    // must already be there from confirmTicket. Asking again gives the same answer, because a set
    // ignores duplicates.
    if (tournament->ticket_product_id.empty()) registered.insert(tournament->id);
    if (!registered.contains(tournament->id)) return request.refuse("This tournament needs a ticket.");
    const auto reply = request.reply({{"tour_id", tournament->id}, {"reply", "registered"}, {"registration", true}});
    request.answer(describeTournamentMedia(reply, state, tournament->id));
}

// Sends the current energy. Also sends when the next unit is due: in seconds from now, and as a Unix time. Both values
// are 0 if the energy does not grow.
void sendNextEnergyTime(const ServerState& state, const Request& request) {
    auto& person = request.person();
    const auto now = state.scheduler.now();
    // Must run before the fields below are read, so that they include the growth up to now.
    person.updateEnergy(now);
    // Purchases and rewards can lift the energy above the capacity, so this tests for "less than"
    // and not for "unequal".
    const bool grows = person.energy < person.energyCapacity() && !person.has_unlimited_energy;
    // If the period is 60 seconds and the current unit began to grow 45 seconds ago, "next_etime"
    // is 15.
    const auto due = person.energy_growth_start + energy_growth_period;
    request.accept({{"energy", person.energy},
                    {"next_etime", grows ? wholeSeconds(due - now) : 0},
                    {"utc_next_etime", grows ? wholeSeconds(due) : 0}});
}

void useEnergyItem(ServerState& state, const Request& request) {
    auto& person = request.person();
    const auto item = std::ranges::find(energy_items, toLowerCase(request.text("energyid")), &EnergyItem::name);
    // The test for the end comes first, because the item may be dereferenced only if it was found.
    // An unknown name and an empty stock get the same refusal.
    if (item == std::end(energy_items) || person.energy_items[item->name] < 1) {
        return request.refuse("You have none left.");
    }
    // Returns the name as the client spelled it, not in lower case.
    request.accept({{"energyid", request.text("energyid")}});
    --person.energy_items[item->name];
    addEnergy(state, person, item->energy);
    sendEnergyItems(state, person);
}

void rewardVideo(ServerState& state, const Request& request) {
    // A request for 5000 coins yields 1000, and one for 0 or -3 yields 1.
    const auto coins = std::clamp<std::int64_t>(request.number("amount"), 1, max_video_reward);
    request.accept({{"amount", coins}});
    state.ledger.grant(request.person(), coins, "video");
    state.sendCoinsEnergyAndLevel(request.person());
}

void rewardInvitations(ServerState& state, const Request& request) {
    // Counts the children named "friend": 3 give 3 units of energy, 8 give 5. The explicit type
    // matches the limit, as std::min needs two equal types.
    const std::int64_t friends = std::ranges::count(request.content().children, "friend", &Element::name);
    request.accept();
    addEnergy(state, request.person(), static_cast<int>(std::min(friends, max_rewarded_invitations)));
}

}  // namespace

// std::ref makes the handlers share the one state, which must outlive them; bind_front would
// otherwise copy its argument. listProducts needs no state and is entered directly.
void registerShopHandlers(ServerState& state, RequestHandlers& handlers) {
    handlers["game:iq:productlist"] = listProducts;
    handlers["quobi:iq:payment"] = std::bind_front(handleReceipt, std::ref(state));
    handlers["yarvel:iq:notifyregistration"] = std::bind_front(registerForTournament, std::ref(state));
    handlers["yarvel:iq:energyrefill"] = std::bind_front(sendNextEnergyTime, std::ref(state));
    handlers["yarvel:iq:claimenergy"] = std::bind_front(useEnergyItem, std::ref(state));
    handlers["yarvel:iq:get:rewardForVideo"] = std::bind_front(rewardVideo, std::ref(state));
    handlers["yarvel:iq:get:shareviachips"] = std::bind_front(rewardInvitations, std::ref(state));
}

// Includes the products that listProducts puts among the hidden ones.
void sendProductPictureUrls(ServerState& state, const Account& person) {
    auto list = makeQuery("game:iq:producturls");
    for (const auto& product : products()) {
        const auto url = state.artUrl("product_" + product.picture + ".png");
        list.add({makeElement("product", {{"productid", product.id}, {"url", url}})});
    }
    state.connections.push(person, list);
}

// Lists all kinds of item, even those of which the person has none, because the client ignores kinds that were missing
// in its first list.
void sendEnergyItems(ServerState& state, Account& person) {
    auto list = makeQuery("yarvel:iq:energyupdate");
    for (const auto& [name, energy] : energy_items) {
        // Looking up a kind that the person lacks creates an entry with 0, which is why the
        // account cannot be const here.
        list.add({makeElement("energy",
                              {{"name", name}, {"amount", person.energy_items[name]}, {"energyonconsume", energy}})});
    }
    state.connections.push(person, list);
}

void addEnergy(ServerState& state, Account& person, int energy) {
    // Brings the energy up to date first, so that units already due are counted before the
    // addition lifts the total.
    person.updateEnergy(state.scheduler.now());
    person.energy += energy;
    state.sendCoinsEnergyAndLevel(person);
}

}  // namespace practice
