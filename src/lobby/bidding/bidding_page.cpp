#include "lobby/bidding/bidding_page.h"

#include <algorithm>
#include <cmath>

#include "controller/base/current_screen.h"
#include "controller/base/own_player.h"
#include "controller/economy/store.h"
#include "controller/economy/wallet.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/questions.h"
#include "controller/screens/main_layer_z.h"
#include "lobby/bidding/bid_countdown.h"
#include "lobby/bidding/category_list.h"
#include "lobby/bidding/pot_bar.h"
#include "lobby/bidding/ticket_cost.h"
#include "lobby/lobby_kit.h"
#include "platform/deployment_config.h"
#include "widgets/spare/tutorial_overlay.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kPotGap = 30;
constexpr float kPotRiseSeconds = 0.2f;
constexpr double kServerToleranceSeconds = 1;  // The server still accepts bids that arrive this late.
constexpr double kMaxCountdownReductionSeconds = 5;

// Returns when the countdown must end, so that the bids reach the server in time. On a slow connection, this is before
// the end of the bidding: the categories have arrived late, so `biddingEndTimeSeconds` is late, too, and the bids also
// need time to reach the server. If too little time is left, the countdown still runs for one second. The page then
// sends the bids that the player placed before returning to it, even if the page takes a moment to open.
std::int64_t countdownEndFor(std::int64_t biddingEndTimeSeconds) {
    const double excessDelay = controller().config().latestReplyDelaySeconds() - kServerToleranceSeconds;
    const double reduction = std::ceil(std::clamp(excessDelay, 0.0, kMaxCountdownReductionSeconds));
    return std::max(biddingEndTimeSeconds - static_cast<std::int64_t>(reduction),
                    std::min(biddingEndTimeSeconds, monotonicSeconds() + 1));
}

std::int64_t bidUnit() { return currentGame()->bidding().bidValue; }

void askToBuyCoins() {
    const auto onAnswer = [](bool wanted) {
        if (!wanted) return;
        controller().store().setCoinStoreSource("low chips Popup");
        controller().store().getIAPListForChips();
    };
    controller().dialogs().askForConfirmation(POPUP_TYPE::BuyCoins, "You are running out of coins. Get more coins",
                                              "Yes", "No", onAnswer, controller().table().makeSameTableCheck());
}

}  // namespace

BiddingPage::BiddingPage(Node& layer) : layer_(layer) {}
BiddingPage::~BiddingPage() = default;

void BiddingPage::startBidding(CategoryBids categories, std::int64_t biddingEndTimeSeconds) {
    bids_ = std::move(categories);
    tableId_ = controller().table().currentTableId();
    biddingEndTimeSeconds_ = biddingEndTimeSeconds;
    countdownEndSeconds_ = countdownEndFor(biddingEndTimeSeconds);
    isBiddingOpen_ = true;
    deductBidsFromBalance();

    discard(potBar_);
    if (categoryList_) categoryList_->reload();
    if (countdown_) countdown_->resyncBiddingProgressTimer(countdownEndSeconds_);
}

void BiddingPage::resumeBidding(CategoryBids categories, std::int64_t biddingEndTimeSeconds) {
    const bool isSameBidding =
        controller().table().isCurrentTable(tableId_) && monotonicSeconds() <= biddingEndTimeSeconds_;
    if (isSameBidding) categories.copyBidsFrom(bids_);
    startBidding(std::move(categories), biddingEndTimeSeconds);
}

void BiddingPage::setChosenCategories(CategoryBids chosenCategories) {
    resetBidding();
    bids_ = std::move(chosenCategories);
}

void BiddingPage::showBidding() {
    if (categoryList_) {
        categoryList_->setVisible(true);
        return categoryList_->reload();
    }
    addCoinBalancePanel();
    categoryList_ = create<CategoryList>(
        bids_, [this](CategoryRow& row) { tableCellTouched(row); },
        [this](CategoryRow& row) { substractBidSelector(row); });
    layer_.addChild(categoryList_, z::kPage);
    countdown_ = put(layer_, create<BidCountdown>([this] { sendBids(); }), {}, z::kPage);
    countdown_->resyncBiddingProgressTimer(countdownEndSeconds_);
}

void BiddingPage::addCoinBalancePanel() {
    coinBalancePanel_ = makeSprite("yq_ui_bidding_amount.png");
    const float middle = coinBalancePanel_->height() / 2;
    put(layer_, coinBalancePanel_, {visibleSize().width / 2, roadLayerHeight + roadYelloLayerHeight + middle},
        z::kPage);
    const auto coin = makeSprite("coins.png");
    put(*coinBalancePanel_, coin, {coin->width() / 2 + 8, middle + 3})->setScale(0.8f);
    coinBalanceLabel_ = makeLabel("", fonts::kMedium, 35, colors::black);
    put(*coinBalancePanel_, coinBalanceLabel_, {coinBalancePanel_->width() / 2 + 15, middle + 3});
    updateChips();
}

void BiddingPage::updateChips() {
    if (!coinBalancePanel_) return;
    coinBalanceLabel_->setString(controller().wallet().getMoneyInFormat());
    shrinkToWidth(*coinBalanceLabel_, 0.65f * coinBalancePanel_->width());
}

void BiddingPage::hide() {
    if (categoryList_) categoryList_->setVisible(false);
    discard(potBar_);
}

