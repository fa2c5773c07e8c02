#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "widgets/pictures/picture_downloads.h"

// A picture in a banner or on a tile. It shows a picture from the game's own files until the picture from the server
// has been loaded, and scales that picture to fit into the same area.
class StorePicture : public engine::Node {
public:
    // `crashLogMessage` is sent to the crash reporter before the picture from the server is decoded, so that a report
    // about a crash during the decoding contains it.
    explicit StorePicture(engine::Ref<engine::Sprite> defaultPicture, const char* crashLogMessage = "");

    void show(engine::Ref<engine::Sprite> picture);
    // Cancels the previous download. If `url` is empty, the current picture stays. `onShown` may be called before this
    // function returns.
    void load(const std::string& url, std::function<void()> onShown = {});

private:
    PictureDownloads downloads_;
};
