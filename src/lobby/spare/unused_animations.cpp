/*
 * Creates the mascot and shows how the players of the current game pay their ticket.
 * `partyBootAnimation` hides the room, reads the ticket cost, and calls `collectFrom` for the
 * local player and for each player on the current page. The plates and coins run their own timed
 * sequences and then leave the layer, while the function itself returns at once.
 */
#include "lobby/spare/unused_animations.h"

#include "controller/economy/wallet.h"
#include "lobby/bidding/ticket_cost.h"
#include "lobby/lobby_kit.h"
#include "lobby/spare/holder_positions.h"
#include "lobby/waiting/party_room.h"
#include "widgets/players/yarvel_page_view.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kGreetingFrames = 21;
constexpr int kCoinsOfEach = 5;

// The reference must outlive the action. It does here, because each node runs the action that
// removes it.
Action hideBootAnim(Node& node) {
    return call([&node] { node.removeFromParent(); });
}

void collectFrom(Node& layer, std::int64_t amount, Vec2 player, Vec2 pot) {
    const auto plate = put(layer, makeNineSlice("ammountbg.png", {90, 0}), player, z::kOnRoad);
    // Must be set for the label to fade in and out with its plate.
    plate->setOpacityAffectsChildren(true);
    plate->setOpacity(0);
    putInCenter(*plate, makeLabel(std::to_string(amount), fonts::kMedium, 22, colors::red));
    const Action rise = parallel(moveBy(0.2f, {0, 0.75f * plate->height()}), fadeIn(0.2f));
    // The plate rises for 0.2 seconds, rests for 1 second and travels for 1 second, so it is gone
    // after 2.2 seconds.
    plate->run(sequence(rise, wait(1), parallel(moveTo(1, pot), fadeOut(1)), hideBootAnim(*plate)));

    for (int index = 0; index < kCoinsOfEach; ++index) {
        const auto coin = put(layer, makeSprite("coins.png"), player, z::kOnRoad);
        coin->setOpacity(0);
        // Coin 0 leaves after 1.3 seconds and coin 4 after 1.7, so they follow the plate in a
        // line.
        const float delay = 1.3f + 0.1f * static_cast<float>(index);
        coin->run(sequence(wait(delay), fadeIn(0), moveTo(1, pot), hideBootAnim(*coin)));
    }
}

}  // namespace

Mascot createYarvel(Node& layer) {
    addSpriteSheet("spritesheets/Yarvel_Character_MainScreen.plist");
    Mascot mascot;
    for (int number = 1; number <= kGreetingFrames; ++number) {
        mascot.yarvelFrames.push_back(findSheetFrame("yarvel_login" + std::to_string(number) + ".png"));
    }
    // The loop above has added at least one entry, so `front` is valid.
    mascot.yarvelSprite = Sprite::fromFrame(mascot.yarvelFrames.front());
    if (mascot.yarvelSprite) put(layer, mascot.yarvelSprite, visibleSize().at(-0.5f, 0.5f), z::kSelection);
    return mascot;
}

std::vector<std::string> getParallaxRoadList() { return std::vector<std::string>(3, "foreground.png"); }

void partyBootAnimation(Node& layer, PartyRoom& room, const YarvelPageView& players, Vec2 pot) {
    // Without a game there is no ticket cost to read, and the room stays visible.
    if (!currentGame()) return;
    room.hide();
    const std::int64_t amount = ownTicketCost(*currentGame());
    collectFrom(layer, amount, getHolderPosFor(0), pot);
    // The change is negative: a ticket of 50 adds -50. It is booked once, for the local player
    // only.
    controller().wallet().addPendingMoney(change_cause::kTicket, -amount);
    for (int slot = 0; slot < players.getplayerCountCurPage(); ++slot) {
        collectFrom(layer, amount, players.getHolderPosFor(slot), pot);
        // The sound comes after 2 seconds, while the coins are flying.
        layer.run(sequence(wait(2), call([] { playEffect("sounds/YQ_SD_UI_Collecting_Boot_v3.mp3"); })));
    }
}

}  // namespace lobby
