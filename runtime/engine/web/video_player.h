#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/layer.h"

namespace engine {

class WebView;

// The device's player: a video with its sound, over all of the running scene, which goes on behind it. It is there
// until the video ends, it is stopped, its cross or the back key closes it, or the scene goes.
class VideoPlayer : public Layer {
public:
    // Gets the seconds that were watched; nothing when the video cannot be played, or does not begin in time.
    using Ended = std::function<void(std::optional<float> watched)>;

    static void play(const std::string& file, Ended ended);
    static void stop();

    VideoPlayer(const std::string& file, Ended ended);
    void leave() override;

private:
    void hear(const std::string& news);
    void giveUp();

    Ref<WebView> video_;
    Ended ended_;
    bool hasFailed_ = false;
    float watched_ = 0;
};

}  // namespace engine
