/*
 * Stacks a portrait, a progress ring and a level star around a frame. The frame comes first, since
 * the badge takes its size and the other parts are placed by that size. After construction, level
 * and progress are set separately and do not affect each other.
 */
#include "widgets/readouts/player_badge.h"

#include "widgets/kit.h"

using namespace engine;

PlayerBadge::PlayerBadge(float levelFontSize) {
    const auto frame = makeSprite("player_gl_black.png");
    setContentSize(frame->contentSize());
    setAnchor({0.5f, 0.5f});
    putInCenter(*this, frame);
    picture_ = putInCenter(*this, create<RoundPicture>(kPortraitRadius, kPortraitSize));
    picture_->show(Sprite::fromFile("defaultplayericon.png"));

    // The frame covers the progress ring except for the outer edge of the ring. The progress begins at the level star,
    // on the left.
    progressRing_ =
        putInCenter(*this, create<ProgressNode>(makeSprite("player_gl.png"), ProgressNode::Shape::Ring), -1);
    progressRing_->setScale(1.1f);
    progressRing_->setRotation(-90);

    levelStar_ = put(*this, makeSprite("levelstar.png"), at(0, 0.5f), 1);
    levelLabel_ = putInCenter(*levelStar_, makeLabel("", fonts::kBold, levelFontSize, colors::black));
}

void PlayerBadge::setLevel(const std::string& level) {
    levelLabel_->setString(level);
    shrinkToWidth(*levelLabel_, 0.6f * levelStar_->width());
}

void PlayerBadge::animateProgressRing(float percent, float delaySeconds) {
    // Also cancels a delayed animation that has not begun, so that only the latest percentage is
    // reached.
    progressRing_->stopActions();
    progressRing_->run(sequence(wait(delaySeconds), progressTo(0.5f, percent)));
}

void PlayerBadge::addProgressRingBackground() {
    // Uses the ring's bounds after its scaling by 1.1. Each call adds another picture, so one call
    // is enough.
    fitInto(*putInCenter(*this, makeSprite("xpfillerbg.png"), -2), progressRing_->bounds().size());
}
