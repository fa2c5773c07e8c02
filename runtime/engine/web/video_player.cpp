#include "engine/web/video_player.h"

#include <limits>
#include <utility>

#include "engine/scene/color_layer.h"
#include "engine/scene/director.h"
#include "engine/scene/scene.h"
#include "engine/web/web_view.h"

namespace engine {
namespace {

// The video may belong to a quiz question that the player must answer in a limited time. So the video must begin soon.
constexpr float kMostSecondsToBegin = 5;
constexpr char kPatience[] = "patience";

Weak<VideoPlayer> lastPlayer;

}  // namespace

void VideoPlayer::play(const std::string& file, Ended ended) {
    Scene* scene = director().runningScene();
    if (!scene) return ended({});
    const auto player = create<VideoPlayer>(file, std::move(ended));
    lastPlayer = player;
    scene->addChild(player, std::numeric_limits<int>::max());
}

void VideoPlayer::stop() {
    if (const Ref<VideoPlayer> player = lastPlayer.get()) player->removeFromParent();
}

VideoPlayer::VideoPlayer(const std::string& file, Ended ended) : video_(create<WebView>()), ended_(std::move(ended)) {
    addChild(create<ColorLayer>(colors::black.withAlpha(110)));
    video_->setContentSize(contentSize());
    video_->setPosition(at(0.5f, 0.5f));
    video_->setVisible(false);
    video_->setScriptScheme(kVideoScheme, [this](const std::string& news) { hear(news); });
    video_->setFailed([this](const std::string&) { giveUp(); });
    video_->playVideo(file);
    addChild(video_);
    scheduleOnce(kPatience, kMostSecondsToBegin, [this] { giveUp(); });

    auto touches = create<TouchListener>();
    touches->swallows = true;
    touches->began = [](Touch&) { return true; };
    addListener(touches);
    auto keys = create<KeyListener>();
    keys->released = [this](Key& key) {
        key.stop();
        if (key.code() == kBackKey) removeFromParent();
    };
    addListener(keys);
}

void VideoPlayer::hear(const std::string& news) {
    if (news.ends_with(":failed")) return giveUp();
    if (!news.ends_with(":began")) return removeFromParent();
    unschedule(kPatience);
    video_->setVisible(true);
    schedule("watched", 0, [this](float dt) { watched_ += dt; });
}

void VideoPlayer::giveUp() {
    hasFailed_ = true;
    removeFromParent();
}

void VideoPlayer::leave() {
    Layer::leave();
    if (const Ended ended = std::exchange(ended_, nullptr)) ended(hasFailed_ ? std::nullopt : std::optional(watched_));
}

}  // namespace engine
