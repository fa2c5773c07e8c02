/*
 * Draws one statistic as a gold value in a white box. The constructor builds the fixed parts
 * around an empty label, and setValue() then fits the text and centers it together with the
 * optional coin.
 */
#include "dialogs/profile/stat_box.h"

#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"

using namespace engine;

namespace {

constexpr Size kBoxSize{180, 55};
constexpr int kFontSize = 22;
constexpr Color kGold{247, 215, 60};

}  // namespace

StatBox::StatBox(const std::string& heading, Unit unit) {
    const auto box = put(*this, makeNineSlice("whiteboxes.png", kBoxSize));
    box->setInsets({.left = 25, .right = 25});
    putBeside(*box, makeLabel(heading, fonts::kBold, 16), Side::Above, 2);
    valueLabel_ = put(*this, makeParagraph("", fonts::kMedium, kFontSize, kGold, 0));
    if (unit == Unit::Coins) {
        coinIcon_ = put(*this, makeSprite("coins.png"));
        coinIcon_->setScale(0.45f);
    }
}

void StatBox::setValue(const std::string& value) {
    // If the coin is 30 wide, it takes 34 with its gap: the text gets 180 - 20 - 34 = 126 and
    // moves right by 17, which keeps the pair centered.
    const float coinWidth = coinIcon_ ? coinIcon_->bounds().width + 4 : 0;
    setFittedText(*valueLabel_, value, kFontSize, {kBoxSize.width - 20 - coinWidth, kBoxSize.height - 10});
    valueLabel_->setX(coinWidth / 2);
    if (coinIcon_) moveBeside(*valueLabel_, *coinIcon_, Side::Left, 4);
}
