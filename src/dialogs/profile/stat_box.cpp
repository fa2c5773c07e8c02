#include "dialogs/profile/stat_box.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Size kBox{180, 55};
constexpr Color kGold{247, 215, 60};

}  // namespace

StatBox::StatBox(const std::string& heading, Unit unit) {
    const auto box = put(*this, makeNineSlice("whiteboxes.png", kBox));
    box->setInsets({.left = 25, .right = 25});
    putBeside(*box, makeLabel(heading, fonts::kBold, 16), Side::Above, 2);
    value_ = put(*this, makeLabel("", fonts::kMedium, 22, kGold));
    if (unit == Unit::Coins) {
        coin_ = put(*this, makeSprite("coins.png"));
        coin_->setScale(0.45f);
    }
}

void StatBox::setValue(const std::string& value) {
    const float coinRoom = coin_ ? coin_->bounds().width + 4 : 0;
    value_->setString(value);
    shrinkToWidth(*value_, kBox.width - 20 - coinRoom);
    value_->setX(coinRoom / 2);
    if (coin_) placeBeside(*value_, *coin_, Side::Left, 4);
}
