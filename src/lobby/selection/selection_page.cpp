/*
 * Builds the first page of the lobby on a layer it doesn't own, and passes updates on to the
 * page's buttons and strips. showGameSelection() removes an old page, creates the nodes, and then
 * applies the login state and the configuration to them. A null `parts_` means that there is no
 * page, which is why the public update functions test it first; the private helpers rely on their
 * callers for that. hide() and showAgain() keep the nodes and change only what is visible, whereas
 * takeDown() gives them up.
 */
#include "lobby/selection/selection_page.h"

#include <array>
#include <optional>

#include "controller/base/analytics.h"
#include "controller/base/current_table.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/overlays/news.h"
#include "controller/overlays/panels.h"
#include "controller/play/party.h"
#include "controller/social/friends.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/bottom_row.h"
#include "lobby/selection/head_to_head_button.h"
#include "lobby/selection/play_button.h"
#include "lobby/selection/promo_button.h"
#include "lobby/selection/rewards_strip.h"
#include "lobby/selection/top_bar.h"
#include "lobby/selection/tournament_button.h"

using namespace engine;

namespace lobby {
namespace {

// Fractions of the screen's height.
constexpr float kTitleRow = 0.77f;
constexpr float kPlayRow = 0.62f;
constexpr float kTabRow = 0.2f;

constexpr float kGap = 15;

// Returns a horizontally centered point. `share` is a fraction of the height below the notch.
Vec2 middleAt(float share) { return {visibleSize().width / 2, share * (visibleSize().height - safeAreaTop())}; }

// Measured on the full height, unlike middleAt(). With a height of 1280 and a notch of 40, this
// gives 985.6, and middleAt(kTitleRow) gives 954.8.
float titleRow() { return kTitleRow * visibleSize().height; }

void settingsButtonSelector() {
    playTapSound();
    controller().panels().showSettingsLayer();
}

void facebookLoginButtonSelector() {
    settings().setBool(keys::kLoginClicked, true);
    controller().store().setLoginPopupSource(kHomeScreen);
    controller().dialogs().showloginDialog(false, "");
}

void relearningButtonSelector() {
    if (controller().navigation().requireOnline()) controller().store().askForRelearningData(false, false);
}

}  // namespace

// The nodes of one page. They are created and dropped together, so a page is either complete or
// absent once showGameSelection() has returned.
struct SelectionPage::Parts {
    // Direct children of the lobby's layer.
    Ref<Node> topStrip;
    Ref<Menu> topMenu;
    Ref<Node> title;
    Ref<Menu> playMenu;
    Ref<BottomRow> bottomRow;
    Ref<RewardsStrip> rewards;

    // Optional because the bar can't be constructed before `topMenu` exists.
    std::optional<TopBar> topBar;
    Ref<MenuItem> login;
    Ref<PromoButton> promo;
    Ref<HeadToHeadButton> headToHead;
    Ref<MenuItem> relearning;

    Ref<PlayButton> play;
    Ref<PlayButton> party;
    Ref<TournamentButton> tournament;

