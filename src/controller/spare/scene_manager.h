#pragma once

#include "engine/core/object.h"

namespace engine {
class Scene;
}

// Starts and swaps whole scenes, and counts them; a change takes effect in the next frame. Main thread only.
class SceneManager {
public:
    static SceneManager* getInstance();

    void runAScene(engine::Ref<engine::Scene> scene);  // the first
    void addScene(engine::Ref<engine::Scene> scene);   // in place of the running one
    void removeScene(int level);                       // 0 is the top one

    // Scenes shown minus scenes removed, in this process.
    int getCurrentSceneLevel() const { return sceneLevel_; }

private:
    int sceneLevel_ = 0;
};
