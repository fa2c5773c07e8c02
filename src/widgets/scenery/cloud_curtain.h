#pragma once

#include <vector>

#include "engine/pictures/sprite.h"
#include "widgets/kit/style.h"

// The clouds behind which one scene gives way to the next. Nothing is seen of it before its first movement, and each
// movement begins at its own start, wherever the last one had got to. From the moment in which it begins to close until
// it opens, what lies behind it hears no touch and no key: the player is on their way elsewhere.
//
//     curtain_ = put(*this, create<CloudCurtain>(), {}, main_layer_z::kClouds);
//     curtain_->open(0.5f);
class CloudCurtain : public engine::Node {
public:
    // The clouds arrive at scattered moments within `seconds`.
    void close(float seconds, const char* sound = sounds::kCloudsStart);
    void open(float seconds);
    void fadeAway(float seconds);

private:
    enum class Place { Outside, Covering };
    void makeClouds();
    void move(Place from, Place to, float seconds);

    std::vector<engine::Ref<engine::Sprite>> clouds_;

public:  // Spare: nothing calls these.
    // Closed at once, without a sound.
    void setCloudsIn();
};