void BiddingPage::resetBidding() {
    discard(countdown_);
    discard(categoryList_);
    discard(potBar_);
    discard(coinBalancePanel_);
    countdownEndSeconds_ = 0;
    isBiddingOpen_ = false;
    controller().wallet().cancelPendingChange(change_cause::kBids);
    if (!controller().me().isLoggedIn()) return;
    bids_ = {};
    biddingEndTimeSeconds_ = 0;
}

// Returns whether a bid would still be sent to the server. Otherwise the bid must not cost the player any coins.
bool BiddingPage::canBid() const {
    return isBiddingOpen_ && monotonicSeconds() <= countdownEndSeconds_ && currentGame() &&
           controller().screen().getGlobalState() == YarvelGlobalState::Bidding;
}

void BiddingPage::tableCellTouched(CategoryRow& row) {
    if (!canBid()) return;
    if (controller().wallet().getMoneyInInt() - ownTicketCost(*currentGame()) < bidUnit()) return askToBuyCoins();

    playEffect("sounds/YQ_SD_UI_CategorySelection_ButtonTap_v3.mp3");
    row.flash();
    if (!bids_.bidOnCategoryAt(row.index(), bidUnit())) return;
    row.showBid(bids_.getCategoryBidFor(row.index()));
    deductBidsFromBalance();
}

void BiddingPage::substractBidSelector(CategoryRow& row) {
    playTapSound();
    if (!canBid() || !bids_.subtractBid(row.index(), bidUnit())) return;
    playEffect("sounds/YQ_SD_UI_CategorySelection_Erase_v3.mp3");
    row.showBid(bids_.getCategoryBidFor(row.index()));
    row.animateUndo();
    deductBidsFromBalance();
}

void BiddingPage::deductBidsFromBalance() {
    controller().wallet().addPendingMoney(change_cause::kBids, -bids_.totalBid());
}

void BiddingPage::sendBids() {
    if (std::exchange(isBiddingOpen_, false)) controller().questions().sendBid(bids_.getBidToCategoryVector(), true);
}

void BiddingPage::updateWithFinalCategories(const std::vector<YarvelCategoryBids>& finalCategories, std::int64_t pot) {
    const PotBar::CoinAmounts amounts{pot, ownTicketCost(*currentGame()), bids_.totalBid()};
    isBiddingOpen_ = false;
    if (!categoryList_) return;

    countdown_->hideBiddingTimer();
    bids_.applyFinalCategories(finalCategories);
    discard(potBar_);
    potBar_ = put(layer_, create<PotBar>(CategoryList::categoriesWidth(), amounts), {}, z::kPot);
    categoryList_->animateCells(finalCategories, [this] { onCategoryRowRemoved(); });
    showPotIfItFits();
}

void BiddingPage::onCategoryRowRemoved() {
    if (!potBar_) return;
    showPotIfItFits();
    if (categoryList_->hasOnlyFinalCategories()) markFinalCategories();
}

// Shows the pot as soon as it fits between the list and the player's coins, or when no more rows will be removed.
void BiddingPage::showPotIfItFits() {
    const bool hasRoom = categoryList_->bottomEdge() - coinBalancePanel_->bounds().top() >= potBar_->barHeight();
    if (potBar_->isVisible() || (!hasRoom && categoryList_->isCollapsingRows())) return;
    potBar_->setPosition(potPosition(0));
    potBar_->popIn();
}

// Returns the position of the pot: `gapBelowList` below the last row, but never over the player's coins.
Vec2 BiddingPage::potPosition(float gapBelowList) const {
    const float bottom =
        std::max(categoryList_->bottomEdge() - gapBelowList - potBar_->barHeight(), coinBalancePanel_->bounds().top());
    return {visibleSize().width / 2, bottom + potBar_->barHeight() / 2};
}

// Moves the pot to its place below the remaining rows. Then marks these rows one by one, while their coins fly into the
// pot.
void BiddingPage::markFinalCategories() {
    const Vec2 place = potPosition(kPotGap);
    const CategoryRow::CoinTarget target{place, [pot = potBar_] { pot->shake(); }};
    const auto slideCostBarDown = [pot = potBar_] { pot->slideCostBarDown(); };
    const auto mark = [=, this] { categoryList_->animateSelectedCells(0, target, slideCostBarDown); };
    categoryList_->run(sequence(wait(kPotRiseSeconds), call(mark)));
    potBar_->run(easeOut(moveTo(kPotRiseSeconds, place), 2));
}

void BiddingPage::closeTutorial() {
    if (biddingTutorial_ && !biddingTutorial_->awaitingButton()) settings().setBool(keys::kBiddingTutorialSeen, true);
    discard(biddingTutorial_);
}

void BiddingPage::showBiddingTutorial() {
    if (settings().getBool(keys::kBiddingTutorialSeen) || (biddingTutorial_ && biddingTutorial_->parent())) return;
    biddingTutorial_ = TutorialOverlay::createTutorialLayer();
    biddingTutorial_->setTutHelper(std::vector{quobi::deploymentConfig().text("pages", "bidding_tutorial")});
    biddingTutorial_->setBtnImgs("tut_gotit.png", "tut_skipall.png");
    layer_.addChild(biddingTutorial_, main_layer_z::kTutorial);
}

void BiddingPage::showOrHideMainPlayerMoneyBg(bool shown) {
    if (coinBalancePanel_) coinBalancePanel_->setVisible(shown);
}

}  // namespace lobby
