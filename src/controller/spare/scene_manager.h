#pragma once

#include "engine/core/object.h"

namespace engine {
class Scene;
}

// Shows, replaces and counts scenes. A change takes effect in the next frame. Main thread only.
class SceneManager {
public:
    static SceneManager* getInstance();

    void runAScene(engine::Ref<engine::Scene> scene);  // shows the first scene
    void addScene(engine::Ref<engine::Scene> scene);   // replaces the running scene and increases the scene level
    void removeScene(int level);                       // decreases the scene level, but shows no other scene

    // Returns the number of scenes that were shown minus the number that were removed.
    int getCurrentSceneLevel() const { return sceneLevel_; }

private:
    int sceneLevel_ = 0;
};
