#pragma once

#include <string_view>

#include "engine/scene/director.h"
#include "engine/scene/layer.h"

// A test environment: a new director, which the test advances step by step. Without a view from the test, it has no
// window. Touches are in points of the design resolution and are handled in the same way as touches from a window.
//
//     engine::TestStage stage;
//     stage.show(create<Lobby>());
//     stage.tap(stage.centerOf(*button));
//     stage.run(0.5f);
namespace engine {

class TestStage {
public:
    explicit TestStage(Size frameSize = {640, 960});
    explicit TestStage(std::unique_ptr<View> view);
    // Ends the program: the running scene leaves the stage, and posted functions are destroyed without being run.
    ~TestStage();
    TestStage(const TestStage&) = delete;
    TestStage& operator=(const TestStage&) = delete;

    void step(float dt = 0);
    // Runs steps of 1/30 s. The last step may be shorter.
    void run(float seconds);

    // Shows a scene with this main layer. The scene has entered the stage when this function returns.
    void show(Ref<Node> mainLayer);

    void touch(Vec2 point) { director().input().onTouchBegan(point); }
    void moveTouch(Vec2 point) { director().input().onTouchMoved(point); }
    void endTouch(Vec2 point) { director().input().onTouchEnded(point); }
    void cancelTouch() { director().input().cancelTouch(); }
    void tap(Vec2 point);
    void drag(Vec2 from, Vec2 to);
    static Vec2 centerOf(const Node& node) { return node.toWorld(node.at(0.5f, 0.5f)); }

    void releaseKey(int code) { director().input().onKeyReleased(code); }
    void type(std::string_view text) { director().input().onTextTyped(text); }
    void pressReturn() { director().input().onEditKeyPressed(EditKey::Return); }
};

}  // namespace engine
