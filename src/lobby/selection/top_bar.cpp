/*
 * Builds the controls along the top edge of the lobby and keeps their readouts current. The
 * constructor places the coin readout, the energy bar and the power-up button on the caller's
 * menu, and keeps references to the parts that change later. Taps pass a connection check before a
 * store is opened or a login is offered. A refresh of the energy also moves the login bubble,
 * because the bubble hangs below the energy bar.
 */
#include "lobby/selection/top_bar.h"

#include "controller/economy/store.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "lobby/lobby_kit.h"
#include "widgets/readouts/coin_display.h"
#include "widgets/readouts/energy_bar.h"

using namespace engine;

namespace lobby {
namespace {

constexpr Color kStripColor{100, 100, 100, 150};
constexpr float kStripShare = 0.09f;
constexpr float kMargin = 10;

// Returns a handler that calls `open` only while the game is connected.
std::function<void()> shopButtonSelector(void (&open)()) {
    // Capturing `open` by reference is valid after this function has returned, because it refers
    // to a function, which exists as long as the program runs.
    return [&open] {
        if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
        playTapSound();
        open();
    };
}

void openCoinStore() {
    settings().setBool(keys::kCoinStoreClicked, true);
    controller().store().setCoinStoreSource(kHomeScreen);
    controller().store().getIAPListForChips();
}

void openEnergyStore() {
    settings().setBool(keys::kEnergyStoreClicked, true);
    controller().store().setEnergyStoreSource(kHomeScreen);
    controller().store().getIAPListForEnergy();
}

// Checks the connection itself, because the power-up button calls it directly and not through
// `shopButtonSelector`.
void openPowerUpStore() {
    if (controller().navigation().checkOnlineOrShowRetryDialog()) controller().store().getIAPListForPowerUps();
}

void offerLogin() {
    controller().store().setLoginPopupSource(kHomeScreen);
    controller().dialogs().showloginDialog(false, "");
}

Ref<MenuItem> makePowerUpsButton(Size size) {
    const auto button = makeButton(makeNineSliceFromFile("yarvel_power_bg.png", size), openPowerUpStore);
    const Size inner{0.96f * size.width, 0.85f * size.height};
    const auto face = putInCenter(*button, makeNineSliceFromFile("yarvel_power_greenbtn.png", inner));
    putLeftAligned(*face, makeNineSliceFromFile("yarvel_power_flare.png", size), face->at(0, 0.5f))->setVisible(false);

    const auto icon = put(*face, Sprite::fromFile("yarvel_power_powericon.png"), face->at(0.04f, 0.5f));
    const auto plus = makeSprite("yq_ui_main_plus_btn.png");
    // The plus must have its final size here, because the next line subtracts half its width to
    // align its right edge with that of the face.
    fitInto(*plus, inner);
    put(*face, plus, {inner.width - plus->bounds().width / 2, inner.height / 2});
    // Middle of the gap between the icon and the plus. If the icon ends at 40 and the plus starts
    // at 100, the label is centred at 70.
    const float between = (icon->bounds().right() + plus->bounds().x) / 2;
    put(*face, makeLabel("POWER UPS", fonts::kMedium, 16, colors::black), {between, inner.height / 2});
    return button;
}

Ref<MenuItem> makeLoginReward() {
    // The details can be missing. The text then has no amount, but the bubble is still created.
    const auto& details = config().loginDetails;
    const auto bubble = makeButton(Sprite::fromFile("energy_popup_msg.png"), shopButtonSelector(offerLogin));
    const std::string text = "Get + " + (details ? details->facebook_reward_money : "") + " Energy";
    shrinkToWidth(*putInCenter(*bubble, makeLabel(text, fonts::kMedium, 28)), 0.84f * bubble->width());
    return bubble;
}

}  // namespace

Ref<ColorLayer> TopBar::makeBackground() {
    return create<ColorLayer>(kStripColor, Size{visibleSize().width, kStripShare * visibleSize().height});
}

TopBar::TopBar(Menu& menu) {
    const Size screen = visibleSize();
    // The energy bar comes first, because its size is also used for the coin display and the
    // power-up button.
    energyBar_ = create<EnergyBar>(EnergyBar::Style::Lobby, 0.3f * screen.width, shopButtonSelector(openEnergyStore));
    const Size size = energyBar_->contentSize();
    // Middle of the strip, lowered by the inset. A height of 1000 and an inset of 40 give 1000 *
    // 0.955 - 40 = 915.
    const float y = screen.height * (1 - kStripShare / 2) - safeAreaTopInset();

    coinDisplay_ = create<CoinDisplay>(CoinDisplay::Style::Lobby, size, shopButtonSelector(openCoinStore));
    put(menu, coinDisplay_, {size.width / 2 + kMargin, y});
    put(menu, energyBar_, {screen.width - size.width / 2 - kMargin, y});

    const Vec2 middle{screen.width / 2 + 5, y};
    // Both targets are absolute, so the button bobs 2 units around `middle` and does not drift.
    put(menu, makePowerUpsButton(size), middle)
        ->run(repeatForever(sequence(moveTo(0.2f, middle + Vec2{0, 2}), moveTo(0.2f, middle - Vec2{0, 2}))));

    loginRewardButton_ = putBelow(*energyBar_, makeLoginReward(), 0);
    // Must come last, because it uses both readouts and the login bubble.
    updateChips();
}

// Defined here because the header only declares `CoinDisplay` and `EnergyBar`, and releasing the
// references can need the complete types.
TopBar::~TopBar() = default;

void TopBar::updateChips() {
    updateEnergyProgress(0);
    coinDisplay_->refresh();
}

void TopBar::updateEnergyProgress(int extra) {
    energyBar_->refresh(extra);
    moveBeside(*energyBar_, *loginRewardButton_, Side::Below, energyBar_->ribbonOverhang());
}

void TopBar::setLoginRewardVisible(bool shown) { loginRewardButton_->setVisible(shown); }

Vec2 TopBar::energyIconWorldPosition() const { return energyBar_->iconWorldPosition(); }

}  // namespace lobby
