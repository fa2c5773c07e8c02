/*
 * Builds and runs the page on which the player picks a game. showGameSelection creates the nodes
 * and brings them up to date, hide and showAgain only switch their visibility, and removeNodes
 * ends the page. The nodes are held in one PageNodes object; pageNodes_ is null while no page is
 * built, and the update methods test it before they touch a button. A tap on the play button
 * passes a connection check and starts the energy animation, which requests the seat when its last
 * bolt lands. The party button leads to the party dialog instead.
 */
#include "lobby/selection/game_selection_page.h"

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
#include "controller/overlays/panels.h"
#include "controller/overlays/pop_up_queue.h"
#include "controller/play/party.h"
#include "controller/social/friends.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/bottom_menu.h"
#include "lobby/selection/head_to_head_button.h"
#include "lobby/selection/play_button.h"
#include "lobby/selection/promo_button.h"
#include "lobby/selection/rewards_strip.h"
#include "lobby/selection/top_bar.h"
#include "lobby/selection/tournament_button.h"

using namespace engine;

namespace lobby {
namespace {

// Vertical positions, as fractions of the height.
constexpr float kTitleRow = 0.77f;
// Used through centeredAt, which leaves out the notch: with a height of 1000 and an inset of 50,
// the play button is at 0.62 * 950 = 589.
constexpr float kPlayRow = 0.62f;
constexpr float kTabRow = 0.2f;

// Vertical distance between the play button, the party button and the tournament button.
constexpr float kGap = 15;

// Returns a horizontally centered point. `share` is a fraction of the height below the notch.
Vec2 centeredAt(float share) { return {visibleSize().width / 2, share * (visibleSize().height - safeAreaTopInset())}; }

// Height for the buttons beside the title. It is a fraction of the full height, without the inset
// that centeredAt subtracts.
float titleY() { return kTitleRow * visibleSize().height; }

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
    if (controller().navigation().checkOnlineOrShowRetryDialog())
        controller().store().askForRelearningData(false, false);
}

}  // namespace

// Owns the references to everything on the page. The members start out null and are filled step by
// step by showGameSelection.
struct GameSelectionPage::PageNodes {
    // Direct children of the lobby's layer.
    Ref<Node> topStrip;
    Ref<Menu> topMenu;
    Ref<Node> title;
    Ref<Menu> playMenu;
    Ref<BottomMenu> bottomMenu;
    Ref<RewardsStrip> rewards;

    // The top bar and the four buttons after it are placed in topMenu, so hiding or removing that
    // menu takes them along. The bar is optional because it can only be constructed once the menu
    // exists.
    std::optional<TopBar> topBar;
    Ref<MenuItem> login;
    Ref<PromoButton> promo;
    Ref<HeadToHeadButton> headToHead;
    Ref<MenuItem> relearning;

    Ref<PlayButton> play;
    Ref<PlayButton> party;
    Ref<TournamentButton> tournament;

    // The roots that hide, showAgain and removeNodes work through. A new direct child of the layer
    // must be added here, or it would stay on the screen when the page goes.
    std::array<Ref<Node>, 6> onLayer() const { return {topStrip, topMenu, title, playMenu, bottomMenu, rewards}; }
};

void GameSelectionPage::askNewGuestForName() {
    // A player with a social login is not asked, nor is one for whom the flag is already set. This
    // method only reads the flag.
    if (settings().getBool(keys::kFirstTimeGuestUser) || controller().me().hasSocialLogin()) return;
    controller().popUpQueue().openWhenPlayerIsFree("name of a newcomer",
                                                   [] { controller().dialogs().showEditGuestNameDialog(); });
}

// Stores the layer but builds nothing. The page appears with the first call of showGameSelection.
GameSelectionPage::GameSelectionPage(Node& layer) : layer_(layer), energyAnimation_(layer) {}
// Defined here because destroying pageNodes_ needs the complete PageNodes type, which only this
// source file has.
GameSelectionPage::~GameSelectionPage() = default;

