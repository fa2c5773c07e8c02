#pragma once

#include <array>
#include <string_view>

#include "engine/pictures/sprite.h"
#include "table/penalty_word.h"

// The ring around a player's picture. It has one segment for each letter of the penalty word. The segments of earned
// letters are red. The node has no size; its position is its center.
class LetterRing : public engine::Node {
public:
    static constexpr char kSegmentFrame[] = "holder_90_new.png";

    explicit LetterRing(std::string_view earnedLetters);

    // Colours the segments of the earned letters. All of them blink, not only the newest.
    void showLetters(std::string_view earnedLetters);
    void PlayerYarvelMapOpacity(int opacity) { setOpacity(opacity); }

private:
    std::array<engine::Ref<engine::Sprite>, kPenaltyWord.size()> segments_;
};
