/*
 * Saves the running scene at once, or later on the main thread and then reports the result.
 */
#include "engine/pictures/frame_picture.h"

#include "engine/core/main_thread.h"
#include "engine/device/files.h"
#include "engine/scene/director.h"

namespace engine {

bool saveFrame(const std::string& path) {
    View* view = director().view();
    const Scene* scene = director().runningScene();
    return view && scene && view->save(*scene, path);
}

void saveNextFrame(std::string path, std::function<void(bool saved, const std::string& path)> whenDone) {
    // The callback gets this completed path, too.
    if (!path.starts_with('/')) path = writableFolder() + path;
    performOnMainThread([path = std::move(path), whenDone = std::move(whenDone)] {
        const bool saved = saveFrame(path);
        // An empty function is allowed; the result is then dropped.
        if (whenDone) whenDone(saved, path);
    });
}

}  // namespace engine
