#pragma once

#include <string>

#include "engine/pictures/progress_node.h"
#include "widgets/kit/quobi_label.h"
#include "widgets/pictures/round_picture.h"

// A player's picture in its frame, with the way to the next level as a ring around it and the level on a star at its
// left. It is as large as the frame and placed by its middle; more marks may be put on it.
//
//     badge_ = put(*card, create<PlayerBadge>(22), card->at(0.5f, 1));
//     badge_->picture().showPlayer(id);
//     badge_->setLevel("7");
//     badge_->fillRing(40);
class PlayerBadge : public engine::Node {
public:
    // It begins with the default picture, an empty ring and an empty star.
    explicit PlayerBadge(float levelFontSize);

    RoundPicture& picture() const { return *picture_; }
    engine::Node& star() const { return *star_; }
    void setLevel(const std::string& level);
    // In half a second.
    void fillRing(float percent, float delay = 0);
    // The groove in which the ring runs, for a badge that stands free.
    void addRingBed();

private:
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::ProgressNode> ring_;
    engine::Ref<engine::Sprite> star_;
    engine::Ref<QuobiLabel> level_;
};
