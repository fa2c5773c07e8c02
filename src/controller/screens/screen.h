#pragma once

namespace engine {
class Node;
}

// The base of the interfaces through which the controller knows what is on the stage. Whoever implements one is also a
// node, owned by the scene graph; the controller only remembers it. Main thread only.
//
//     class ParallaxScene : public engine::Layer, public LobbyScreen { ... };
class Screen {
public:
    engine::Node& node();

protected:
    virtual ~Screen() = default;
};
