#pragma once

#include <string>
#include <vector>

#include "widgets/kit.h"

class CloudCurtain;
class InfiniteParallaxNode;

namespace lobby {

// The scenery behind all pages: the sky, two rows of houses that can scroll endlessly, and the road. It also has the
// clouds that cover the screen before a game. Created once, on the lobby's layer.
class World {
public:
    explicit World(engine::Node& layer);
    ~World();

    void setupParallaxNode();
    void travel(float seconds);
    engine::Node& road() const { return *roadLayer_; }

    // The clouds cover the screen until the next scene is shown. If the game does not begin, removeClouds() moves them
    // away again.
    void animateInTransitionalClouds();
    void clearClouds();
    void animateOutTransitionalClouds();

private:
    void addTown(const std::vector<std::string>& frames, int z, float pace);

    engine::Node& layer_;
    engine::Ref<InfiniteParallaxNode> foregroundParallax_;
    engine::Ref<engine::Node> roadLayer_;
    engine::Ref<CloudCurtain> curtain_;
};

}  // namespace lobby
