/*
 * Colours sprites that form a ring from a string of earned letters. Letters known at construction
 * are coloured without blinking, while showLetters starts again from white, so it needs the full
 * string.
 */
#include "widgets/players/letter_ring.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kEarnedBefore{255, 44, 0};

}  // namespace

LetterRing::LetterRing(std::string_view earnedLetters) {
    setOpacityAffectsChildren(true);
    float degrees = 0;
    for (auto& piece : segments_) {
        piece = put(*this, makeSprite(kSegmentFrame));
        // Rotation turns a segment about its anchor, here the middle of its left edge, which stays
        // put.
        piece->setAnchor({0, 0.5f});
        piece->setRotation(degrees);
        degrees += 360.0f / kPenaltyWord.size();
    }
    for (const char letter : earnedLetters) {
        if (const auto place = indexInPenaltyWord(letter)) segments_[*place]->setColor(kEarnedBefore);
    }
}

void LetterRing::showLetters(std::string_view earnedLetters) {
    for (const auto& piece : segments_) piece->setColor(colors::white);
    for (const char letter : earnedLetters) {
        const auto place = indexInPenaltyWord(letter);
        if (!place) continue;
        Sprite& piece = *segments_[*place];
        piece.stopActions();
        piece.setColor(colors::red);
        piece.run(blink(1, 5));
    }
}
