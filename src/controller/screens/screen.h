#pragma once

namespace engine {
class Node;
}

// The base of the interfaces through which the controller calls scenes, panels and dialogs. Each implementation is also
// a node. The scene graph owns the node, and the controller keeps only a weak reference. Main thread only.
//
//     class ParallaxScene : public engine::Layer, public LobbyScreen { ... };
class Screen {
public:
    engine::Node& node();

protected:
    virtual ~Screen() = default;
};
