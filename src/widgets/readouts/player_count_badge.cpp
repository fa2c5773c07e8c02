/*
 * Places a count at the top of a plate and a caption at its bottom, and fits the count into 90
 * percent of the plate's width whenever it is set.
 */
#include "widgets/readouts/player_count_badge.h"

#include "widgets/kit.h"

using namespace engine;

PlayerCountBadge::PlayerCountBadge(int count, float captionOffset) {
    const auto plate = makeNineSlice("partcountbg.png");
    setContentSize(plate->contentSize());
    setAnchor({0.5f, 0});
    putInCenter(*this, plate);

    // The "0" gives the label a height to place it by; setCount() replaces it below.
    countLabel_ = makeLabel("0", fonts::kBold, 50, palette::kInk);
    put(*this, countLabel_, {width() / 2, height() - countLabel_->height() / 2 + 5});
    const auto caption = makeLabel("PLAYERS", fonts::kBold, 19, palette::kInk);
    put(*this, caption, {width() / 2, caption->height() / 2 + captionOffset});
    setCount(count);
}

void PlayerCountBadge::setCount(int count) {
    countLabel_->setString(std::to_string(count));
    shrinkToWidth(*countLabel_, 0.9f * width());
}
