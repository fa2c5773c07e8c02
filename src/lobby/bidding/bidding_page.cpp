#include "lobby/bidding/bidding_page.h"

#include <algorithm>

#include "controller/base/current_screen.h"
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
#include "platform/deployment.h"
#include "widgets/spare/tutorial_overlay.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kPotGap = 30;
constexpr float kPotRiseSeconds = 0.2f;

std::int64_t bidUnit() { return currentGame()->bidding().bidValue; }

void offerCoins() {
    const auto onAnswer = [](bool wanted) {
        if (!wanted) return;
        controller().store().setCoinStoreSource("low chips Popup");
        controller().store().getIAPListForChips();
    };
    controller().dialogs().confirm(POPUP_TYPE::BuyCoins, "You are running out of coins. Get more coins", "Yes", "No",
                                   onAnswer, controller().table().presence());
}

}  // namespace

BiddingPage::BiddingPage(Node& layer) : layer_(layer) {}
BiddingPage::~BiddingPage() = default;

void BiddingPage::takeOffer(CategoryBids offer, std::int64_t biddingEndTime) {
    bids_ = std::move(offer);
    tableId_ = controller().table().currentTableId();
    biddingEndTime_ = biddingEndTime;
    isOpen_ = true;
    payBids();

    discard(pot_);
    if (categoryTable_) categoryTable_->reload();
    if (countdown_) countdown_->resyncBiddingProgressTimer(biddingEndTime_);
}

void BiddingPage::resumeOffer(CategoryBids offer, std::int64_t biddingEndTime) {
    const bool isSameBidding = controller().table().isCurrentTable(tableId_) && steadySeconds() <= biddingEndTime_;
    if (isSameBidding) offer.keepBidsOf(bids_);
    takeOffer(std::move(offer), biddingEndTime);
}

void BiddingPage::takeClosedOffer(CategoryBids chosen) {
    resetBidding();
    bids_ = std::move(chosen);
}

void BiddingPage::showBidding() {
    if (categoryTable_) {
        categoryTable_->setVisible(true);
        return categoryTable_->reload();
    }
    addCoinHolder();
    categoryTable_ = create<CategoryList>(
        bids_, [this](CategoryRow& row) { tableCellTouched(row); },
        [this](CategoryRow& row) { substractBidSelector(row); });
    layer_.addChild(categoryTable_, z::kPage);
    countdown_ = put(layer_, create<BidCountdown>([this] { sendBids(); }), {}, z::kPage);
    countdown_->resyncBiddingProgressTimer(biddingEndTime_);
}

void BiddingPage::addCoinHolder() {
    coinHolder_ = makeSprite("yq_ui_bidding_amount.png");
    const float middle = coinHolder_->height() / 2;
    put(layer_, coinHolder_, {visibleSize().width / 2, roadLayerHeight + roadYelloLayerHeight + middle}, z::kPage);
    const auto coin = makeSprite("coins.png");
    put(*coinHolder_, coin, {coin->width() / 2 + 8, middle + 3})->setScale(0.8f);
    coinLabel_ = makeLabel("", fonts::kMedium, 35, colors::black);
    put(*coinHolder_, coinLabel_, {coinHolder_->width() / 2 + 15, middle + 3});
    updateChips();
}

void BiddingPage::updateChips() {
    if (!coinHolder_) return;
    coinLabel_->setString(controller().wallet().getMoneyInFormat());
    shrinkToWidth(*coinLabel_, 0.65f * coinHolder_->width());
}

void BiddingPage::hide() {
    if (categoryTable_) categoryTable_->setVisible(false);
    discard(pot_);
}

void BiddingPage::resetBidding() {
    discard(countdown_);
    discard(categoryTable_);
    discard(pot_);
    discard(coinHolder_);
    bids_ = {};
    biddingEndTime_ = 0;
    isOpen_ = false;
    controller().wallet().withdraw(advance_cause::kBids);
}

// Returns whether a bid would still be sent to the server. Otherwise the bid must not cost the player any coins.
bool BiddingPage::takesBids() const {
    return isOpen_ && steadySeconds() <= biddingEndTime_ && currentGame() &&
           controller().screen().getGlobalState() == YarvelGlobalState::Bidding;
}

