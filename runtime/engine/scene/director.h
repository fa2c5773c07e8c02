#pragma once

#include <memory>

#include "engine/actions/action_player.h"
#include "engine/scene/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scheduler.h"
#include "engine/scene/view.h"

// The director makes the frame steps and owns the running scene, the view and all that the steps drive.
// It reads no clock: time is what a step is given. Main thread only.
namespace engine {

class Director {
public:
    Director();
    ~Director();

    // Asked for by the application when it is launched; tests bring their own.
    void setView(std::unique_ptr<View> view);
    View* view() const { return view_.get(); }

    // The design resolution's side that fills the frame exactly; the other side follows the frame's shape.
    enum class Fixed { Width, Height };
    void setDesignResolution(Size size, Fixed fixed);
    Size visibleSize() const;
    float pixelsPerPoint() const;
    // From pixels of the frame, counted from its top left.
    Vec2 pointAt(Vec2 pixel) const;

    // Takes effect at the start of the next frame step; a later call before it replaces an earlier one.
    void showScene(Ref<Scene> scene) { nextScene_ = std::move(scene); }
    Scene* runningScene() const { return runningScene_.get(); }

    // There is no stack of scenes to go back on, so this is only noted in the log.
    void popScene(int level = 0);

    // False once the program has ended. In this order: scene change, posted functions, updates and timers,
    // actions, drawing.
    bool step(float dt);

    // While paused a step does nothing, and the time counts for nothing.
    void pause() { paused_ = true; }
    void resume();
    bool isPaused() const { return paused_; }
    // After the step in progress, or the next one, the running scene leaves and the program ends.
    void end() { ending_ = true; }
    bool hasEnded() const { return ended_; }
    bool hasFailedToLaunch() const { return failedToLaunch_; }

    // The window went away or came back: any touch is cancelled, and the application is told.
    void toBackground();
    void toForeground();
    // Ends the program: the game goes to the background, the application has its last words, and the run loop ends.
    void close();

    Input& input() { return input_; }
    Scheduler& scheduler() { return scheduler_; }
    ActionPlayer& actions() { return actions_; }

    // Of the step in progress, else of the last one. What carries its number was started inside it.
    unsigned stepNumber() const { return stepNumber_; }
    // Whether a scene change waits; posted functions are counted by main_thread.h.
    bool isSceneWaiting() const { return nextScene_ != nullptr; }
    // True once after start and resume: the run loop gives 0 s then.
    bool startsAnew() { return std::exchange(startsAnew_, false); }

private:
    bool launch();
    void makeFrame(float dt);
    void changeScene();
    void leaveRunningScene();
    void finish();

    std::unique_ptr<View> view_;
    Size designSize_;
    Fixed fixed_ = Fixed::Width;
    Scheduler scheduler_;
    ActionPlayer actions_;
    Input input_;
    Ref<Scene> runningScene_;
    Ref<Scene> nextScene_;
    unsigned stepNumber_ = 0;
    bool launched_ = false;
    bool failedToLaunch_ = false;
    bool paused_ = false;
    bool ending_ = false;
    bool ended_ = false;
    bool startsAnew_ = true;
};

Director& director();
// Begins anew with a fresh one, for the next test in the same process.
void resetDirector();

// The words that screens use.
inline Size visibleSize() { return director().visibleSize(); }
inline void showScene(Ref<Scene> scene) { director().showScene(std::move(scene)); }
// The main layer of the running scene, when it is of this class: if (auto* lobby = mainLayer<Lobby>()) ...
template <typename T = Node>
T* mainLayer() {
    Scene* scene = director().runningScene();
    return scene ? as<T>(scene->mainLayer()) : nullptr;
}

}  // namespace engine
