/*
 * Builds short effects for a result screen and works out a few of its values, without keeping
 * state between calls. The functions that return a node have already given it its actions, so the
 * caller only places it. The play-again bar works differently: animateAndShowPlayAgain puts an
 * endless action on a bar that the caller owns, and decreaseContentSize ends that action once the
 * bar is wide enough.
 */
#include "results/spare/result_flourishes.h"

#include <cmath>
#include <numbers>

#include "table/penalty_word.h"
#include "widgets/kit.h"
#include "widgets/pictures/numbered_frames.h"

using namespace engine;

namespace {

constexpr int winGameThreshold = 100;
constexpr int rightAnswerThreshold = 60;
constexpr int finishThreshold = 15;
constexpr float yarvelCharacterXOffset = 60;

void burstOfStars(Node& parent, Vec2 middle) {
    constexpr int kStars = 12;
    for (int index = 0; index < kStars; ++index) {
        // Spreads the stars evenly over the circle. With 12 stars they are 30 degrees apart, so
        // star 3 flies straight along the y axis.
        const float angle = 2 * std::numbers::pi_v<float> * index / kStars;
        const auto star = put(parent, makeSprite("result_star.png"), middle);
        star->setScale(0.3f);
        star->run(parallel(moveBy(1, Vec2{std::cos(angle), std::sin(angle)} * parent.width()), fadeOut(1)));
    }
}

// Creates the mascot, which comes in from the left. Its frames play in order, and then the last two frames repeat
// forever.
Ref<Sprite> enterYarvel(const char* sheet, const std::string& act, int frameCount) {
    constexpr float kFrameSeconds = 0.08f;
    // The sheet must be loaded first, because the sprite below is created from one of its frames.
    addSpriteSheet(sheet);
    const auto frames = [&act](int first, int last) { return playFrames(act, first, last, kFrameSeconds); };
    const auto yarvel = Sprite::fromFrame(act + "1.png");
    const float y = visibleSize().height - 0.75f * yarvel->height();
    // Starts half a width outside the left edge, so the mascot is hidden until it moves.
    yarvel->setPosition({-yarvel->width() / 2, y});
    yarvel->run(moveTo(1, {yarvel->width() / 2 + yarvelCharacterXOffset, y}));
    // Runs beside the move, not after it. With 18 frames, 1 to 16 play once and then 17 and 18
    // alternate, so a sheet needs at least three frames.
    yarvel->run(sequence(frames(1, frameCount - 2), repeatForever(frames(frameCount - 1, frameCount))));
    return yarvel;
}

Ref<Sprite> animateLaughingYarvel() {
    return enterYarvel("spritesheets/Yarvel_Character_Loss.plist", "yarvel_laugh", 18);
}

Ref<Sprite> animateCryingYarvel() { return enterYarvel("spritesheets/Yarvel_Character_Win.plist", "yarvel_cry", 10); }

}  // namespace

Ref<Node> levelUp(int level, int coins, std::function<void()> onCollected) {
    const auto dim = create<ColorLayer>(palette::kDimOverlay);
    const Vec2 middle = dim->at(0.5f, 0.62f);
    put(*dim, makeSprite("result_flare.png"), middle);
    burstOfStars(*dim, middle);
    const auto star = put(*dim, makeSprite("result_star.png"), middle);
    putInCenter(*star, makeLabel(std::to_string(level), fonts::kBold, 40, palette::kInk));
    const auto words = putBelow(*star, makeSprite("leveluptext.png"), 20);
    const auto pile = putBelow(*words, makeSprite("coins_levelup.png"), 10);
    putBeside(*pile, makeLabel(std::to_string(coins), fonts::kBold, 40), Side::Right, 10);

    const auto collect = makeButton(makeNineSlice("green_btn.png", {260, 0}), std::move(onCollected));
    putInCenter(*collect, makeLabel("Collect Now", fonts::kBold, 30));
    putButton(*dim, collect, dim->at(0.5f, 0.25f));
    return dim;
}

Ref<Node> animateCoinsToPlayerPic(Vec2 picture) {
    const auto layer = create<Layer>();
    for (int index = 0; index < 5; ++index) {
        const auto coin = putInCenter(*layer, makeSprite("coins.png"));
        // The coins leave 0.1 seconds apart. The last one waits 0.4 seconds, arrives at 0.9 and
        // has faded at 1.0.
        coin->run(sequence(wait(0.1f * index), moveTo(0.5f, picture), fadeOut(0.1f)));
    }
    return layer;
}

Ref<Sprite> showTheYarvel(bool laugh) { return laugh ? animateLaughingYarvel() : animateCryingYarvel(); }

void animateAndShowPlayAgain(Node& bar, Node& caption, Node& icon) {
    // The action holds references to the caption and the icon, so they live as long as it runs.
    // The bar needs none, because the action belongs to it.
    const auto step = [&bar, caption = Ref(&caption), icon = Ref(&icon)] { decreaseContentSize(bar, *caption, *icon); };
    bar.run(repeatForever(call(step)));
}

void decreaseContentSize(Node& bar, Node& caption, Node& icon) {
    // The width is checked before it grows, so the bar can end wider than 460. From 200 it takes
    // nine steps and stops at 470.
    if (bar.width() >= 460) return bar.stopActions();
    bar.setContentSize({bar.width() + 30, bar.height()});
    // The caption must be centered in the new width first, because the icon is placed relative to
    // it.
    caption.setPosition(bar.at(0.5f, 0.5f));
    moveBeside(caption, icon, Side::Left, 0);
}

void scalePLayerImage(Sprite& picture) {
    constexpr float kSide = 75;
    if (picture.width() > kSide || picture.height() > kSide) fitInto(picture, {kSide, kSide});
}

// A win gives 100, whatever the other values are. A lost game counts only if it had 15 questions
// or if `letters` is as long as the penalty word, otherwise the result is 0. A loss that counts
// gives 60 with at least one correct answer and 15 with none.
int getXPPercentageUnlocked(const std::string& letters, int questions, int correct, bool won) {
    constexpr int kWholeGame = 15;
    if (won) return winGameThreshold;
    if (questions != kWholeGame && letters.size() != kPenaltyWord.size()) return 0;
    return correct > 0 ? rightAnswerThreshold : finishThreshold;
}

// Spreads five places, index 0 to 4, from 85% of the height down to about 100. At a height of 1000
// the top is 850 and the step is 750 / 4 = 187 in whole numbers, so index 4 is at 102.
Vec2 getOtherPlayerPicturePos(int index) {
    const int top = static_cast<int>(0.85f * visibleSize().height);
    return {100, static_cast<float>(top - index * ((top - 100) / 4))};
}
