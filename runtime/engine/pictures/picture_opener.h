#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/pictures/texture.h"

namespace engine {

// Opens pictures from outside for one owner, of which it is a member: what is still being opened ends with it, so a
// callback may use `this`. Players' faces and downloads can be huge, or made to cost time. So they are opened one by
// one beside the main thread, each version of a file only once, whoever asks, and kept no larger than they are shown.
// Main thread only.
class PictureOpener {
public:
    using Bytes = std::shared_ptr<const std::string>;
    // Null when it is no picture.
    using WhenOpen = std::function<void(Ref<Texture> picture)>;

    PictureOpener() = default;
    ~PictureOpener() { cancelAll(); }
    PictureOpener(const PictureOpener&) = delete;
    PictureOpener& operator=(const PictureOpener&) = delete;

    // It comes in a later frame step, or inside the call when it is open already. `place` is the largest one where it
    // is shown, in points; the picture's own size in points does not depend on it.
    void open(Bytes bytes, Size place, WhenOpen whenOpen);
    // The same for a file. While a new version of it is being opened, the one before stands in, and comes first.
    void openFile(const std::string& path, Size place, WhenOpen whenOpen);
    void cancelAll();

    // For tests: whether anybody waits.
    static bool isAwaited();

private:
    void open(const std::string& file, Bytes bytes, Size place, WhenOpen whenOpen);
};

}  // namespace engine
