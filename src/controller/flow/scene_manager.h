#pragma once

#include "engine/core/object.h"

namespace engine {
class Scene;
}

// The one place where whole scenes are started and swapped; a change takes effect in the next frame. Main thread only.
class SceneManager {
public:
    static SceneManager* getInstance();

    void runAScene(engine::Ref<engine::Scene> scene);  // the first
    void addScene(engine::Ref<engine::Scene> scene);   // in place of the running one

private:
    int sceneLevel_ = 0;

public:  // Spare: nothing calls these.
    // Scenes shown minus scenes removed, in this process.
    int getCurrentSceneLevel() const { return sceneLevel_; }
    void removeScene(int level);  // 0 is the top one
};
