#pragma once

#include <string>
#include <vector>

#include "widgets/kit.h"

class CloudCurtain;
class InfiniteParallaxNode;

namespace lobby {

// The scenery of all pages: the sky, two rows of houses that can scroll endlessly, drifting clouds, and the road. It
// also has the curtain of clouds that covers the screen before the play scene opens.
class LobbyScenery {
public:
    explicit LobbyScenery(engine::Node& layer);
    ~LobbyScenery();

    void setupParallaxNode();
    void scroll(float elapsedSeconds);
    engine::Node& road() const { return *roadLayer_; }

    // animateInTransitionalClouds() covers the screen with clouds until the next scene is shown. If the game does not
    // begin, removeClouds() moves them away again.
    void animateInTransitionalClouds();
    void removeClouds();
    void animateOutTransitionalClouds();

private:
    void addHouseLayer(const std::vector<std::string>& frameNames, int z, float speed);

    engine::Node& layer_;
    engine::Ref<InfiniteParallaxNode> houseParallax_;
    engine::Ref<engine::Node> roadLayer_;
    engine::Ref<CloudCurtain> cloudCurtain_;
};

}  // namespace lobby
