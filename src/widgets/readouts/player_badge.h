#pragma once

#include <string>

#include "engine/pictures/progress_node.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

// A player's picture in a frame. A ring around the frame shows the progress to the next level. A star on the left shows
// the level. The badge is as large as the frame, and its anchor is its center.
//
//     badge_ = put(*card, create<PlayerBadge>(22), card->at(0.5f, 1));
//     badge_->picture().showPlayer(id);
//     badge_->setLevel("7");
//     badge_->animateProgressRing(40);
class PlayerBadge : public engine::Node {
public:
    // At first, the badge shows the default picture, an empty ring and no level.
    explicit PlayerBadge(float levelFontSize);

    RoundPicture& picture() const { return *picture_; }
    engine::Node& levelStar() const { return *levelStar_; }
    void setLevel(const std::string& level);
    // Animates the ring to `percent` within half a second.
    void animateProgressRing(float percent, float delaySeconds = 0);
    // Adds a background behind the ring, so that the empty part of the ring is visible.
    void addProgressRingBackground();

private:
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::ProgressNode> progressRing_;
    engine::Ref<engine::Sprite> levelStar_;
    engine::Ref<QuobiLabel> levelLabel_;
};
