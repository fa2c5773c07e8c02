/*
 * Builds the lobby's background and moves two rows of houses at different speeds, which gives an
 * impression of depth. setupParallaxNode() must run before the other methods, because they use its
 * nodes. The cloud methods depend on a flag in the controller: animateInTransitionalClouds() sets
 * it and removeClouds() clears it, while animateOutTransitionalClouds() opens the curtain without
 * touching it.
 */
#include "lobby/common/lobby_scenery.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/screens/main_layer_z.h"
#include "lobby/lobby_kit.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace lobby {
namespace {

// The negative value moves the houses to the left.
constexpr Vec2 kScrollPerSecond{-300, 0};
constexpr float kCloudDriftPerFrame = 1;
constexpr float kCurtainSeconds = 1;

std::vector<std::string> getParallaxSequenceForegroundList() { return {"house_middle_layer_1.png"}; }
std::vector<std::string> getParallaxSequenceBackgroundList() { return {"house_middle_layer_2.png"}; }

// Adds the pictures side by side at the right end of the layer, and extends the layer.
void addItemsOverAParallaxLayer(Node& layer, const std::vector<std::string>& frames) {
    for (const std::string& frame : frames) {
        const auto item = makeSprite(frame);
        // The layer's width is the place where the next picture begins. With pictures 500 wide,
        // the first is centered at 250 and the second at 750.
        put(layer, item, {layer.width() + item->width() / 2, item->height() / 2});
        layer.setContentSize({layer.width() + item->width(), std::max(layer.height(), item->height())});
    }
}

}  // namespace

LobbyScenery::LobbyScenery(Node& layer) : layer_(layer) {}
LobbyScenery::~LobbyScenery() = default;

void LobbyScenery::setupParallaxNode() {
    layer_.addChild(makeSky(), z::kScenery);
    houseParallax_ = put(layer_, InfiniteParallaxNode::create(), {}, z::kScenery);
    // The rear row gets the lower z and the smaller factor, so it lags behind the front row.
    addHouseLayer(getParallaxSequenceBackgroundList(), 2, 0.5f);
    addHouseLayer(getParallaxSequenceForegroundList(), 3, 0.8f);
    put(layer_, create<DriftingClouds>(kCloudDriftPerFrame), {}, z::kScenery)->setDrifting(true);
    roadLayer_ = put(layer_, create<Road>(roadLayerHeight, roadYelloLayerHeight), {}, z::kRoad);
    cloudCurtain_ = put(layer_, create<CloudCurtain>(), {}, main_layer_z::kClouds);
}

// Adds two equal strips of houses, so that one fills the screen while the other moves back to the right.
void LobbyScenery::addHouseLayer(const std::vector<std::string>& frameNames, int z, float speed) {
    for (const float place : {0.0f, 1.0f}) {
        // The strip grows until it is at least as wide as the screen: on a screen 750 wide, two
        // pictures of 500 give 1000. The list must therefore contain a picture with a width above
        // 0, or the loop would not end.
        const auto strip = create<Node>();
        while (strip->width() < visibleSize().width) addItemsOverAParallaxLayer(*strip, frameNames);
        // The second strip starts exactly where the first one ends, so there is no gap between
        // them.
        houseParallax_->addChild(strip, z, Vec2{speed, 0}, Vec2{place * strip->width(), 0});
    }
}

void LobbyScenery::scroll(float elapsedSeconds) {
    // The distance depends on the time and not on the frame rate: 0.02 seconds move the houses by
    // 6 points.
    houseParallax_->setPosition(houseParallax_->position() + kScrollPerSecond * elapsedSeconds);
    houseParallax_->updatePosition(kScrollPerSecond);
}

void LobbyScenery::animateInTransitionalClouds() {
    // A second call must not start the closing again while the curtain is in use.
    if (controller().screen().isCloudsAnimating()) return;
    controller().screen().setCloudAnimation(true);
    cloudCurtain_->close(kCurtainSeconds);
}

void LobbyScenery::animateOutTransitionalClouds() { cloudCurtain_->open(kCurtainSeconds); }

void LobbyScenery::removeClouds() {
    if (!controller().screen().isCloudsAnimating()) return;
    // Clearing the flag lets animateInTransitionalClouds() close the curtain again later.
    controller().screen().setCloudAnimation(false);
    animateOutTransitionalClouds();
    cloudCurtain_->fadeAway(0.1f);
}

}  // namespace lobby
