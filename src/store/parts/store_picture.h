#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "widgets/pictures/picture_downloads.h"

// A picture in a banner or on a tile. It shows a picture from the game's own files until the picture from the server
// has been loaded, and scales that picture to the same size.
class StorePicture : public engine::Node {
public:
    // `crashLogMessage` is sent to the crash reporter when the picture from the server arrives.
    explicit StorePicture(engine::Ref<engine::Sprite> defaultPicture, const char* crashLogMessage = "");

    void show(engine::Ref<engine::Sprite> picture);
    // Does nothing if `url` is empty. If the same picture is already shown somewhere, `onShown` is called before this
    // function returns.
    void load(const std::string& url, std::function<void()> onShown = {});

private:
    PictureDownloads downloads_;
};