void GameSelectionPage::showGameSelection() {
    // Makes a repeated call replace the page instead of putting a second one on top of it.
    removeNodes();
    // From here on the null checks elsewhere pass, although most members are still empty. Anything
    // that uses a button must therefore come after the step that creates it.
    pageNodes_ = std::make_unique<PageNodes>();
    wasEverBuilt_ = true;
    const auto strip = TopBar::makeBackground();
    pageNodes_->topStrip =
        put(layer_, strip, {0, visibleSize().height - strip->height() - safeAreaTopInset()}, z::kTopStrip);
    addTopMenu();
    pageNodes_->title =
        put(layer_, makeSprite("yarvelgametitle.png"), centeredAt(kTitleRow) + Vec2{0, 12}, z::kSelection);
    pageNodes_->title->setScale(0.65f);
    // Needs topStrip from above, since the button for free rewards is positioned by it.
    addPlayMenu();
    pageNodes_->bottomMenu = put(layer_, create<BottomMenu>(), {}, z::kOnRoad);
    pageNodes_->rewards = create<RewardsStrip>();
    layer_.addChild(pageNodes_->rewards, z::kOverPage);

    showLoginState(controller().me().hasSocialLogin());
    controller().friends().animateHTHBUtton();
    // This call and the next both rearrange the left buttons, which reads promo and relearning, so
    // they must follow addTopMenu.
    updateRelearningButton();
    updateTournamentPromoButton();
    // Counted once per build. When the same page returns, showAgain reports a repeated impression
    // instead.
    pageNodes_->promo->reportFirstImpression();
    updateTournamentButton();
    pageNodes_->tournament->DownloadTournamentButtonImage(config().tournamentButtonImageUrl);
    playEffect("sounds/YQ_SD_Title_Entry_v3.mp3");
}

// The order of the buttons matters: where two of them overlap, the first one receives the touch.
void GameSelectionPage::addTopMenu() {
    const Size screen = visibleSize();
    pageNodes_->topMenu = put(layer_, create<Menu>(), {}, z::kSelection);
    Menu& menu = *pageNodes_->topMenu;
    acceptTouchesOnMenu(menu);

    const auto gear = makeButton("setting.png", settingsButtonSelector);
    // Half the gear's height is added because positions refer to centers. The gear's lower edge is
    // thus at a fifth of the screen's height.
    const float tabY = kTabRow * screen.height + gear->height() / 2;
    // The gear starts with its center on the left edge, half outside the screen. After a quarter
    // of a second it slides in by half its width and ends flush with the edge.
    put(menu, gear, {0, tabY})->run(sequence(wait(0.25f), moveBy(0.2f, {gear->width() / 2, 0})));
    pageNodes_->login = makeButton("loginbtn.png", facebookLoginButtonSelector);
    put(menu, pageNodes_->login, {screen.width - pageNodes_->login->width() / 2, tabY});

    pageNodes_->topBar.emplace(menu);

    pageNodes_->promo = create<PromoButton>();
    menu.addChild(pageNodes_->promo);
    pageNodes_->headToHead = create<HeadToHeadButton>();
    put(menu, pageNodes_->headToHead, {0.95f * screen.width - pageNodes_->headToHead->width() / 2, titleY()});
    pageNodes_->relearning = makeButton(Sprite::fromFile("yq_rl_icon.png"), relearningButtonSelector);
    put(menu, pageNodes_->relearning, {0.12f * screen.width, titleY()});
}

// Sets the y positions of the two buttons to the left of the title. If both are visible, the sponsor's button is above
// the relearning button.
void GameSelectionPage::arrangeLeftButtons() {
    // If titleY() is 770 and both are visible, the sponsor's button goes to 850 and the relearning
    // button to 744. A button that is alone stays at 770.
    const bool both = pageNodes_->promo->isVisible() && pageNodes_->relearning->isVisible();
    pageNodes_->promo->setY(titleY() + (both ? 80 : 0));
    pageNodes_->relearning->setY(titleY() - (both ? 26 : 0));
}

