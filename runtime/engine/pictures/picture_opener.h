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
// larger than they are shown. Each version of a file is decoded only once for all loaders. Main thread only.
class PictureOpener {
public:
    using Bytes = std::shared_ptr<const std::string>;
    // `picture` is null if the data is not a picture.
    using WhenOpen = std::function<void(Ref<Texture> picture)>;

    PictureOpener() = default;
    ~PictureOpener() { cancelAll(); }
    PictureOpener(const PictureOpener&) = delete;
    PictureOpener& operator=(const PictureOpener&) = delete;

    // Calls `onLoaded` in a later frame step, or at once if the picture is already loaded. `maxSize` is the largest
    // size in points at which the picture is shown. It limits the resolution of the texture, but does not change its
    // size in points.
    void open(Bytes bytes, Size place, WhenOpen whenOpen);
    // Loads a picture file in the same way. If the file has changed since it was last loaded, `onLoaded` receives the
    // old picture at once, and the new one later.
    void openFile(const std::string& path, Size place, WhenOpen whenOpen);
    void cancelAll();

    // For tests: returns true while any loader has a pending request.
    static bool isAwaited();

private:
    void open(const std::string& file, Bytes bytes, Size place, WhenOpen whenOpen);
};

}  // namespace engine
