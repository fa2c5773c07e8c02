/*
 * Plays the whole show from the constructor. Several actions start together on the layer and the
 * chest, and each waits for its own moment, so the constants above the constructor form one
 * timetable. The amount and the coins are created only when their moment comes, and `onEnd` is
 * called last, after 4.1 seconds.
 */
#include "results/treasure_animation.h"

#include "widgets/kit.h"
#include "widgets/pictures/numbered_frames.h"

using namespace engine;

namespace {

constexpr int kChestFrames = 13;
constexpr int kCoins = 6;

// Seconds after the start of the animation.
constexpr float kChestOpens = 1;
constexpr float kAmountRises = 1.6f;
constexpr float kCoinsFly = 1.7f;
constexpr float kShowEnds = 3.5f;

// Drawing order from back to front.
enum Z { kDimZ, kParticlesZ, kChestZ, kAmountZ, kCoinsZ };

}  // namespace

TreasureAnimation::TreasureAnimation(std::int64_t amountWon, Vec2 coinTarget, std::function<void()> onEnd) {
    // Lets the fades of the layer also apply to the chest, the amount and the coins.
    setOpacityAffectsChildren(true);
    setOpacity(0);
    put(*this, create<ColorLayer>(palette::kDimOverlay), {}, kDimZ);
    putInCenter(*this, create<ParticleEffect>("particleeffects/coin_partical.plist"), kParticlesZ);
    treasureChest_ = put(*this, makeSprite("yarvelquiz_treasurechest_1.png"), at(0.5f, 0.4f), kChestZ);

    run(fadeIn(0.2f));
    // The 13 frames take 1.3 seconds, so the chest is still opening when the amount and the first
    // coins appear.
    treasureChest_->run(sequence(wait(kChestOpens), playFrames("yarvelquiz_treasurechest_", 1, kChestFrames, 0.1f)));
    run(sequence(wait(kAmountRises), call([this, amountWon] { showAmountWon(amountWon); })));
    run(sequence(wait(kCoinsFly), call([this, coinTarget] { animateCoins(coinTarget); })));
    run(sequence(wait(kShowEnds), fadeOut(0.6f), call([this, onEnd = std::move(onEnd)] {
                     setVisible(false);
                     onEnd();
                 })));
}

void TreasureAnimation::showAmountWon(std::int64_t amountWon) {
    const auto amount = putInCenter(*this, makeLabel(std::to_string(amountWon), fonts::kBold, 70), kAmountZ);
    shrinkToWidth(*amount, 0.9f * width());
    // Ends 1.6 seconds after it starts, at 3.2 on the timetable, before the layer begins to fade
    // at 3.5.
    amount->run(sequence(moveTo(1, at(0.5f, 0.7f)), fadeOut(0.6f)));
}

void TreasureAnimation::animateCoins(Vec2 coinTarget) {
    const Action flight = bezierTo(0.8f, at(0.25f, 0.6f), at(1.0f / 7, 0.85f), coinTarget);
    for (int number = 1; number <= kCoins; ++number) {
        const auto coin = makeSprite("coins.png");
        put(*this, coin, treasureChest_->position() + coin->at(-0.5f, 1), kCoinsZ);
        // The coins fly to the counter, which is in front of this layer. So they must be drawn in front of everything
        // else.
        coin->setGlobalZ(1);
        // All coins share one path and differ only in their start. The sixth waits 0.4 seconds and
        // has faded 1.3 seconds after this call, at 3.0 on the timetable.
        coin->run(sequence(wait(static_cast<float>(number) / 15), flight, fadeOut(0.1f)));
    }
}
