#pragma once

#include <array>
#include <string_view>

#include "engine/pictures/sprite.h"
#include "table/penalty_word.h"

// The ring around a player's picture: one piece for each letter of the penalty word, red once it is earned. It has no
// size: its position is its middle.
class LetterRing : public engine::Node {
public:
    static constexpr char kPiece[] = "holder_90_new.png";

    explicit LetterRing(std::string_view earned);

    // All that are earned blink, not only the newest.
    void showLetters(std::string_view earned);
    void PlayerYarvelMapOpacity(int opacity) { setOpacity(opacity); }

private:
    std::array<engine::Ref<engine::Sprite>, kPenaltyWord.size()> pieces_;
};