void BiddingPage::tableCellTouched(CategoryRow& row) {
    if (!takesBids()) return;
    if (controller().wallet().getMoneyInInt() - ownTicketCost(*currentGame()) < bidUnit()) return offerCoins();

    playEffect("sounds/YQ_SD_UI_CategorySelection_ButtonTap_v3.mp3");
    row.flash();
    if (!bids_.bidOnCategoryAt(row.index(), bidUnit())) return;
    row.showBid(bids_.getCategoryBidFor(row.index()));
    payBids();
}

void BiddingPage::substractBidSelector(CategoryRow& row) {
    playTapSound();
    if (!takesBids() || !bids_.substractBid(row.index(), bidUnit())) return;
    playEffect("sounds/YQ_SD_UI_CategorySelection_Erase_v3.mp3");
    row.showBid(bids_.getCategoryBidFor(row.index()));
    row.animateUndo();
    payBids();
}

void BiddingPage::payBids() { controller().wallet().advanceMoney(advance_cause::kBids, -bids_.totalBid()); }

void BiddingPage::sendBids() {
    if (std::exchange(isOpen_, false)) controller().questions().sendBid(bids_.getBidToCategoryVector(), true);
}

void BiddingPage::updateWithFinalCategories(const std::vector<YarvelCategoryBids>& finals, std::int64_t pot) {
    const PotBar::Amounts amounts{pot, ownTicketCost(*currentGame()), bids_.totalBid()};
    isOpen_ = false;
    if (!categoryTable_) return;

    countdown_->hideBiddingTimer();
    bids_.takeFinalCategories(finals);
    discard(pot_);
    pot_ = put(layer_, create<PotBar>(CategoryList::categoriesWidth(), amounts), {}, z::kPot);
    categoryTable_->animateCells(finals, [this] { rowIsGone(); });
    showPotOnceItHasRoom();
}

void BiddingPage::rowIsGone() {
    if (!pot_) return;
    showPotOnceItHasRoom();
    if (categoryTable_->areOnlyFinalsLeft()) markFinalCategories();
}

// Shows the pot as soon as it fits between the list and the player's coins. If the list is long, some rows must be
// removed first.
void BiddingPage::showPotOnceItHasRoom() {
    const bool hasRoom = categoryTable_->lowerEdge() - coinHolder_->bounds().top() >= pot_->barHeight();
    if (pot_->isVisible() || (!hasRoom && categoryTable_->isCollapsing())) return;
    pot_->setPosition(potPlace(0));
    pot_->popIn();
}

// Returns the position of the pot: `gapBelowList` below the last row, but never over the player's coins.
Vec2 BiddingPage::potPlace(float gap) const {
    const float bottom = std::max(categoryTable_->lowerEdge() - gap - pot_->barHeight(), coinHolder_->bounds().top());
    return {visibleSize().width / 2, bottom + pot_->barHeight() / 2};
}

// Moves the pot up to the remaining rows. Then their coins fly into the pot.
void BiddingPage::markFinalCategories() {
    const Vec2 place = potPlace(kPotGap);
    const CategoryRow::Pot target{place, [pot = pot_] { pot->shake(); }};
    const auto lowerDropBar = [pot = pot_] { pot->lowerDropBar(); };
    const auto mark = [=, this] { categoryTable_->animateSelectedCells(0, target, lowerDropBar); };
    categoryTable_->run(sequence(wait(kPotRiseSeconds), call(mark)));
    pot_->run(easeOut(moveTo(kPotRiseSeconds, place), 2));
}

void BiddingPage::closeTutorial() {
    if (biddingTutorial_ && !biddingTutorial_->awaitingButton()) settings().setBool(keys::kBiddingTutorialSeen, true);
    discard(biddingTutorial_);
}

void BiddingPage::showBiddingTutorial() {
    if (settings().getBool(keys::kBiddingTutorialSeen) || (biddingTutorial_ && biddingTutorial_->parent())) return;
    biddingTutorial_ = TutorialOverlay::createTutorialLayer();
    biddingTutorial_->setTutHelper(std::vector{quobi::deployment().text("pages", "bidding_tutorial")});
    biddingTutorial_->setBtnImgs("tut_gotit.png", "tut_skipall.png");
    layer_.addChild(biddingTutorial_, main_layer_z::kTutorial);
}

void BiddingPage::showOrHideMainPlayerMoneyBg(bool shown) {
    if (coinHolder_) coinHolder_->setVisible(shown);
}

}  // namespace lobby
