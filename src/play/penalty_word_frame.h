#pragma once

#include <array>
#include <string_view>

#include "engine/pictures/progress_node.h"
#include "engine/text/bitmap_label.h"
#include "table/penalty_word.h"

// The own player's penalty word, three letters on either side of their picture, over a bar that turns red as far as
// they are earned. Placed by its middle.
class PenaltyWordFrame : public engine::Node {
public:
    PenaltyWordFrame();

    void showLetters(std::string_view earned);
    void blinkLetter(char letter);
    // Has the bar red as far as so many letters reach.
    void updateMainPlayerYarvel(std::size_t letterCount);

private:
    engine::Ref<engine::ProgressNode> addBar(engine::Color color);

    engine::Ref<engine::ProgressNode> lightBar_;
    engine::Ref<engine::ProgressNode> darkBar_;
    std::array<engine::Ref<engine::BitmapLabel>, kPenaltyWord.size()> letters_;
};
