/*
 * Builds the lobby's scenery and moves the houses and the cloud curtain. setupParallaxNode creates
 * the nodes that the other methods use unchecked, so it must run before them. The houses move only
 * when travel is called, while the curtain is guarded by a flag in the controller's screen state.
 */
#include "lobby/common/world.h"

#include <algorithm>

#include "controller/base/current_screen.h"
#include "controller/screens/main_layer_z.h"
#include "lobby/lobby_kit.h"
#include "widgets/scenery/cloud_curtain.h"
#include "widgets/scenery/scenery.h"

using namespace engine;

namespace lobby {
namespace {

constexpr Vec2 kTravelPerSecond{-300, 0};
constexpr float kCloudDriftPerFrame = 1;
constexpr float kCurtainSeconds = 1;

std::vector<std::string> getParallaxSequenceForegroundList() { return {"house_middle_layer_1.png"}; }
std::vector<std::string> getParallaxSequenceBackgroundList() { return {"house_middle_layer_2.png"}; }

// Adds the pictures side by side at the right end of the layer, and extends the layer.
void addItemsOverAParallaxLayer(Node& layer, const std::vector<std::string>& frames) {
    for (const std::string& frame : frames) {
        const auto item = makeSprite(frame);
        // The picture is placed by its centre, using the width before the layer grows. Two
        // pictures 200 wide land at 100 and 300, and the layer ends up 400 wide.
        put(layer, item, {layer.width() + item->width() / 2, item->height() / 2});
        layer.setContentSize({layer.width() + item->width(), std::max(layer.height(), item->height())});
    }
}

}  // namespace

World::World(Node& layer) : layer_(layer) {}
World::~World() = default;

void World::setupParallaxNode() {
    layer_.addChild(makeSky(), z::kWorld);
    foregroundParallax_ = put(layer_, InfiniteParallaxNode::create(), {}, z::kWorld);
    // The row behind gets the lower z and the slower pace, which gives the impression of depth.
    addTown(getParallaxSequenceBackgroundList(), 2, 0.5f);
    addTown(getParallaxSequenceForegroundList(), 3, 0.8f);
    put(layer_, create<DriftingClouds>(kCloudDriftPerFrame), {}, z::kWorld)->setDrifting(true);
    roadLayer_ = put(layer_, create<Road>(roadLayerHeight, roadYelloLayerHeight), {}, z::kRoad);
    curtain_ = put(layer_, create<CloudCurtain>(), {}, main_layer_z::kClouds);
}

// Adds two equal strips of houses, so that one fills the screen while the other returns to the start.
void World::addTown(const std::vector<std::string>& frames, int z, float pace) {
    // Each strip is filled until it is at least as wide as the screen, and the second starts where
    // the first ends. With a screen of 1000 and a picture of 400, both are 1200 wide and start at
    // 0 and 1200. The frame list must not be empty, or the loop would never end.
    for (const float place : {0.0f, 1.0f}) {
        const auto strip = create<Node>();
        while (strip->width() < visibleSize().width) addItemsOverAParallaxLayer(*strip, frames);
        foregroundParallax_->addChild(strip, z, Vec2{pace, 0}, Vec2{place * strip->width(), 0});
    }
}

void World::travel(float seconds) {
    // The step depends on the elapsed time: half a second moves the node 150 to the left.
    foregroundParallax_->setPosition(foregroundParallax_->position() + kTravelPerSecond * seconds);
    foregroundParallax_->updatePosition(kTravelPerSecond);
}

void World::animateInTransitionalClouds() {
    // The flag stays set until clearClouds, so repeated calls do not close the curtain again.
    if (controller().screen().isCloudsAnimating()) return;
    controller().screen().setCloudAnimation(true);
    curtain_->close(kCurtainSeconds);
}

// Leaves the flag as it is; clearClouds resets it.
void World::animateOutTransitionalClouds() { curtain_->open(kCurtainSeconds); }

void World::clearClouds() {
    if (!controller().screen().isCloudsAnimating()) return;
    controller().screen().setCloudAnimation(false);
    animateOutTransitionalClouds();
    curtain_->fadeAway(0.1f);
}

}  // namespace lobby