void GameSelectionPage::addPlayMenu() {
    pageNodes_->playMenu = put(layer_, create<Menu>(), {}, z::kSelection);
    Menu& menu = *pageNodes_->playMenu;
    acceptTouchesOnMenu(menu);

    pageNodes_->play = create<PlayButton>(PlayButton::GameKind::Public, [this] { playButtonSelector(); });
    put(menu, pageNodes_->play, centeredAt(kPlayRow));
    pageNodes_->party = create<PlayButton>(PlayButton::GameKind::Party, [this] { partyModeButtonSelector(); });
    // Placed relative to the play button, which must therefore have its position already.
    putBelow(*pageNodes_->play, pageNodes_->party, kGap);

    // The button that opens the rewards strip. Hidden so far, but kept for later features.
    const auto freeRewards = makeButton(Sprite::fromFile("yq_tournament_freebtn.png"),
                                        [this] { pageNodes_->rewards->freeRewardsButtonSelector(); });
    put(menu, freeRewards, {visibleSize().width / 2, pageNodes_->topStrip->y() - freeRewards->height() / 2});
    freeRewards->setVisible(false);

    pageNodes_->tournament =
        create<TournamentButton>(Vec2{pageNodes_->party->x(), pageNodes_->party->bounds().y - kGap});
    menu.addChild(pageNodes_->tournament);
}

// Keeps the nodes for showAgain. Only the roots are switched, so a child that was hidden for its
// own reasons is still hidden when the page returns.
void GameSelectionPage::hide() {
    if (!pageNodes_) return;
    pageNodes_->rewards->hideWithoutAnimation();
    for (const auto& node : pageNodes_->onLayer()) node->setVisible(false);
}

// Reuses the existing nodes, so the title sound is not played again. The configuration may have
// changed while the page was hidden, so the relearning button and both play buttons read it anew.
void GameSelectionPage::showAgain() {
    if (!pageNodes_) return;
    for (const auto& node : pageNodes_->onLayer()) node->setVisible(true);
    if (pageNodes_->headToHead->isVisible()) pageNodes_->headToHead->startFriendSlideshow();
    PromoButton::reportRepeatedImpression();
    updateRelearningButton();
    refreshFromGameConfig();
}

// The play menu can stand for the whole page, because hide and showAgain switch all the roots
// together.
bool GameSelectionPage::isShown() const { return pageNodes_ && pageNodes_->playMenu->isVisible(); }

void GameSelectionPage::removeNodes() {
    // The move empties pageNodes_ before the first node is removed. A call that arrives during the
    // removal finds no page, and a second removeNodes does nothing.
    if (const auto old = std::move(pageNodes_)) {
        for (const auto& node : old->onLayer()) node->removeFromParent();
    }
}

void GameSelectionPage::playButtonSelector() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    playEffect("sounds/YQ_SD_PlayButton_Tap_v3.mp3");
    if (controller().wallet().hasEnergyForPublicGame() || !controller().table().seatState().isSeatConfirmed) {
        animateEnergyForPlay();
    } else {
        controller().store().setEnergyStoreSource("low energy popup");
        controller().store().getIAPListForEnergy();
    }
    // Logged whether the tap led to the animation or to the energy store. A tap without a
    // connection has already returned and is not logged.
    controller().analytics().logAnalyticsEvent("Playnow_Mode");
}

// Sends the bolts from the energy icon in the top bar to the one on the play button. The sixth
// bolt starts after 5 * 0.15 = 0.75 seconds and flies for one second, so the seat is requested
// about 1.75 seconds after the tap.
void GameSelectionPage::animateEnergyForPlay() {
    energyAnimation_.animateEnergy(pageNodes_->topBar->energyIconWorldPosition(),
                                   pageNodes_->play->energyIconWorldPosition());
}

