/*
 * Shows an amount of coins on a board that can be tapped. refresh() takes the money from the
 * wallet twice, as text to print and as a number, and passes both to show(). That method picks the
 * letter size from the number and then fits the text into the room that the constructor measured.
 * Nothing is printed before the first of these calls.
 */
#include "widgets/readouts/coin_readout.h"

#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

using Look = CoinReadout::Look;

Ref<NineSlice> boardOf(Look look, Size size) {
    if (look == Look::Lobby) return makeNineSliceOfFile("yarvel_power_yellowbtn.png", size);
    return makeNineSlice("yq_ui_main_coin_count.png", size);
}

int fontSizeOf(Look look, std::int64_t amount) {
    constexpr std::int64_t kHuge = 100'000'000;
    // Exactly 100'000 still gives 25 in Result, while exactly 100'000'000 already gives 20 in
    // Profile.
    if (look == Look::Result) return amount > 100'000 ? 20 : 25;
    if (look == Look::Profile) return amount >= kHuge ? 20 : 25;
    if (amount >= kHuge) return 13;
    return amount > 10'000 ? 18 : 25;
}

}  // namespace

CoinReadout::CoinReadout(Look look, Size size, Handler whenTapped)
    : MenuItem(boardOf(look, size), std::move(whenTapped)), look_(look) {
    const float middle = height() / 2;
    coin_ = makeSprite("yq_ui_main_coin.png");
    if (look == Look::Lobby) {
        coin_->setScale(0.75f);
        put(*this, coin_, {coin_->width() / 2, middle});
    } else {
        const auto bed = makeSprite("yq_ui_main_count.png");
        put(*this, bed, {0.4f * bed->width(), middle});
        put(*this, coin_, bed->position());
    }

    float right = width() - 8;
    if (look != Look::Profile) {
        const auto plus = makeSprite("yq_ui_main_plus_btn.png");
        fitInto(*plus, {width(), height() - 8});
        put(*this, plus, {width() - plus->bounds().width / 2 - 4, middle});
        right = plus->bounds().x - 3;
    }

    // The coin must be scaled and placed by now, since its right edge starts the label's room.
    // With left at 50 and right at 153, the room is 103 and the center 101.5.
    const float left = coin_->bounds().right() + 3;
    labelRoom_ = right - left;
    label_ = makeLabel("", look == Look::Profile ? fonts::kMedium : fonts::kBold, 25, palette::kCoinText);
    put(*this, label_, {(left + right) / 2, kFaceMiddle * height()});
}

void CoinReadout::refresh() { show(controller().wallet().getMoneyInFormat(), controller().wallet().getMoneyInInt()); }

void CoinReadout::show(const std::string& text, std::int64_t amount) {
    label_->setLocalFontSize(fontSizeOf(look_, amount));
    label_->setString(text);
    shrinkToWidth(*label_, labelRoom_);
}
