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

// The third page: the player lays coins on categories, and sees which ones the table has chosen. Each tap changes the
// coins that are shown at once; the server hears of all bids together, in the last second.
class BiddingPage {
public:
    explicit BiddingPage(engine::Node& layer);
    ~BiddingPage();

    // In place of the offer before it, and its bids in place of the old ones.
    void takeOffer(CategoryBids offer, std::int64_t biddingEndTime);
    // The table describes its offer anew, after a cut line perhaps. Bids that were made in the same bidding stay.
    void resumeOffer(CategoryBids offer, std::int64_t biddingEndTime);

    // For somebody who comes too late to bid.
    void takeClosedOffer(CategoryBids chosen);
    void updateWithFinalCategories(const std::vector<YarvelCategoryBids>& finals, std::int64_t pot);

    // Builds what is missing.
    void showBidding();
    bool isBuilt() const { return static_cast<bool>(categoryTable_); }
    void hide();
    // Removes the page and forgets its offer.
    void resetBidding();
    void updateChips();

    void closeTutorial();

private:
    void addCoinHolder();
    bool takesBids() const;
    void tableCellTouched(CategoryRow& row);
    void substractBidSelector(CategoryRow& row);
    void payBids();
    void sendBids();
    void rowIsGone();
    void showPotOnceItHasRoom();
    void markFinalCategories();
    engine::Vec2 potPlace(float gap) const;

    engine::Node& layer_;
    CategoryBids bids_;
    std::string tableId_;              // whose offer it is
    std::int64_t biddingEndTime_ = 0;  // in seconds of talk_base::Time
    bool isOpen_ = false;              // until the bids are sent, or the table has chosen

    engine::Ref<BidCountdown> countdown_;
    engine::Ref<CategoryList> categoryTable_;
    engine::Ref<PotBar> pot_;
    engine::Ref<engine::Node> coinHolder_;
    engine::Ref<QuobiLabel> coinLabel_;
    engine::Ref<TutorialOverlay> biddingTutorial_;

public:  // Spare: nothing calls these.
    // Unless the player has seen it.
    void showBiddingTutorial();
    void showOrHideMainPlayerMoneyBg(bool shown);
};

}  // namespace lobby
