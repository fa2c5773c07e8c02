/*
 * Draws the pot's amount on a front bar, and two further amounts joined by a plus sign on a bar
 * behind it. All amounts are set in the constructor, so new amounts need a new PotBar. popIn()
 * shows the whole node but animates only the front bar.
 */
#include "lobby/bidding/pot_bar.h"

#include "lobby/lobby_kit.h"

using namespace engine;

namespace lobby {
namespace {

constexpr Color kBrownText{117, 57, 28};
constexpr float dropDownLabelXOffset = 15;

void addCoinBefore(const Node& label, float scale, float gap) {
    const auto coin = makeSprite("coins.png");
    coin->setScale(scale);
    putBeside(label, coin, Side::Left, gap);
}

}  // namespace

PotBar::PotBar(float width, const CoinAmounts& amounts) {
    potAmountBar_ = put(*this, makeNineSlice("bootcollection.png", {width, 0}), {}, 1);
    potAmountBar_->setColor(palette::kOrangePanel);
    const auto pot = makeLabel(gameHelper().getChipsInShortFormat(amounts.pot), fonts::kMedium, 32);
    // The shift to the right makes up for the coin, which is added on the left.
    put(*potAmountBar_, pot, potAmountBar_->at(0.5f, 0.55f) + Vec2{25, 0});
    addCoinBefore(*pot, 0.85f, 10);
    // Needs potAmountBar_, from which the second bar takes its size.
    addCostBar(amounts);
    setVisible(false);
}

void PotBar::popIn() {
    setVisible(true);
    potAmountBar_->setScale(0);
    potAmountBar_->setOpacity(0);
    // The bar grows beyond its full size to 1.1 and settles at 1 after half a second, just as the
    // fade ends.
    potAmountBar_->run(parallel(fadeIn(0.5f), sequence(scaleTo(0.25f, 1.1f), scaleTo(0.25f, 1))));
}

void PotBar::addCostBar(const CoinAmounts& amounts) {
    costBar_ = put(*this, makeNineSlice("dropbar.png", {potAmountBar_->width() / 2, potAmountBar_->height()}));
    costBar_->setVisible(false);
    put(*costBar_, makeLabel("Pot", fonts::kBold, 16, kBrownText), costBar_->at(0.35f, 0.35f));
    put(*costBar_, makeLabel("Bid", fonts::kBold, 16, kBrownText), costBar_->at(0.65f, 0.35f));
    const auto plus = put(*costBar_, makeLabel("+", fonts::kMedium, 32, kBrownText), costBar_->at(0.5f, 0.65f));

    const auto addAmount = [&plus](std::int64_t amount, Side side, float gap) {
        const auto label =
            makeLabel(gameHelper().getChipsInShortFormat(amount), fonts::kBold, 25, palette::kOrangePanel);
        addCoinBefore(*putBeside(*plus, label, side, gap), 0.4f, 2);
    };
    addAmount(amounts.ownTicketCost, Side::Left, dropDownLabelXOffset);
    // The gap is 25 instead of 15, because this amount's coin stands between the plus sign and the
    // label.
    addAmount(amounts.ownTotalBid, Side::Right, dropDownLabelXOffset + 10);
}

// Takes 0.2 seconds. The targets are absolute, so the overlapping shakes of several coins still
// end at the origin.
void PotBar::shake() { potAmountBar_->run(repeat(5, sequence(moveTo(0.02f, {0, 5}), moveTo(0.02f, {})))); }

void PotBar::slideCostBarDown() { costBar_->run(moveTo(0.5f, {0, -potAmountBar_->height()})); }

}  // namespace lobby
