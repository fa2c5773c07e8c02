/*
 * Draws the penalty word over two progress bars and animates both. The constructor lays out the
 * bars and one label per letter; after that, showLetters sets the colors, blinkLetter animates one
 * letter, and updateMainPlayerYarvel moves the bars. Letters and bars are independent, so a caller
 * has to update both.
 */
#include "play/penalty_word_frame.h"

#include <algorithm>

#include "widgets/kit.h"
#include "widgets/players/penalty_word_colors.h"

using namespace engine;

namespace {

constexpr char kFrame[] = "yarvel_placeholder.png";
constexpr Size kSize{531, 63};
constexpr float kLetterStep = 62;
// The length of the red bars in percent, for 0 to 6 letters.
constexpr float kYarvelThresholds[] = {0, 13, 23, 50, 75, 88, 100};

// Restores the letter after it has blinked.
void yarvelTextCallBack(Node& letter) {
    letter.setColor(colors::white);
    letter.setScale(1);
}

}  // namespace

PenaltyWordFrame::PenaltyWordFrame() {
    setContentSize(kSize);
    setAnchor({0.5f, 0.5f});
    putInCenter(*this, makeNineSlice(kFrame, kSize))->setColor(penalty_word::kBackgroundColor);
    lightRedBar_ = addProgressBar({255, 102, 102});
    darkRedBar_ = addProgressBar(colors::red);

    // The room left over by the letters becomes the gap in the middle: 531 - 6 * 62 = 159. The
    // first letter is centered at x = 31, the third at 155, the fourth at 217 + 159 = 376 and the
    // last at 500, as far from the right edge as the first is from the left.
    const float pictureGap = kSize.width - kLetterStep * kPenaltyWord.size();
    for (std::size_t index = 0; index < letters_.size(); ++index) {
        const float x =
            kLetterStep * (static_cast<float>(index) + 0.5f) + (index < letters_.size() / 2 ? 0 : pictureGap);
        auto letter = create<BitmapLabel>("fonts/ArialBlack.fnt", std::string(1, kPenaltyWord[index]));
        letters_[index] = put(*this, letter, {x, kSize.height / 2 - letter->height() / 4});
    }
    showLetters("");
}

Ref<ProgressNode> PenaltyWordFrame::addProgressBar(Color color) {
    auto bar = putInCenter(*this, create<ProgressNode>(makeSprite(kFrame)));
    bar->setColor(color);
    return bar;
}

void PenaltyWordFrame::showLetters(std::string_view earnedLetters) {
    for (const auto& letter : letters_) {
        letter->stopActions();
        letter->setColor(penalty_word::kUnearnedLetterColor);
    }
    // Letters that are not in the penalty word are skipped, and a repeated one just gets the same
    // color again.
    for (const char letter : earnedLetters) {
        if (const auto index = indexInPenaltyWord(letter)) letters_[*index]->setColor(colors::white);
    }
}

void PenaltyWordFrame::blinkLetter(char letter) {
    const auto index = indexInPenaltyWord(letter);
    if (!index) return;
    Node* newest = letters_[*index].get();
    newest->stopActions();
    newest->run(sequence(blink(1, 5), call([newest] { yarvelTextCallBack(*newest); })));
}

void PenaltyWordFrame::updateMainPlayerYarvel(std::size_t letterCount) {
    // The limit keeps the index inside the table: 2 letters give 23 percent, and 7 would give 100
    // like 6.
    const float percentage = kYarvelThresholds[std::min(letterCount, kPenaltyWord.size())];
    lightRedBar_->stopActions();
    lightRedBar_->run(progressTo(0.5f, percentage));
    darkRedBar_->stopActions();
    // The dark bar starts later but is faster: 0.15 + 0.35 = 0.5 seconds, so both bars arrive
    // together.
    darkRedBar_->run(sequence(wait(0.15f), progressTo(0.35f, percentage)));
}
