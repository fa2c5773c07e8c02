/*
 * Creates the mascot and animates the payment of a party's entry. For each player, `collectFrom`
 * raises a plate with the amount and then sends the plate and some coins to the pot. The nodes
 * remove themselves at the end of their action sequences, so the caller has nothing to clean up.
 */
#include "lobby/spare/sideshows.h"

#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr int kGreetingFrames = 21;
constexpr int kCoinsOfEach = 5;

// Removes the node instead of hiding it. The action holds a plain reference, so it should run on
// that same node, as in `collectFrom`.
Action hideBootAnim(Node& node) {
    return call([&node] { node.removeFromParent(); });
}

void collectFrom(Node& layer, std::int64_t amount, Vec2 player, Vec2 pot) {
    const auto plate = put(layer, makeNineSlice("ammountbg.png", {90, 0}), player, z::kOnRoad);
    // Lets the label fade together with the plate.
    plate->setPassesOpacity(true);
    plate->setOpacity(0);
    putInMiddle(*plate, makeLabel(std::to_string(amount), fonts::kMedium, 22, colors::red));
    const Action rise = together(moveBy(0.2f, {0, 0.75f * plate->height()}), fadeIn(0.2f));
    plate->run(sequence(rise, wait(1), together(moveTo(1, pot), fadeOut(1)), hideBootAnim(*plate)));

    for (int index = 0; index < kCoinsOfEach; ++index) {
        const auto coin = put(layer, makeSprite("coins.png"), player, z::kOnRoad);
        coin->setOpacity(0);
        // The coins start 0.1 seconds apart, from 1.3 to 1.7 seconds. The plate has then been
        // moving since 1.2 seconds.
        const float delay = 1.3f + 0.1f * static_cast<float>(index);
        coin->run(sequence(wait(delay), fadeIn(0), moveTo(1, pot), hideBootAnim(*coin)));
    }
}

}  // namespace

Mascot createYarvel(Node& layer) {
    addSheet("spritesheets/Yarvel_Character_MainScreen.plist");
    Mascot mascot;
    for (int number = 1; number <= kGreetingFrames; ++number) {
        mascot.yarvelFrames.push_back(frame("yarvel_login" + std::to_string(number) + ".png"));
    }
    mascot.yarvelSprite = Sprite::fromFrame(mascot.yarvelFrames.front());
    // Without a sprite, nothing is added to the layer, but the mascot is still returned.
    if (mascot.yarvelSprite) put(layer, mascot.yarvelSprite, visibleSize().at(-0.5f, 0.5f), z::kSelection);
    return mascot;
}

std::vector<std::string> getParallaxRoadList() { return std::vector<std::string>(3, "foreground.png"); }

void partyBootAnimation(Node& layer, std::int64_t amount, Vec2 ownPlayer, const std::vector<Vec2>& otherPlayers,
                        Vec2 pot) {
    collectFrom(layer, amount, ownPlayer, pot);
    // Lowers the money once, outside the loop, because only the local player's balance is kept
    // here.
    controller().setMoney(std::to_string(controller().getMoneyInInt() - amount));
    for (const Vec2 player : otherPlayers) {
        collectFrom(layer, amount, player, pot);
        layer.run(sequence(wait(2), call([] { playEffect("sounds/YQ_SD_UI_Collecting_Boot_v3.mp3"); })));
    }
}

}  // namespace lobby
