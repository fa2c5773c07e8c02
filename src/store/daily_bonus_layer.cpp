/*
 * Builds the calendar panel once, then fills it whenever a bonus arrives: the bonus is stored, and
 * the list view reads its row count and rows from that stored copy. The two coin buttons share the
 * space below according to whether the offer wall is available. Tapping a day closes the panel,
 * and the buy button leads on to the coin store.
 */
#include "store/daily_bonus_layer.h"

#include <ctime>

#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "store/parts/bonus_day_row.h"
#include "store/rules/countdowns.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr Size kBoxSize{BonusDayRow::kSize.width, 690};
constexpr float kHeaderHeight = 96;
constexpr int kDaysInView = 7;
constexpr float kButtonWidth = 0.45f * kBoxSize.width;
// Half a button plus 20 on either side of the center leaves a gap of 40 between the two buttons.
constexpr float kButtonOffset = kButtonWidth / 2 + 20;  // from the center of the screen

Ref<MenuItem> makeCoinsButton(std::string_view frame, const char* caption, Color ink,
                              std::function<void()> whenTapped) {
    const auto button = makeButton(makeNineSlice(frame, {kButtonWidth, 0}), std::move(whenTapped));
    putCaption(*button, makeLabel(caption, fonts::kBold, 21, ink));
    return button;
}

std::string makeReminderText() {
    const auto now = static_cast<std::time_t>(unixTime());
    std::tm local{};
    // Converts to the local time zone of the device, so the reminder is based on the player's own
    // clock.
    localtime_r(&now, &local);
    return dailyRewardReminder(local.tm_hour, local.tm_min);
}

}  // namespace

DailyBonusLayer::DailyBonusLayer()
    : SlidePanelOf({.motion = Motion::None, .playsShowSound = false, .playsHideSound = false, .dimOpacity = 200}) {
    addCalendar();
    addCoinButtons();
    const auto strip = put(*this, create<ColorLayer>(Color{201, 34, 44}, Size{width(), 43}));
    reminderLabel_ = putInCenter(*strip, makeLabel("", fonts::kBold, 25, colors::yellow));
}

void DailyBonusLayer::addCalendar() {
    const auto box = putInCenter(*this, makeNineSlice("db_bg.png", kBoxSize));
    setBox(box, box->y());
    // The view is exactly seven rows high, so a week fits without scrolling.
    dayList_ = put(*box, create<ListView>(this, Size{kBoxSize.width, kDaysInView * BonusDayRow::kSize.height}), {0, 7});
    dayList_->setDelegate(this);

    const auto header = put(*box, makeNineSlice("db_topheader.png", {kBoxSize.width, kHeaderHeight}), box->at(0.5f, 1));
    putInCenter(*header, makeSprite("db_flare.png"))->run(repeatForever(rotateBy(0.1f, 5)));
    putInCenter(*header, makeSprite("db_title.png"));
}

void DailyBonusLayer::addCoinButtons() {
    freeCoinsButton_ = makeCoinsButton("db_getmore.png", "Get Free Coins!!", {67, 86, 0}, freeChipsButtonSelector);
    putButton(*this, freeCoinsButton_, {width() / 2 - kButtonOffset, 2 * freeCoinsButton_->height()});
    buyCoinsButton_ =
        makeCoinsButton("db_buymore.png", "Buy More Coins!!", {102, 84, 0}, [this] { buyChipsButtonSelector(); });
    // The x of 0 is only provisional. The call of setTapJoyStatus below sets the real one, and
    // needs both buttons to exist.
    putButton(*this, buyCoinsButton_, {0, 2 * buyCoinsButton_->height()});
    setTapJoyStatus(false);
}

void DailyBonusLayer::setList(LoyaltyBonusStruct bonus) {
    // Must be stored before the reload, which asks for the row count and the amounts.
    dailyBonus_ = std::move(bonus);
    // With 7 days the list ignores touches, with 8 it can be scrolled. A tap on a row then arrives
    // in onRowTapped, which closes the panel.
    dayList_->setTouchable(dailyBonus_.dailyBonuses.size() > kDaysInView);
    dayList_->reload();
    reminderLabel_->setString(makeReminderText());
}

void DailyBonusLayer::setTapJoyStatus(bool offerWall) {
    freeCoinsButton_->setVisible(offerWall);
    freeCoinsButton_->setEnabled(offerWall);
    // Beside the free coins button if that is visible, otherwise alone in the middle.
    buyCoinsButton_->setX(width() / 2 + (offerWall ? kButtonOffset : 0));
}

void DailyBonusLayer::freeChipsButtonSelector() {
    controller().store().getChipsForFreePressed(roles::Store::kOfferWallForCoins);
}

void DailyBonusLayer::buyChipsButtonSelector() {
    // Both sources are set before the store is asked for its list. If no products are there yet,
    // this function leaves the panel open.
    controller().store().setProductStoreSource("Daily Bonus");
    controller().store().setCoinStoreSource("daily bonus");
    // Closes this panel as if the player had closed it. If the store closed it, PopUpQueue would open the daily bonus
    // again after the store.
    if (controller().store().hasProducts()) animateToShow(false);
    controller().store().getIAPListForChips();
}

void DailyBonusLayer::onShow(bool isReopened) {
    if (isReopened) dayList_->reload();
}

Size DailyBonusLayer::rowSize(ListView&, int) { return BonusDayRow::kSize; }

Ref<ListRow> DailyBonusLayer::makeRow(ListView&, int index) {
    // Rows count from 0 and days from 1, so row 0 shows day 1.
    return create<BonusDayRow>(index + 1, dailyBonus_.today, dailyBonus_.dailyBonuses.at(index).amount);
}
