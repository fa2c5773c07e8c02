#pragma once

#include <vector>

#include "engine/pictures/sprite.h"
#include "widgets/kit/style.h"

// A curtain of clouds that covers the screen while the scene changes. The clouds are invisible until the first call of
// `close` or `open`. Each movement begins at its normal start position, even if the previous movement has not finished.
// From the beginning of `close` until the call of `open`, the nodes behind the curtain receive no touches and no keys.
//
//     curtain_ = put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds);
//     curtain_->open(0.5f);
class CloudCurtain : public engine::Node {
public:
    // The clouds arrive at different times, all within `seconds`.
    void close(float seconds, const char* sound = sounds::kCloudsStart);
    void open(float seconds);
    void fadeAway(float seconds);

private:
    enum class CloudPosition { OffScreen, Covering };
    void makeClouds();
    void moveClouds(CloudPosition from, CloudPosition to, float seconds);

    std::vector<engine::Ref<engine::Sprite>> clouds_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Closes the curtain immediately and without a sound.
    void setCloudsIn();
};
