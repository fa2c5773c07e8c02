/*
 * Shows a waiting time that the layer counts down itself, one second at a time, and hides the
 * panel when the time is over. The summary, the time and the offers are stored first, and the
 * content is created from them on the first entry to the stage. After that, new offers go directly
 * to the list, while a new time appears with the next tick of a running countdown. Most lengths
 * are given in design points and converted to the screen, separately for width and height.
 */
#include "results/relearning/relearning_popup_layer.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "controller/play/seat_manager.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kMaxContentHeight = 1120;  // on a taller screen, the gaps between the parts would be too large
constexpr float kBorder = 8;               // width of the border in the panel's picture

}  // namespace

RelearningPopupLayer::RelearningPopupLayer() : SlidePanelOf({.closeTrigger = CloseTrigger::TouchOutside}) {}

void RelearningPopupLayer::setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) {
    progressSummary_ = summary;
    // A negative time counts as zero, so the label never shows negative numbers and no countdown
    // starts.
    remainingSeconds_ = std::max<std::int64_t>(summary.time, 0);
    // Without products, the earlier offers stay as they are, but the summary and the time above
    // are already updated.
    if (!products) return;
    offers_ = findProducts(summary.sku, *products);
    // Before the content exists there is no list. In that case, addOffers() passes the stored
    // offers to it later.
    if (offerList_) offerList_->setProducts(offers_);
}

void RelearningPopupLayer::onEnterStage() {
    if (!panel_) createContent();
    SlidePanel::onEnterStage();
}

void RelearningPopupLayer::createContent() {
    panel_ = put(*this, makeNineSlice("popopbg.png", {toScreenWidth(439), toScreenHeight(640)}), at(0.5f, 0.7f));
    setBox(panel_, height() / 2);
    addStatistics();
    addCountdown();
    put(*panel_, makeLabel(" OR ", fonts::kBold, 28, colors::black), {panel_->width() / 2, toScreenHeight(250)});
    addOffers();

    const auto foot =
        put(*panel_, makeNineSlice("yq_rl_timer_bg.png", {toScreenWidth(170), toScreenWidth(60)}), panel_->at(0.5f, 0));
    putCaption(*foot, makeLabel("Wait...", fonts::kBold, 32));
}

void RelearningPopupLayer::addStatistics() {
    const std::pair<const char*, const std::string&> figures[] = {
        {"Questions Attempted", progressSummary_.attempted},
        {"Correctly Answered", progressSummary_.correctlyanswered},
        {"More to come", progressSummary_.moretocome}};
    // The smaller of the two lengths keeps the figures square and within the space in both
    // directions. On a screen of 506 by 900, the side is 110. The centers are 135 apart, which
    // leaves gaps of 25.
    const float side = std::min(toScreenWidth(110), toScreenHeight(115));
    Vec2 middle{panel_->width() / 2 - toScreenWidth(135), panel_->height() - toScreenHeight(32) - side / 2};
    for (const auto& [caption, value] : figures) {
        const auto square = put(*panel_, makeNineSlice("yq_rl_question_bg.png", {side, side}), middle);
        shrinkToWidth(*putInCenter(*square, makeLabel(value, fonts::kBold, 32)), 0.9f * side);
        putBelow(*square, makeParagraph(caption, fonts::kMedium, 24, colors::black, 125), 6);
        middle.x += toScreenWidth(135);
    }
}

void RelearningPopupLayer::addCountdown() {
    const float middle = panel_->width() / 2;
    const auto bar =
        put(*panel_, makeColorRectangle({253, 197, 10}, {panel_->width() - 2 * kBorder, toScreenHeight(40)}),
            {middle, toScreenHeight(400)});
    putInCenter(*bar, makeLabel("Come back again after...", fonts::kMedium, 32, colors::black));

    const auto box = put(*panel_, makeNineSlice("yq_rl_timer_bg.png", {toScreenWidth(260), toScreenHeight(100)}),
                         {middle, toScreenHeight(320)});
    countdownLabel_ = put(*box, makeLabel("", fonts::kBold, 48), box->at(0.5f, 0.5f) + Vec2{0, 17});
    // The spaces place each unit below its number. They must match the spaces in
    // showRemainingTime(), so change both texts together.
    putBelow(*countdownLabel_, makeLabel("    Hr           Min          Sec    ", fonts::kBold, 26), -3);
    // Shows the time at once, because the first tick comes a second later. If the time is already
    // zero, there is no tick, and the panel stays open until it is closed in another way.
    showRemainingTime();
    if (remainingSeconds_ > 0) schedule(&RelearningPopupLayer::countDownOneSecond, 1);
}

void RelearningPopupLayer::addOffers() {
    const auto putIcon = [](ProductRow& row) {
        const auto plate = makeSprite("yq_ui_power_ui_item_holder.png");
        row.setPicture(Sprite::fromFile("yq_rl_unlimited-icon.png"), 0.85f, plate);
    };
    const Size size{panel_->width() - 2 * kBorder, toScreenHeight(195)};
    // Makes the rows smaller if two complete rows would not be visible otherwise.
    const float share = std::min(1.0f, size.height / 2 / ProductList::RowFactory{}.height);
    ProductRow::Style look;
    look.backgroundHeightScale *= share;
    auto rows = ProductList::makePictureRowFactory("RelearningPopupLayer", look, putIcon);
    // The row shrinks by the same share as its background, so that the two still match.
    rows.height *= share;
    offerList_ = create<ProductList>(size, std::move(rows));
    put(*panel_, offerList_, {kBorder, toScreenHeight(42)})->setProducts(offers_);
}

float RelearningPopupLayer::toScreenHeight(float designLength) const {
    // On a screen 1400 high, the calculation uses 1120, so a design length of 640 becomes about
    // 796 instead of 996.
    return std::min(height(), kMaxContentHeight) * designLength / 900;
}

void RelearningPopupLayer::countDownOneSecond() {
    // Subtracts before it checks. A wait of 3 seconds shows 3, 2 and 1, and the third tick closes
    // the panel without showing zero.
    if (--remainingSeconds_ > 0) return showRemainingTime();
    unschedule(&RelearningPopupLayer::countDownOneSecond);
    animateToShow(false);
}

void RelearningPopupLayer::showRemainingTime() {
    const TimeSpan left = splitSeconds(remainingSeconds_);
    // There is no field for days, so they are added to the hours: 90061 seconds are 1 day, 1 hour,
    // 1 minute and 1 second, and appear as 25, 01 and 01.
    countdownLabel_->setString("     " + padToTwoDigits(left.days * 24 + left.hours) + "    " +
                               padToTwoDigits(left.minutes) + "    " + padToTwoDigits(left.seconds) + "     ");
    // The spaces at the beginning and at the end of the text may extend beyond the box.
    shrinkToWidth(*countdownLabel_, 1.15f * countdownLabel_->parent()->width());
}

void RelearningPopupLayer::onShow(bool isReopened) {
    // When the panel opens for the first time, addOffers() has already filled the list.
    if (isReopened) offerList_->setProducts(offers_);
}

void RelearningPopupLayer::onHide() {
    // Outside a relearning game there is no table to leave, so closing the panel has no further
    // effect.
    if (controller().table().getGameType() != game_type::kRelearning || !controller().table().currentGame()) return;
    controller().store().askForRelearningData(true, false);
    controller().seatManager().leaveTable(controller().table().currentTableId());
}
