/*
 * Finds the player by user name and answers a reported event with a banner, after a reward if the
 * event is an offer. payForOffer() chooses energy or coins by the placement. An unknown player, a
 * robot or an unknown event gets a 404, and nothing is paid.
 */
#include "practice/web/simulated_sdks.h"

#include "practice/handlers/notifications.h"
#include "practice/handlers/shop.h"

namespace practice {
namespace {

constexpr int coins_for_an_offer = 100;
constexpr int energy_for_an_offer = 1;

void payForOffer(ServerState& state, Account& person, std::string_view placement) {
    // This branch returns early, so an offer pays energy or coins, not both. A placement without
    // this prefix, even an empty one, pays coins.
    if (placement.starts_with("Energy")) {
        addEnergy(state, person, energy_for_an_offer);
        return sendBanner(state, person, "Here is " + std::to_string(energy_for_an_offer) + " free energy!");
    }
    state.ledger.grant(person, coins_for_an_offer, "offer");
    // Comes after the grant, so that the client gets the new balance.
    state.sendCoinsEnergyAndLevel(person);
    sendBanner(state, person, "Here are " + std::to_string(coins_for_an_offer) + " free coins!");
}

}  // namespace

WebResponse handleSimulatedSdkEvent(ServerState& state, const WebRequest& request) {
    const auto person = state.accounts.findByUserName(request.parameter("user"));
    if (!person || person->isRobot()) return {"text/plain", "There is no such player.", 404};
    const auto event = request.parameter("event");
    if (event == "offer") {
        payForOffer(state, *person, request.parameter("placement"));
    } else if (event == "copy") {
        sendBanner(state, *person, "Copied! Paste it to a friend.");
    } else {
        return {"text/plain", "There is no such event.", 404};
    }
    return {"text/plain", "Thank you."};
}

}  // namespace practice
