#include "widgets/players/letter_ring.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Color kEarnedBefore{255, 44, 0};

}  // namespace

LetterRing::LetterRing(std::string_view earned) {
    setPassesOpacity(true);
    float degrees = 0;
    for (auto& piece : pieces_) {
        piece = put(*this, makeSprite(kPiece));
        piece->setAnchor({0, 0.5f});
        piece->setRotation(degrees);
        degrees += 360.0f / kPenaltyWord.size();
    }
    for (const char letter : earned) {
        if (const auto place = placeInPenaltyWord(letter)) pieces_[*place]->setColor(kEarnedBefore);
    }
}

void LetterRing::showLetters(std::string_view earned) {
    for (const auto& piece : pieces_) piece->setColor(colors::white);
    for (const char letter : earned) {
        const auto place = placeInPenaltyWord(letter);
        if (!place) continue;
        Sprite& piece = *pieces_[*place];
        piece.stopActions();
        piece.setColor(colors::red);
        piece.run(blink(1, 5));
    }
}
