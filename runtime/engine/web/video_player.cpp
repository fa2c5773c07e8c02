/*
 * Shows a video in a WebView above the running scene and reports how it ended. play() adds the
 * player to the scene, and the commands of the web page then reveal the picture, report a failure
 * or end the video. Commands, failures, the back key and stop() close the player by removing it
 * from its parent, so onLeaveStage() is where an added player unmutes the sound and calls its
 * callback.
 */
#include "engine/web/video_player.h"

#include <limits>
#include <utility>

#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/scene/scene.h"
#include "engine/sound/audio.h"
#include "engine/web/web_view.h"

namespace engine {
namespace {

// The video may belong to a quiz question that the player must answer in a limited time. So the video must begin soon.
constexpr float kMaxStartSeconds = 5;
constexpr char kStartTimer[] = "start timeout";

Weak<VideoPlayer> lastPlayer;

}  // namespace

void VideoPlayer::play(const std::string& path, EndedCallback onEnded) {
    Scene* scene = director().runningScene();
    // Without a running scene, the callback receives nullopt before play() returns.
    if (!scene) return onEnded({});
    const auto player = create<VideoPlayer>(path, std::move(onEnded));
    lastPlayer = player;
    scene->addChild(player, std::numeric_limits<int>::max());
}

void VideoPlayer::stop() {
    if (const Ref<VideoPlayer> player = lastPlayer.get()) player->removeFromParent();
}

VideoPlayer::VideoPlayer(const std::string& path, EndedCallback onEnded)
    : webView_(create<WebView>()), onEnded_(std::move(onEnded)) {
    addChild(create<ColorLayer>(colors::black.withAlpha(110)));
    webView_->setContentSize(contentSize());
    webView_->setPosition(at(0.5f, 0.5f));
    webView_->setVisible(false);
    webView_->setCommandScheme(kVideoScheme, [this](const std::string& url) { handlePlayerCommand(url); });
    webView_->setLoadFailedHandler([this](const std::string&) { closeAfterFailure(); });
    webView_->playVideo(path, effectsVolume() > 0);
    addChild(webView_);
    scheduleOnce(kStartTimer, kMaxStartSeconds, [this] { closeAfterFailure(); });

    auto touches = create<TouchListener>();
    touches->swallowsTouches = true;
    touches->began = [](Touch&) { return true; };
    addListener(touches);
    auto keys = create<KeyListener>();
    keys->released = [this](KeyEvent& key) {
        key.stop();
        if (key.code() == kBackKey) removeFromParent();
    };
    addListener(keys);
}

void VideoPlayer::handlePlayerCommand(const std::string& url) {
    if (url.ends_with(":failed")) return closeAfterFailure();
    // Any command other than "failed" and "began" counts as a normal end. The callback then
    // receives the watched time, which is 0 if the video has not begun.
    if (!url.ends_with(":began")) return removeFromParent();
    // Without this, the timer would close the running video after five seconds and report a
    // failure.
    unschedule(kStartTimer);
    webView_->setVisible(true);
    setMuted(true);
    schedule("watched", 0, [this](float dt) { watchedSeconds_ += dt; });
}

void VideoPlayer::closeAfterFailure() {
    hasFailed_ = true;
    removeFromParent();
}

void VideoPlayer::onLeaveStage() {
    Layer::onLeaveStage();
    setMuted(false);
    // Empties the member before the call, so that the callback cannot run twice.
    if (const EndedCallback onEnded = std::exchange(onEnded_, nullptr))
        onEnded(hasFailed_ ? std::nullopt : std::optional(watchedSeconds_));
}

}  // namespace engine
