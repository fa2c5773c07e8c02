#pragma once

#include <memory>

#include "engine/actions/action_player.h"
#include "engine/scene/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scheduler.h"
#include "engine/scene/view.h"

// Runs the frame steps. Owns the running scene, the view, the timers and the actions. The caller passes the duration of
// each step. Main thread only.
namespace engine {

class Director {
public:
    Director();
    ~Director();

    // The application sets its window as the view when it is launched. Tests set their own view.
    void setView(std::unique_ptr<View> view);
    View* view() const { return view_.get(); }

    // The side of the design resolution that fills the frame exactly. The length of the other side follows from the
    // shape of the frame.
    enum class FixedSide { Width, Height };
    void setDesignResolution(Size size, FixedSide fixedSide);
    Size visibleSize() const;
    float pixelsPerPoint() const;
    // Converts a position in pixels of the frame, measured from its top left, to points.
    Vec2 pixelToPoint(Vec2 pixel) const;

    // Shows the scene at the start of the next frame step. Another call before that step replaces the scene.
    void showScene(Ref<Scene> scene) { nextScene_ = std::move(scene); }
    Scene* runningScene() const { return runningScene_.get(); }

    // Runs one frame step in this order: scene change, posted functions, updates and timers, actions, drawing. Returns
    // false once the program has ended.
    bool step(float dt);

    // While the director is paused, nothing is updated or drawn. After resume(), timers and actions continue where they
    // stopped.
    void pause() { paused_ = true; }
    void resume();
    bool isPaused() const { return paused_; }
    // Ends the program at the end of the current step, or of the next step if none is running. The running scene then
    // leaves the stage. An application that has not been launched by then is never launched.
    void end() { isEndRequested_ = true; }
    bool hasProgramEnded() const { return hasProgramEnded_; }
    bool hasFailedToLaunch() const { return failedToLaunch_; }

    // Both functions notify the application, and tell the web pages whether the player can see them. Entering the
    // background also cancels the current touch.
    void enterBackground();
    void enterForeground();
    // Ends the program. If the application has been launched, first notifies it that it enters the background and that
    // it will terminate.
    void closeApplication();

    Input& input() { return input_; }
    Scheduler& scheduler() { return scheduler_; }
    ActionPlayer& actionPlayer() { return actionPlayer_; }

    // Returns the number of the current step, or of the last step if none is running. Timers and actions store it to
    // know in which step they were started.
    unsigned stepNumber() const { return stepNumber_; }
    // Returns true if showScene() was called and the new scene is not shown yet.
    bool hasPendingScene() const { return nextScene_ != nullptr; }
    // Returns true once after the start and after each resume. The run loop then runs a step of 0 seconds, so that the
    // time before the start or during the pause does not advance timers and actions.
    bool consumeRestart() { return std::exchange(hasRestarted_, false); }

private:
    bool launch();
    void runFrame(float dt);
    void switchToPendingScene();
    void leaveRunningScene();
    void endProgram();

    std::unique_ptr<View> view_;
    Size designSize_;
    FixedSide fixedSide_ = FixedSide::Width;
    Scheduler scheduler_;
    ActionPlayer actionPlayer_;
    Input input_;
    Ref<Scene> runningScene_;
    Ref<Scene> nextScene_;
    unsigned stepNumber_ = 0;
    bool launched_ = false;
    bool failedToLaunch_ = false;
    bool paused_ = false;
    bool isEndRequested_ = false;
    bool hasProgramEnded_ = false;
    bool hasRestarted_ = true;
};

Director& director();
// Replaces the director with a new one, for the next test in the same process.
void resetDirector();

// Shortcuts for screens.
inline Size visibleSize() { return director().visibleSize(); }
inline void showScene(Ref<Scene> scene) { director().showScene(std::move(scene)); }
// Returns the main layer of the running scene if it is a T, otherwise null: if (auto* lobby = mainLayer<Lobby>()) ...
template <typename T = Node>
T* mainLayer() {
    Scene* scene = director().runningScene();
    return scene ? as<T>(scene->mainLayer()) : nullptr;
}

}  // namespace engine
