#pragma once

#include <string_view>

#include "engine/scene/director.h"
#include "engine/scene/layer.h"

// A small world for tests: a fresh engine without a window, stepped by hand. Touches are in design points
// and take the same way as those of a window.
//
//     engine::Stage stage;
//     stage.show(create<Lobby>());
//     stage.tap(stage.middleOf(*button));
//     stage.run(0.5f);
namespace engine {

class Stage {
public:
    explicit Stage(Size frameSize = {640, 960});
    explicit Stage(std::unique_ptr<View> view);
    // Ends the program: the running scene leaves, waiting functions are dropped.
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    void step(float dt = 0);
    // In steps of 1/30 s, the last one shorter.
    void run(float seconds);

    // A scene with this main layer, entered when it returns.
    void show(Ref<Node> mainLayer);

    void touch(Vec2 point) { director().input().touchBegan(point); }
    void move(Vec2 point) { director().input().touchMoved(point); }
    void lift(Vec2 point) { director().input().touchEnded(point); }
    void cancelTouch() { director().input().touchCancelled(); }
    void tap(Vec2 point);
    void drag(Vec2 from, Vec2 to);
    static Vec2 middleOf(const Node& node) { return node.toWorld(node.at(0.5f, 0.5f)); }

    void releaseKey(int code) { director().input().keyReleased(code); }
    void type(std::string_view text) { director().input().typed(text); }
    void pressReturn() { director().input().pressed(EditKey::Return); }
};

}  // namespace engine
