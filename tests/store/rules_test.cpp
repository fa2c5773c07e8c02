/*
 * Tests the calculations behind the stores without a screen, a server or a phone. Small product
 * records go through selection, filtering and lookup, and product titles are turned into texts and
 * heap numbers. The countdown functions get plain numbers, so the results do not depend on the
 * clock.
 */
#include <gmock/gmock.h>

#include "store/rules/countdowns.h"
#include "store/rules/store_products.h"
#include "widgets/panels/product_list.h"
#include "widgets/readouts/energy_bar.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> productIdsOf(const std::vector<ProductInfoStruct>& products) {
    std::vector<std::string> ids;
    for (const ProductInfoStruct& product : products) ids.push_back(product.productId);
    return ids;
}

TEST(StoreProducts, ContainOnlyListedProductsOfTheSelectedKind) {
    // The product "Energy" belongs to each of the three kinds. "power_9" matches the power-ups,
    // but it is not listed and must be left out.
    const ProductAndOfferInfoStruct record{.products = {{.productId = "chips_100", .isBestBuy = true},
                                                        {.productId = "full_energy_pack"},
                                                        {.productId = "power_5"},
                                                        {.productId = "power_9", .isListed = false},
                                                        {.productId = "Energy", .isBestBuy = true}}};
    // Two best buys match here. The first becomes the featured product and leaves the rows, while
    // "Energy" remains a row.
    const StoreProducts coins = selectProducts(ProductKind::Coins, record);
    ASSERT_TRUE(coins.featuredProduct());
    EXPECT_EQ(coins.featuredProduct()->productId, "chips_100");
    EXPECT_THAT(productIdsOf(coins.rows()), ElementsAre("Energy"));

    // Only the first matching product can be featured. A best buy at a later position stays in the list.
    EXPECT_THAT(productIdsOf(selectProducts(ProductKind::Energy, record).rows()),
                ElementsAre("full_energy_pack", "Energy"));
    EXPECT_THAT(productIdsOf(selectProducts(ProductKind::PowerUps, record).rows()), ElementsAre("power_5", "Energy"));

    EXPECT_FALSE(selectProducts(ProductKind::Coins, {}).featuredProduct());
    EXPECT_THAT(selectProducts(ProductKind::Coins, {}).rows(), IsEmpty());
}

TEST(StoreProducts, FilterListRemovesIncompleteProducts) {
    // The values are the id, the description, the price and the title. The featured product stays
    // although it has nothing but an id. "bare" and "unpriced" are removed because a row needs a
    // price.
    StoreProducts store{
        .products = {{"featured"}, {"bare"}, {"whole", "About", "$1", "Title"}, {"unpriced", "About", "", "Title"}},
        .hasFeaturedProduct = true};
    store.filterList();
    EXPECT_THAT(productIdsOf(store.products), ElementsAre("featured", "whole"));
}

TEST(OfferedProducts, KeepTheOrderOfTheProductList) {
    // The ids are asked for in another order and "b" twice. The result follows the record, repeats
    // "b", includes it although it is not listed, and skips the unknown id.
    const ProductAndOfferInfoStruct record{.products = {{"a"}, {.productId = "b", .isListed = false}, {"c"}}};
    EXPECT_THAT(productIdsOf(findProducts({"b", "unknown", "a", "b"}, record)), ElementsAre("a", "b", "b"));
}

TEST(CoinPacks, SplitTheTitleIntoAmountAndUnitAtTheFirstSpace) {
    // The row shows amount and unit apart, with the unit in capitals and cut off before a bracket.
    // The banner drops the English word "coins" after an amount: "50 gold coins" becomes "50 GOLD
    // ". A title without an amount serves as both parts.
    const struct {
        const char* title;
        CoinPackTexts row;
        const char* banner;
    } cases[] = {
        {"5000 Coins (Yarvel Quiz)", {"5000", "COINS "}, "5000 "},
        {"50 gold coins", {"50", "GOLD COINS"}, "50 GOLD "},
        {"500 Münzen(Yarvel Quiz)", {"500", "MÜNZEN"}, "500 MÜNZEN"},
        {"Coins", {"Coins", "COINS"}, "COINS"},
        {" chest", {" chest", "CHEST"}, " CHEST"},
        {"", {"", ""}, ""},
    };
    for (const auto& [title, row, banner] : cases) {
        EXPECT_EQ(splitCoinPackTitle(title), row) << title;
        EXPECT_EQ(featuredCoinsText(title), banner) << title;
    }
}

TEST(CoinPacks, ShowLargerHeapsForLargerAmounts) {
    // The point and the comma both separate thousands here. Read as a decimal number, "10.000"
    // would be the smallest pack and get the smallest heap. The smallest pack gets heap 1, the
    // largest heap 5, and the middle one heap 3.
    const StoreProducts store{
        .products = {{.title = "10.000 Münzen"}, {.title = "500 Coins"}, {.title = "2,000 Coins"}}};
    std::vector<int> heaps;
    for (const ProductInfoStruct& pack : store.products) heaps.push_back(coinHeapNumber(pack, store, 5));
    EXPECT_THAT(heaps, ElementsAre(5, 1, 3));
}

TEST(EnergyCountdown, ShowsDaysHoursAndMinutesOnlyWhenNeeded) {
    // Smaller units stay once a larger one is needed, even at zero. For example, 3725 = 3600 + 2 *
    // 60 + 5, and 90061 is one of each unit. Days are the largest unit, so a year stays at 365 D.
    const std::pair<std::int64_t, const char*> cases[] = {
        {1, "1 Seconds"},           {59, "59 Seconds"},
        {60, "1 Min 0 Sec"},        {3600, "1 H 0 M 0 S"},
        {3725, "1 H 2 M 5 S"},      {86400, "1 D 0 H 0 M 0 S"},
        {90061, "1 D 1 H 1 M 1 S"}, {365 * 86400, "365 D 0 H 0 M 0 S"},
    };
    for (const auto& [seconds, text] : cases) EXPECT_EQ(formatRefillTime(seconds), text);
}

TEST(EnergyCountdown, ShowsAMessageWhenEnergyIsFullOrDue) {
    // The message is empty while a countdown can be shown. Full or unlimited energy takes
    // precedence over the remaining seconds, even when the energy is 0.
    EXPECT_EQ(refillMessage(1, {.energy = 9, .capacity = 10}), "");
    EXPECT_EQ(refillMessage(0, {.energy = 9, .capacity = 10}), "Your Energy Is Coming Soon");
    EXPECT_EQ(refillMessage(1, {.energy = 10, .capacity = 10}), "YOUR ENERGY IS FULL !!");
    EXPECT_EQ(refillMessage(60, {.energy = 0, .capacity = 10, .isUnlimited = true}), "YOUR ENERGY IS FULL !!");
}

TEST(DailyBonusReminder, CountsDownToMidnight) {
    // 24:00 minus 13:20 leaves 10:40. Midnight itself counts as the start of a full day and gives
    // 24:00, not 00:00.
    const std::tuple<int, int, std::string> cases[] = {
        {13, 20, "10:40"}, {13, 0, "11:00"}, {0, 0, "24:00"}, {23, 59, "00:01"}};
    for (const auto& [hour, minute, left] : cases) {
        EXPECT_EQ(dailyRewardReminder(hour, minute), "Return in " + left + " Hours to claim your Daily Reward!");
    }
}

}  // namespace
