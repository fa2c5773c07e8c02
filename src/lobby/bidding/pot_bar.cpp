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

PotBar::PotBar(float width, const Amounts& amounts) {
    bar_ = put(*this, makeNineSlice("bootcollection.png", {width, 0}), {}, 1);
    bar_->setColor(palette::kOrangePanel);
    const auto pot = makeLabel(helper().getChipsInShortFormat(amounts.pot), fonts::kMedium, 32);
    put(*bar_, pot, bar_->at(0.5f, 0.55f) + Vec2{25, 0});
    addCoinBefore(*pot, 0.85f, 10);
    addDropBar(amounts);
    setVisible(false);
}

void PotBar::popIn() {
    setVisible(true);
    bar_->setScale(0);
    bar_->setOpacity(0);
    bar_->run(together(fadeIn(0.5f), sequence(scaleTo(0.25f, 1.1f), scaleTo(0.25f, 1))));
}

void PotBar::addDropBar(const Amounts& amounts) {
    dropBar_ = put(*this, makeNineSlice("dropbar.png", {bar_->width() / 2, bar_->height()}));
    dropBar_->setVisible(false);
    put(*dropBar_, makeLabel("Pot", fonts::kBold, 16, kBrownText), dropBar_->at(0.35f, 0.35f));
    put(*dropBar_, makeLabel("Bid", fonts::kBold, 16, kBrownText), dropBar_->at(0.65f, 0.35f));
    const auto plus = put(*dropBar_, makeLabel("+", fonts::kMedium, 32, kBrownText), dropBar_->at(0.5f, 0.65f));

    const auto addAmount = [&plus](std::int64_t amount, Side side, float gap) {
        const auto label = makeLabel(helper().getChipsInShortFormat(amount), fonts::kBold, 25, palette::kOrangePanel);
        addCoinBefore(*putBeside(*plus, label, side, gap), 0.4f, 2);
    };
    addAmount(amounts.ownTicketCost, Side::Left, dropDownLabelXOffset);
    addAmount(amounts.ownBids, Side::Right, dropDownLabelXOffset + 10);
}

void PotBar::shake() { bar_->run(repeat(5, sequence(moveTo(0.02f, {0, 5}), moveTo(0.02f, {})))); }

void PotBar::lowerDropBar() { dropBar_->run(moveTo(0.5f, {0, -bar_->height()})); }

}  // namespace lobby
