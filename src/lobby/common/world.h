#pragma once

#include <string>
#include <vector>

#include "widgets/kit.h"

class CloudCurtain;
class InfiniteParallaxNode;

namespace lobby {

// What lies behind every page: the sky, a town in two depths that can travel past without end, and the road. Also the
// clouds behind which the game begins. Built once, on the lobby's layer.
class World {
public:
    explicit World(engine::Node& layer);
    ~World();

    void setupParallaxNode();
    void travel(float seconds);
    engine::Node& road() const { return *roadLayer_; }

    // They stay closed until the next scene is there, or the game that they close for has fallen through.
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
