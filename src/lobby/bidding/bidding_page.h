#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "lobby/bidding/category_bids.h"
#include "widgets/kit.h"

class TutorialOverlay;

namespace lobby {

class BidCountdown;
class CategoryList;
class CategoryRow;
class PotBar;

// The third page of the lobby. The player bids coins on categories, and then sees which categories the table has
// chosen. Each bid changes the displayed coins immediately. All bids are sent to the server together, in the last
// second of the countdown.
class BiddingPage {
public:
    explicit BiddingPage(engine::Node& layer);
    ~BiddingPage();

    // Replaces the previous categories and bids.
    void startBidding(CategoryBids categories, std::int64_t biddingEndTimeSeconds);
    // Replaces the categories, for example after a lost connection. Keeps the player's bids if the same bidding is
    // still open.
    void resumeBidding(CategoryBids categories, std::int64_t biddingEndTimeSeconds);

    // Removes the page, and stores the chosen categories for the next call of showBidding(). Used if the player joins
    // or returns to the table after the end of the bidding.
    void setChosenCategories(CategoryBids chosenCategories);
    void updateWithFinalCategories(const std::vector<YarvelCategoryBids>& finalCategories, std::int64_t pot);

    // Shows the page, and creates its nodes if they are missing.
    void showBidding();
    bool isBuilt() const { return static_cast<bool>(categoryList_); }
    void hide();
    // Removes the page, its categories and the player's bids. While nobody is logged in, keeps the bids for
    // resumeBidding(), because the next login may return to the same bidding.
    void resetBidding();
    void updateChips();

    // Called at the end of the bidding. Has no effect so far, because nothing calls showBiddingTutorial().
    void closeTutorial();

private:
    void addCoinBalancePanel();
    bool canBid() const;
    void tableCellTouched(CategoryRow& row);
    void substractBidSelector(CategoryRow& row);
    void deductBidsFromBalance();
    void sendBids();
    void onCategoryRowRemoved();
    void showPotIfItFits();
    void markFinalCategories();
    engine::Vec2 potPosition(float gapBelowList) const;

    engine::Node& layer_;
    CategoryBids bids_;
    std::string tableId_;                     // the table that offers the categories
    std::int64_t biddingEndTimeSeconds_ = 0;  // as measured by monotonicSeconds()
    std::int64_t countdownEndSeconds_ = 0;    // earlier than the end of the bidding if the connection is slow
    // False as soon as the bids are sent, the table has chosen its categories or the page is reset.
    bool isBiddingOpen_ = false;

    engine::Ref<BidCountdown> countdown_;
    engine::Ref<CategoryList> categoryList_;
    engine::Ref<PotBar> potBar_;
    engine::Ref<engine::Node> coinBalancePanel_;
    engine::Ref<QuobiLabel> coinBalanceLabel_;
    engine::Ref<TutorialOverlay> biddingTutorial_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Shows the tutorial, unless the player has already seen it.
    void showBiddingTutorial();
    void showOrHideMainPlayerMoneyBg(bool shown);
};

}  // namespace lobby
