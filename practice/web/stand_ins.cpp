/*
 * Takes an event reported for a user name, pays for it if it is an offer, and confirms it to the
 * player in a banner. Requests for an unknown player, for a robot or with an unknown event end in
 * a 404 before anything is paid or shown.
 */
#include "practice/web/stand_ins.h"

#include "practice/desks/notices.h"
#include "practice/desks/shop.h"

namespace practice {
namespace {

constexpr int coins_for_an_offer = 100;
constexpr int energy_for_an_offer = 1;

void payForOffer(House& house, Account& person, std::string_view placement) {
    // The start of the placement decides the reward: energy for this prefix, coins for everything
    // else, including a missing placement.
    if (placement.starts_with("Energy")) {
        giveEnergy(house, person, energy_for_an_offer);
        return sendBanner(house, person, "Here is " + std::to_string(energy_for_an_offer) + " free energy!");
    }
    house.ledger.grant(person, coins_for_an_offer, "offer");
    // Follows the grant, because the player should be told the amount that includes it.
    house.tellMoney(person);
    sendBanner(house, person, "Here are " + std::to_string(coins_for_an_offer) + " free coins!");
}

}  // namespace

WebAnswer hearStandIn(House& house, const WebRequest& request) {
    const auto person = house.accounts.findUser(request.parameter("user"));
    if (!person || person->isRobot()) return {"text/plain", "There is no such player.", 404};
    const auto event = request.parameter("event");
    if (event == "offer") {
        payForOffer(house, *person, request.parameter("placement"));
    } else if (event == "copy") {
        sendBanner(house, *person, "Copied! Paste it to a friend.");
    } else {
        return {"text/plain", "There is no such event.", 404};
    }
    return {"text/plain", "Thank you."};
}

}  // namespace practice