void GameSelectionPage::partyModeButtonSelector() {
    if (!controller().navigation().checkOnlineOrShowRetryDialog()) return;
    // Only queues the question for the name, so the party dialog below does not wait for an
    // answer.
    askNewGuestForName();
    playEffect("sounds/YQ_SD_Party_PlayButton_Tap_v4.mp3");
    controller().analytics().logAnalyticsEvent("Party_Mode");
    controller().party().joinPartyDialog();
    controller().panels().removeAllLayerPtrs();
    // Tests for the page itself, so it also works if one of the calls above has removed the page.
    stopFriendSlideshow();
}

void GameSelectionPage::showFBButton(bool loggedIn) {
    if (!pageNodes_) return;
    showLoginState(loggedIn);
    // After a login by other means than Facebook, only the login button and its reward change. The
    // head-to-head button is left alone.
    if (loggedIn && !controller().me().isLoggedInViaFacebook()) return;
    // The button is shrunk to nothing before the friends controller is asked to animate it. After
    // a logout, its slideshow is stopped as well.
    pageNodes_->headToHead->setScale(0);
    controller().friends().animateHTHBUtton();
    if (!loggedIn) pageNodes_->headToHead->stopFriendSlideshow();
}

// Switches the login button and the login reward together, so the reward is offered only while the
// button is visible. Both callers make sure that the page exists.
void GameSelectionPage::showLoginState(bool loggedIn) {
    pageNodes_->login->setNormalPicture(makeSprite(loggedIn ? "yq_ui_logged_in.png" : "loginbtn.png"));
    pageNodes_->login->setVisible(!loggedIn);
    pageNodes_->topBar->setLoginRewardVisible(!loggedIn);
}

void GameSelectionPage::updateChips() {
    if (pageNodes_) pageNodes_->topBar->updateChips();
}

void GameSelectionPage::refreshFromGameConfig() {
    if (!pageNodes_) return;
    pageNodes_->play->refreshFromGameConfig();
    pageNodes_->party->refreshFromGameConfig();
}

void GameSelectionPage::deselectMenuItems(int tag, bool pressed) {
    if (pageNodes_) pageNodes_->bottomMenu->deselectMenuItems(tag, pressed);
}

void GameSelectionPage::showAlertExcalmation(bool shown) {
    // Without a page the call is dropped, but nothing is lost: a new BottomMenu reads from the
    // controller whether all alerts have been seen.
    if (pageNodes_) pageNodes_->bottomMenu->showAlertExcalmation(shown);
}

void GameSelectionPage::configureRewardsButtons(bool video, bool freeEnergy) {
    if (pageNodes_) pageNodes_->rewards->configureRewardsButtons(video, freeEnergy);
}

void GameSelectionPage::enableRewardedVideoButton() {
    if (pageNodes_) pageNodes_->rewards->enableRewardedVideoButton();
}

void GameSelectionPage::updateTournamentButton() {
    if (pageNodes_) pageNodes_->tournament->updateTournamentButton();
}

void GameSelectionPage::updateTournamentPromoButton() {
    if (!pageNodes_) return;
    pageNodes_->promo->updateTournamentPromoButton();
    // The positions depend on which of the two left buttons are visible, so they are set again
    // after each update of either one.
    arrangeLeftButtons();
}

void GameSelectionPage::updateRelearningButton() {
    if (!pageNodes_) return;
    setAvailable(*pageNodes_->relearning, config().showRelearningButton);
    arrangeLeftButtons();
}

void GameSelectionPage::AnimateHTHButton(bool show) {
    if (pageNodes_) pageNodes_->headToHead->AnimateHTHButton(show);
}

void GameSelectionPage::disableEnableHTHButton(bool enabled) {
    if (pageNodes_) pageNodes_->headToHead->setEnabled(enabled);
}

void GameSelectionPage::stopFriendSlideshow() {
    if (pageNodes_) pageNodes_->headToHead->stopFriendSlideshow();
}

}  // namespace lobby
