/*
 * Covers the screen with clouds that slide in from both sides, and clears it again. Closing,
 * opening and setCloudsIn() all go through moveClouds(), which makes the clouds on first use and
 * then reuses them. It deals them out to four columns and gives each cloud its own random travel
 * time.
 */
#include "widgets/scenery/cloud_curtain.h"

#include <algorithm>

#include "widgets/kit.h"

using namespace engine;

namespace {

// Must equal the sum of the column counts, 10 + 10 + 6 + 6, because moveClouds() steps through the
// clouds without checking for the end.
constexpr int kCloudCount = 32;
constexpr float kBottom = -200;
constexpr float kShortestSeconds = 0.1f;

// A column of overlapping clouds, from the bottom of the screen to the top.
struct Column {
    int count;
    float coveringX;
    float outsideX;
    bool upright;

    float step(Size cloud) const {
        // With clouds 300 high and a screen 1000 high, ten flat clouds get the larger of 100 and
        // 120, and the last one lands at -200 + 10 * 120 = 1000.
        const float usual = cloud.height / (upright ? 2 : 3);
        // On a tall screen, the distance between the clouds is larger, so that the column still reaches the top.
        return std::max(usual, (visibleSize().height - kBottom) / static_cast<float>(count));
    }
};

std::vector<Column> columnsOf(Size cloud) {
    const float screen = visibleSize().width;
    return {{10, screen / 2 - 0.4f * cloud.width, -cloud.width, false},
            {10, screen / 2 + cloud.width / 3, screen + cloud.width, false},
            {6, 0, -cloud.width, true},
            {6, screen, screen + cloud.width, true}};
}

}  // namespace

void CloudCurtain::close(float seconds, const char* sound) {
    playEffect(sound);
    moveClouds(CloudPosition::OffScreen, CloudPosition::Covering, seconds);
}

void CloudCurtain::open(float seconds) {
    playEffect(sounds::kCloudsEnd);
    moveClouds(CloudPosition::Covering, CloudPosition::OffScreen, seconds);
}

void CloudCurtain::fadeAway(float seconds) {
    for (const auto& cloud : clouds_) cloud->run(fadeOut(seconds));
}

void CloudCurtain::makeClouds() {
    for (int number = 1; number <= kCloudCount; ++number) {
        // Numbers 1, 2 and 3 give their own shape, 4 gives a random one, and 5 starts again at 1.
        const int shape = number % 4 == 0 ? randomInt(1, 3) : number % 4;
        clouds_.push_back(put(*this, makeSprite("cloud" + std::to_string(shape) + ".png")));
    }
}

void CloudCurtain::moveClouds(CloudPosition from, CloudPosition to, float seconds) {
    // Keeps a second closing from adding the listeners twice, and gives input back as soon as an
    // opening starts.
    removeListeners();
    if (to == CloudPosition::Covering) {
        swallowTouches(*this);
        swallowKeys(*this);
    }
    if (clouds_.empty()) makeClouds();
    const Size size = clouds_.front()->contentSize();
    auto next = clouds_.begin();
    for (const Column& column : columnsOf(size)) {
        const auto xOf = [&](CloudPosition place) {
            return place == CloudPosition::Covering ? column.coveringX : column.outsideX;
        };
        for (int row = 1; row <= column.count; ++row) {
            Sprite& cloud = **next++;
            const float y = kBottom + static_cast<float>(row) * column.step(size);
            const float time = kShortestSeconds + (seconds - kShortestSeconds) * static_cast<float>(randomReal());
            // Ends an unfinished move or fade. The opacity is then restored, as fadeAway() may
            // have lowered it.
            cloud.stopActions();
            cloud.setOpacity(255);
            cloud.setRotation(column.upright ? 90 : 0);
            cloud.setPosition({xOf(seconds > 0 ? from : to), y});
            if (seconds > 0) cloud.run(moveTo(time, {xOf(to), y}));
        }
    }
}

// With 0 seconds, the clouds jump straight to their covering places. Input is blocked as in
// close(), but no sound plays.
void CloudCurtain::setCloudsIn() { moveClouds(CloudPosition::Covering, CloudPosition::Covering, 0); }
