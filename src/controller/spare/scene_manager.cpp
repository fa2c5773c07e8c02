/*
 * Keeps one scene counter next to the engine's own display of scenes.
 */
#include "controller/spare/scene_manager.h"

#include "engine/device/device_log.h"
#include "engine/scene/director.h"

SceneManager* SceneManager::getInstance() {
    static SceneManager single;
    return &single;
}

void SceneManager::runAScene(engine::Ref<engine::Scene> scene) { addScene(std::move(scene)); }

void SceneManager::addScene(engine::Ref<engine::Scene> scene) {
    // A null scene is neither shown nor counted, so the level rises only with a scene that was
    // handed to the engine.
    if (!scene) return;
    engine::showScene(std::move(scene));
    ++sceneLevel_;
}

void SceneManager::removeScene(int level) {
    engine::writeDebugLog("no scene to go back to at level %d", level);
    --sceneLevel_;
}
