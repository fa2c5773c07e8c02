#pragma once

#include <array>
#include <string_view>

#include "engine/pictures/progress_node.h"
#include "engine/text/bitmap_label.h"
#include "table/penalty_word.h"

// The local player's penalty word, with three letters on each side of the player's picture. The bar behind the letters
// turns red up to the last earned letter. The position of this node is its center.
class PenaltyWordFrame : public engine::Node {
public:
    PenaltyWordFrame();

    void showLetters(std::string_view earnedLetters);
    void blinkLetter(char letter);
    // Extends the red bar over this number of letters.
    void updateMainPlayerYarvel(std::size_t letterCount);

private:
    engine::Ref<engine::ProgressNode> addProgressBar(engine::Color color);

    engine::Ref<engine::ProgressNode> lightRedBar_;
    engine::Ref<engine::ProgressNode> darkRedBar_;
    std::array<engine::Ref<engine::BitmapLabel>, kPenaltyWord.size()> letters_;
};
