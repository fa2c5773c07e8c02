#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/layer.h"

namespace engine {

class WebView;

// Plays a video with sound on top of the running scene, which continues in the background. This layer closes when the
// video ends, when the player taps the close button or presses the back key, when stop() is called, or when the scene
// ends.
class VideoPlayer : public Layer {
public:
    // Receives how many seconds of the video the player has watched, or nullopt if the video cannot be played or does
    // not begin in time.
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