    // The nodes that are hidden, shown and removed one by one; everything else goes along with its
    // parent. A new node placed directly on the layer has to be listed here, or it would stay
    // behind when the page goes.
    std::array<Ref<Node>, 6> onLayer() const { return {topStrip, topMenu, title, playMenu, bottomRow, rewards}; }
};

// Does nothing for players with a social login or if the flag is already set. The flag is only
// read here. The dialog isn't opened directly but handed to news() as a callback.
void SelectionPage::askNewGuestForName() {
    if (settings().getBool(keys::kFirstTimeGuestUser) || controller().me().hasSocialLogin()) return;
    controller().news().tell("name of a newcomer", [] { controller().dialogs().showEditGuestNameDialog(); });
}

SelectionPage::SelectionPage(Node& layer) : layer_(layer), energyFlight_(layer) {}
// Defined here because `Parts` is incomplete in the header, and the unique_ptr needs the full type
// to delete it.
SelectionPage::~SelectionPage() = default;

void SelectionPage::showGameSelection() {
    // Without this, the nodes of an earlier page would stay on the layer after `parts_` is
    // replaced.
    takeDown();
    parts_ = std::make_unique<Parts>();
    wasEverBuilt_ = true;
    const auto strip = TopBar::makeStrip();
    // Has to be set before addPlayMenu(), which reads the strip's position.
    parts_->topStrip = put(layer_, strip, {0, visibleSize().height - strip->height() - safeAreaTop()}, z::kTopStrip);
    addTopMenu();
    parts_->title = put(layer_, makeSprite("yarvelgametitle.png"), middleAt(kTitleRow) + Vec2{0, 12}, z::kSelection);
    parts_->title->setScale(0.65f);
    addPlayMenu();
    parts_->bottomRow = put(layer_, create<BottomRow>(), {}, z::kOnRoad);
    // The strip sets its own position above the screen, so it is added without one.
    parts_->rewards = create<RewardsStrip>();
    layer_.addChild(parts_->rewards, z::kOverPage);

    // From here on, the state is applied to the finished nodes. These calls need both menus.
    showLoginLook(controller().me().hasSocialLogin());
    controller().friends().animateHTHBUtton();
    updateRelearningButton();
    updateTournamentPromoButton();
    parts_->promo->reportFirstSight();
    updateTournamentButton();
    parts_->tournament->DownloadTournamentButtonImage(config().tournamentButtonImageUrl);
    playEffect("sounds/YQ_SD_Title_Entry_v3.mp3");
}

// The order of the buttons matters: where two of them overlap, the first one receives the touch.
void SelectionPage::addTopMenu() {
    const Size screen = visibleSize();
    parts_->topMenu = put(layer_, create<Menu>(), {}, z::kSelection);
    Menu& menu = *parts_->topMenu;
    acceptTouchesOnMenu(menu);

    const auto gear = makeButton("setting.png", settingsButtonSelector);
    const float tabY = kTabRow * screen.height + gear->height() / 2;
    // The gear starts with its center on the screen's left edge and moves in by half its width. A
    // gear 80 wide goes from x = 0 to x = 40 and is then fully visible.
    put(menu, gear, {0, tabY})->run(sequence(wait(0.25f), moveBy(0.2f, {gear->width() / 2, 0})));
    parts_->login = makeButton("loginbtn.png", facebookLoginButtonSelector);
    put(menu, parts_->login, {screen.width - parts_->login->width() / 2, tabY});

    parts_->topBar.emplace(menu);

    parts_->promo = create<PromoButton>();
    // Gets no position here: the button sets its own x, and arrangeLeftButtons() sets its y.
    menu.addChild(parts_->promo);
    parts_->headToHead = create<HeadToHeadButton>();
    put(menu, parts_->headToHead, {0.95f * screen.width - parts_->headToHead->width() / 2, titleRow()});
    parts_->relearning = makeButton(Sprite::fromFile("yq_rl_icon.png"), relearningButtonSelector);
    put(menu, parts_->relearning, {0.12f * screen.width, titleRow()});
}

// Places the sponsor's button and the relearning button to the left of the title. If both are visible, the sponsor's
// button is above the other one.
void SelectionPage::arrangeLeftButtons() {
    // With the title row at 985.6, two visible buttons are placed at 1065.6 and 959.6, and a
    // single one at 985.6. Call this after each change to the visibility of either button.
    const bool both = parts_->promo->isVisible() && parts_->relearning->isVisible();
    parts_->promo->setY(titleRow() + (both ? 80 : 0));
    parts_->relearning->setY(titleRow() - (both ? 26 : 0));
}

void SelectionPage::addPlayMenu() {
    parts_->playMenu = put(layer_, create<Menu>(), {}, z::kSelection);
    Menu& menu = *parts_->playMenu;
    acceptTouchesOnMenu(menu);

    parts_->play = create<PlayButton>(PlayButton::Kind::Public, [this] { playButtonSelector(); });
    put(menu, parts_->play, middleAt(kPlayRow));
    parts_->party = create<PlayButton>(PlayButton::Kind::Party, [this] { partyModeButtonSelector(); });
    // The buttons are placed from top to bottom, each relative to the one before: party below
    // play, and the tournament button below party.
    putBelow(*parts_->play, parts_->party, kGap);

    // The button that opens the rewards strip. Hidden so far, but kept for later features.
    const auto freeRewards = makeButton(Sprite::fromFile("yq_tournament_freebtn.png"),
                                        [this] { parts_->rewards->freeRewardsButtonSelector(); });
    put(menu, freeRewards, {visibleSize().width / 2, parts_->topStrip->y() - freeRewards->height() / 2});
    freeRewards->setVisible(false);

    parts_->tournament = create<TournamentButton>(Vec2{parts_->party->x(), parts_->party->bounds().y - kGap});
    menu.addChild(parts_->tournament);
}

// The nodes stay on the layer, so isBuilt() remains true while isShown() becomes false.
void SelectionPage::hide() {
    if (!parts_) return;
    parts_->rewards->putAway();
    for (const auto& node : parts_->onLayer()) node->setVisible(false);
}

void SelectionPage::showAgain() {
    if (!parts_) return;
    for (const auto& node : parts_->onLayer()) node->setVisible(true);
    // Hiding the page changed the flag of the menu, not that of this button. The button's own flag
    // therefore still tells whether it was on offer before.
    if (parts_->headToHead->isVisible()) parts_->headToHead->startCycle();
    PromoButton::reportReturn();
    // The configuration can have changed while the page was hidden, so the relearning button and
    // the energy costs are read again.
    updateRelearningButton();
    refreshFromGameConfig();
}

// The play menu can stand for the whole page, because hide() and showAgain() switch all nodes on
// the layer together.
bool SelectionPage::isShown() const { return parts_ && parts_->playMenu->isVisible(); }

void SelectionPage::takeDown() {
    // Moving the parts out first makes `parts_` null during the removal, so a call that comes in
    // meanwhile finds no page. `old` keeps the nodes alive until the loop is done. Without a page,
    // nothing happens.
    if (const auto old = std::move(parts_)) {
        for (const auto& node : old->onLayer()) node->removeFromParent();
    }
}

void SelectionPage::playButtonSelector() {
    if (!controller().navigation().requireOnline()) return;
    playEffect("sounds/YQ_SD_PlayButton_Tap_v3.mp3");
    // The energy store opens only if the energy is too low and the seat is certain. With an
    // uncertain seat, the animation starts whatever the energy.
    if (controller().wallet().hasEnergyForPublic() || !controller().table().seat().isCertain) {
        animateEnergyForPlay();
    } else {
        controller().store().setEnergyStoreSource("low energy popup");
        controller().store().getIAPListForEnergy();
    }
    // Logged for both outcomes, but not for a tap that fails the online check.
    controller().analytics().logAnalyticsEvent("Playnow_Mode");
}

void SelectionPage::animateEnergyForPlay() {
    // The flight goes from the energy icon in the top bar to the one on the play button. Both
    // positions are read at the time of the tap.
    energyFlight_.animateEnergy(parts_->topBar->energyIconPos(), parts_->play->iconInWorld());
}

void SelectionPage::partyModeButtonSelector() {
    if (!controller().navigation().requireOnline()) return;
    askNewGuestForName();
    playEffect("sounds/YQ_SD_Party_PlayButton_Tap_v4.mp3");
    controller().analytics().logAnalyticsEvent("Party_Mode");
    controller().party().joinPartyDialog();
    controller().panels().removeAllLayerPtrs();
    // Keeps the friends' pictures from changing while the player is busy with the party.
    // showAgain() starts them again.
    stopHTHButtonsAvatars();
}

void SelectionPage::showFBButton(bool loggedIn) {
    if (!parts_) return;
    showLoginLook(loggedIn);
    // Challenges need a Facebook login. After another kind of login, only the login button and the
    // top bar change.
    if (loggedIn && !controller().me().isLoggedInViaFacebook()) return;
    // Makes the button invisible first, so that it appears only if the call below leads to
    // AnimateHTHButton(true).
    parts_->headToHead->setScale(0);
    controller().friends().animateHTHBUtton();
    if (!loggedIn) parts_->headToHead->stopCycle();
}

// Needs an existing page. A logged-in player sees neither the login button nor the energy offer in
// the top bar.
void SelectionPage::showLoginLook(bool loggedIn) {
    parts_->login->setNormalPicture(makeSprite(loggedIn ? "yq_ui_logged_in.png" : "loginbtn.png"));
    parts_->login->setVisible(!loggedIn);
    parts_->topBar->showEnergyOffer(!loggedIn);
}

void SelectionPage::updateChips() {
    if (parts_) parts_->topBar->updateChips();
}

void SelectionPage::refreshFromGameConfig() {
    if (!parts_) return;
    parts_->play->refreshFromGameConfig();
    parts_->party->refreshFromGameConfig();
}

void SelectionPage::deselectMenuItems(int tag, bool pressed) {
    if (parts_) parts_->bottomRow->deselectMenuItems(tag, pressed);
}

void SelectionPage::showAlertExcalmation(bool shown) {
    if (parts_) parts_->bottomRow->showAlertExcalmation(shown);
}

void SelectionPage::configureRewardsButtons(bool video, bool freeEnergy) {
    if (parts_) parts_->rewards->configureRewardsButtons(video, freeEnergy);
}

void SelectionPage::enableRewardedVideoButton() {
    if (parts_) parts_->rewards->enableRewardedVideoButton();
}

void SelectionPage::updateTournamentButton() {
    if (parts_) parts_->tournament->updateTournamentButton();
}

void SelectionPage::updateTournamentPromoButton() {
    if (!parts_) return;
    parts_->promo->updateTournamentPromoButton();
    // Comes after the update, because the arrangement depends on which buttons are visible now.
    arrangeLeftButtons();
}

void SelectionPage::updateRelearningButton() {
    if (!parts_) return;
    offer(*parts_->relearning, config().showRelearningButton);
    arrangeLeftButtons();
}

void SelectionPage::AnimateHTHButton(bool show) {
    if (parts_) parts_->headToHead->AnimateHTHButton(show);
}

// `true` makes the button tappable, for instance after a tap has disabled it.
void SelectionPage::disableEnableHTHButton(bool enabled) {
    if (parts_) parts_->headToHead->setEnabled(enabled);
}

void SelectionPage::stopHTHButtonsAvatars() {
    if (parts_) parts_->headToHead->stopCycle();
}

}  // namespace lobby
