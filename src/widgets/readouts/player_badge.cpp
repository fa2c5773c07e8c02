#include "widgets/readouts/player_badge.h"

#include "widgets/kit.h"

using namespace engine;

PlayerBadge::PlayerBadge(float levelFontSize) {
    const auto frame = makeSprite("player_gl_black.png");
    setContentSize(frame->contentSize());
    setAnchor({0.5f, 0.5f});
    putInMiddle(*this, frame);
    picture_ = putInMiddle(*this, create<RoundPicture>(kPortraitRadius, kPortraitBox));
    picture_->show(Sprite::fromFile("defaultplayericon.png"));

    // The frame covers the progress ring except for the outer edge of the ring. The progress begins at the level star,
    // on the left.
    ring_ = putInMiddle(*this, create<ProgressNode>(makeSprite("player_gl.png"), ProgressNode::Shape::Ring), -1);
    ring_->setScale(1.1f);
    ring_->setRotation(-90);

    star_ = put(*this, makeSprite("levelstar.png"), at(0, 0.5f), 1);
    level_ = putInMiddle(*star_, makeLabel("", fonts::kBold, levelFontSize, colors::black));
}

void PlayerBadge::setLevel(const std::string& level) {
    level_->setString(level);
    shrinkToWidth(*level_, 0.6f * star_->width());
}

void PlayerBadge::fillRing(float percent, float delay) {
    ring_->stopActions();
    ring_->run(sequence(wait(delay), progressTo(0.5f, percent)));
}

void PlayerBadge::addRingBed() {
    fitInto(*putInMiddle(*this, makeSprite("xpfillerbg.png"), -2), ring_->bounds().size());
}
