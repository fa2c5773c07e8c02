/*
 * Builds a coin counter from a board, a coin icon, a label and, outside Profile, a plus sign. The
 * constructor works from both ends inwards: the icon sets the left limit of the label, and the
 * plus sign or a margin sets the right one. The label stays empty until refresh() or show() runs,
 * and changes in the wallet need another call.
 */
#include "widgets/readouts/coin_display.h"

#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

using Style = CoinDisplay::Style;

Ref<NineSlice> boardOf(Style style, Size size) {
    if (style == Style::Lobby) return makeNineSliceFromFile("yarvel_power_yellowbtn.png", size);
    return makeNineSlice("yq_ui_main_coin_count.png", size);
}

int fontSizeOf(Style style, std::int64_t amount) {
    constexpr std::int64_t kHuge = 100'000'000;
    if (style == Style::Result) return amount > 100'000 ? 20 : 25;
    if (style == Style::Profile) return amount >= kHuge ? 20 : 25;
    // The higher threshold comes first, because such an amount also exceeds 10'000. In Lobby,
    // 10'000 gives 25, 10'001 gives 18 and 100'000'000 gives 13.
    if (amount >= kHuge) return 13;
    return amount > 10'000 ? 18 : 25;
}

}  // namespace

CoinDisplay::CoinDisplay(Style style, Size size, Handler onTapped)
    : MenuItem(boardOf(style, size), std::move(onTapped)), style_(style) {
    const float middle = height() / 2;
    coinIcon_ = makeSprite("yq_ui_main_coin.png");
    if (style == Style::Lobby) {
        coinIcon_->setScale(0.75f);
        put(*this, coinIcon_, {coinIcon_->width() / 2, middle});
    } else {
        const auto bed = makeSprite("yq_ui_main_count.png");
        put(*this, bed, {0.4f * bed->width(), middle});
        put(*this, coinIcon_, bed->position());
    }

    float right = width() - 8;
    if (style != Style::Profile) {
        const auto plus = makeSprite("yq_ui_main_plus_btn.png");
        fitInto(*plus, {width(), height() - 8});
        put(*this, plus, {width() - plus->bounds().width / 2 - 4, middle});
        // Read after placing: with a width of 200 and a sign 40 wide, the center is 176, the left
        // edge 156 and this limit 153.
        right = plus->bounds().x - 3;
    }

    const float left = coinIcon_->bounds().right() + 3;
    maxLabelWidth_ = right - left;
    amountLabel_ = makeLabel("", style == Style::Profile ? fonts::kMedium : fonts::kBold, 25, palette::kCoinText);
    put(*this, amountLabel_, {(left + right) / 2, kButtonFaceCenter * height()});
}

void CoinDisplay::refresh() { show(controller().wallet().getMoneyInFormat(), controller().wallet().getMoneyInInt()); }

void CoinDisplay::show(const std::string& text, std::int64_t amount) {
    amountLabel_->setLocalFontSize(fontSizeOf(style_, amount));
    amountLabel_->setString(text);
    // Comes last, because it must fit the new text in its new size.
    shrinkToWidth(*amountLabel_, maxLabelWidth_);
}
