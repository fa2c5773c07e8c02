#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/texture.h"

namespace engine {

// Loads pictures from outside the program, such as players' photos and downloads. Make the loader a member of the
// object that uses the pictures. Its destructor cancels all pending requests, so the callbacks may use `this`.
//
// Such pictures can be huge or slow to decode. So they are decoded one at a time on a background thread, and stored no
// larger than they are shown. All loaders share the decoded pictures. Main thread only.
class PictureLoader {
public:
    using Bytes = std::shared_ptr<const std::string>;
    // `picture` is null if it could not be read.
    using OnLoaded = std::function<void(Ref<Texture> picture)>;

    PictureLoader() = default;
    ~PictureLoader() { cancelAll(); }
    PictureLoader(const PictureLoader&) = delete;
    PictureLoader& operator=(const PictureLoader&) = delete;

    // Calls `onLoaded` in a later frame step, or at once if the picture is already loaded. `maxSize` is the largest
    // size in points at which the picture is shown. It limits the resolution of the texture, but does not change its
    // size in points.
    void load(Bytes bytes, Size maxSize, OnLoaded onLoaded);
    // Loads a picture file in the same way. If the file has changed and the old picture is still cached, `onLoaded`
    // receives the old picture at once, and the new one later.
    void loadFile(const std::string& path, Size maxSize, OnLoaded onLoaded);
    void cancelAll();

    // For tests: returns true while any loader has a pending request.
    static bool hasPendingRequests();

private:
    void load(const std::string& file, Bytes bytes, Size maxSize, OnLoaded onLoaded);
};

}  // namespace engine
