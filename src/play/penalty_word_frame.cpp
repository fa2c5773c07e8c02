#include "play/penalty_word_frame.h"

#include <algorithm>

#include "widgets/kit.h"
#include "widgets/players/penalty_word_look.h"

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
    putInMiddle(*this, makeNineSlice(kFrame, kSize))->setColor(penalty_word::kGround);
    lightBar_ = addBar({255, 102, 102});
    darkBar_ = addBar(colors::red);

    const float pictureGap = kSize.width - kLetterStep * kPenaltyWord.size();
    for (std::size_t place = 0; place < letters_.size(); ++place) {
        const float x =
            kLetterStep * (static_cast<float>(place) + 0.5f) + (place < letters_.size() / 2 ? 0 : pictureGap);
        auto letter = create<BitmapLabel>("fonts/ArialBlack.fnt", std::string(1, kPenaltyWord[place]));
        letters_[place] = put(*this, letter, {x, kSize.height / 2 - letter->height() / 4});
    }
    showLetters("");
}

Ref<ProgressNode> PenaltyWordFrame::addBar(Color color) {
    auto bar = putInMiddle(*this, create<ProgressNode>(makeSprite(kFrame)));
    bar->setColor(color);
    return bar;
}

void PenaltyWordFrame::showLetters(std::string_view earned) {
    for (const auto& letter : letters_) {
        letter->stopActions();
        letter->setColor(penalty_word::kUnearned);
    }
    for (const char letter : earned) {
        if (const auto place = placeInPenaltyWord(letter)) letters_[*place]->setColor(colors::white);
    }
}

void PenaltyWordFrame::blinkLetter(char letter) {
    const auto place = placeInPenaltyWord(letter);
    if (!place) return;
    Node* newest = letters_[*place].get();
    newest->stopActions();
    newest->run(sequence(blink(1, 5), call([newest] { yarvelTextCallBack(*newest); })));
}

void PenaltyWordFrame::updateMainPlayerYarvel(std::size_t letterCount) {
    const float percentage = kYarvelThresholds[std::min(letterCount, kPenaltyWord.size())];
    lightBar_->stopActions();
    lightBar_->run(progressTo(0.5f, percentage));
    darkBar_->stopActions();
    darkBar_->run(sequence(wait(0.15f), progressTo(0.35f, percentage)));
}
