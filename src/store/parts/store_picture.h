#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "widgets/pictures/picture_loads.h"

// The picture of a banner or a tile: a shipped one, until the server's own has come and takes its room.
class StorePicture : public engine::Node {
public:
    // The breadcrumb is for the crash reporter.
    explicit StorePicture(engine::Ref<engine::Sprite> shipped, const char* breadcrumb = "");

    void show(engine::Ref<engine::Sprite> picture);
    // An empty address does nothing. A picture from the cache comes inside the call.
    void load(const std::string& address, std::function<void()> whenShown = {});

private:
    PictureLoads loads_;
};
