#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/scene/layer.h"

namespace engine {

class WebView;

// Plays a video on top of the running scene, which continues in the background without sound. The video has sound if
// the effects can be heard. This layer closes when the video ends or fails, when the player taps the close button or
// presses the back key, when stop() is called, or when the scene ends.
class VideoPlayer : public Layer {
public:
    // Receives how many seconds of the video the player has watched, or nullopt if the video cannot be played or does
    // not begin in time.
    using EndedCallback = std::function<void(std::optional<float> watchedSeconds)>;

    static void play(const std::string& path, EndedCallback onEnded);
    static void stop();

    VideoPlayer(const std::string& path, EndedCallback onEnded);
    void onLeaveStage() override;

private:
    void handlePlayerCommand(const std::string& url);
    void closeAfterFailure();

    Ref<WebView> webView_;
    EndedCallback onEnded_;
    bool hasFailed_ = false;
    float watchedSeconds_ = 0;
};

}  // namespace engine
