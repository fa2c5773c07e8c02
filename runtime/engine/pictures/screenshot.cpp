/*
 * Saves the running scene as a picture through the view, either at once or in a task on the main
 * thread.
 */
#include "engine/pictures/screenshot.h"

#include "engine/core/main_thread.h"
#include "engine/device/files.h"
#include "engine/scene/director.h"

namespace engine {

bool saveScreenshot(const std::string& path) {
    View* view = director().view();
    const Scene* scene = director().runningScene();
    // Returns false if there is no view or no running scene yet.
    return view && scene && view->saveScreenshot(*scene, path);
}

void saveScreenshotInNextFrame(std::string path, std::function<void(bool saved, const std::string& path)> onDone) {
    if (!path.starts_with('/')) path = writableFolder() + path;
    performOnMainThread([path = std::move(path), onDone = std::move(onDone)] {
        const bool saved = saveScreenshot(path);
        if (onDone) onDone(saved, path);
    });
}

}  // namespace engine
