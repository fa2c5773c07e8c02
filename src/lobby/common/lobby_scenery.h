#pragma once

#include <string>
#include <vector>

#include "widgets/kit.h"

class CloudCurtain;
class InfiniteParallaxNode;

namespace lobby {

// The scenery behind all pages: the sky, two rows of houses that can scroll endlessly, and the road. It also has the
// clouds that cover the screen before a game. Created once, on the lobby's layer.
class LobbyScenery {
public:
    explicit LobbyScenery(engine::Node& layer);
    ~LobbyScenery();

    void setupParallaxNode();
    void scroll(float elapsedSeconds);
    engine::Node& road() const { return *roadLayer_; }

    // The clouds cover the screen until the next scene is shown. If the game does not begin, removeClouds() moves them
    // away again.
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
