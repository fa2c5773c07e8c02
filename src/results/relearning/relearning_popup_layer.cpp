#include "results/relearning/relearning_popup_layer.h"

#include <algorithm>

#include "controller/base/current_table.h"
#include "controller/economy/store.h"
#include "controller/game_controller.h"
#include "controller/play/joining.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kTallestDrawing = 1120;  // on a taller screen, the gaps between the parts would be too large
constexpr float kRim = 8;                // width of the border in the panel's picture

}  // namespace

RelearningPopupLayer::RelearningPopupLayer() : SlidePanelOf({.closing = Closing::TouchOutside}) {}

void RelearningPopupLayer::setData(const RelearningGameplayPopupStruct& summary, SharedProducts products) {
    summary_ = summary;
    remainingSeconds_ = std::max<std::int64_t>(summary.time, 0);
    if (!products) return;
    offers_ = productsNamed(summary.sku, *products);
    if (list_) list_->setProducts(offers_);
}

void RelearningPopupLayer::enter() {
    if (!panel_) build();
    SlidePanel::enter();
}

void RelearningPopupLayer::build() {
    panel_ = put(*this, makeNineSlice("popopbg.png", {across(439), up(640)}), at(0.5f, 0.7f));
    setBox(panel_, height() / 2);
    addFigures();
    addCountdown();
    put(*panel_, makeLabel(" OR ", fonts::kBold, 28, colors::black), {panel_->width() / 2, up(250)});
    addOffers();

    const auto foot = put(*panel_, makeNineSlice("yq_rl_timer_bg.png", {across(170), across(60)}), panel_->at(0.5f, 0));
    putOnFace(*foot, makeLabel("Wait...", fonts::kBold, 32));
}

void RelearningPopupLayer::addFigures() {
    const std::pair<const char*, const std::string&> figures[] = {{"Questions Attempted", summary_.attempted},
                                                                  {"Correctly Answered", summary_.correctlyanswered},
                                                                  {"More to come", summary_.moretocome}};
    const float side = std::min(across(110), up(115));
    Vec2 middle{panel_->width() / 2 - across(135), panel_->height() - up(32) - side / 2};
    for (const auto& [caption, value] : figures) {
        const auto square = put(*panel_, makeNineSlice("yq_rl_question_bg.png", {side, side}), middle);
        shrinkToWidth(*putInMiddle(*square, makeLabel(value, fonts::kBold, 32)), 0.9f * side);
        putBelow(*square, makeParagraph(caption, fonts::kMedium, 24, colors::black, 125), 6);
        middle.x += across(135);
    }
}

void RelearningPopupLayer::addCountdown() {
    const float middle = panel_->width() / 2;
    const auto bar = put(*panel_, makeBand({253, 197, 10}, {panel_->width() - 2 * kRim, up(40)}), {middle, up(400)});
    putInMiddle(*bar, makeLabel("Come back again after...", fonts::kMedium, 32, colors::black));

    const auto box = put(*panel_, makeNineSlice("yq_rl_timer_bg.png", {across(260), up(100)}), {middle, up(320)});
    countdown_ = put(*box, makeLabel("", fonts::kBold, 48), box->at(0.5f, 0.5f) + Vec2{0, 17});
    putBelow(*countdown_, makeLabel("    Hr           Min          Sec    ", fonts::kBold, 26), -3);
    showRemainingTime();
    if (remainingSeconds_ > 0) schedule(&RelearningPopupLayer::tick, 1);
}

void RelearningPopupLayer::addOffers() {
    const auto putIcon = [](ProductRow& row) {
        const auto plate = makeSprite("yq_ui_power_ui_item_holder.png");
        row.setPicture(Sprite::fromFile("yq_rl_unlimited-icon.png"), 0.85f, plate);
    };
    const Size size{panel_->width() - 2 * kRim, up(195)};
    // On a short screen, the rows are smaller than in the stores, so that two complete rows are visible.
    const float share = std::min(1.0f, size.height / 2 / ProductList::Rows{}.height);
    ProductRow::Look look;
    look.holderHeight *= share;
    auto rows = ProductList::picturedRows("RelearningPopupLayer", look, putIcon);
    rows.height *= share;
    list_ = create<ProductList>(size, std::move(rows));
    put(*panel_, list_, {kRim, up(42)})->setProducts(offers_);
}

float RelearningPopupLayer::up(float length) const { return std::min(height(), kTallestDrawing) * length / 900; }

void RelearningPopupLayer::tick() {
    if (--remainingSeconds_ > 0) return showRemainingTime();
    unschedule(&RelearningPopupLayer::tick);
    animateToShow(false);
}

void RelearningPopupLayer::showRemainingTime() {
    const TimeSpan left = splitSeconds(remainingSeconds_);
    countdown_->setString("     " + twoDigits(left.days * 24 + left.hours) + "    " + twoDigits(left.minutes) + "    " +
                          twoDigits(left.seconds) + "     ");
    // The spaces at the beginning and at the end of the text may extend beyond the box.
    shrinkToWidth(*countdown_, 1.15f * countdown_->parent()->width());
}

void RelearningPopupLayer::showing(bool again) {
    if (again) list_->setProducts(offers_);
}

void RelearningPopupLayer::hiding() {
    if (controller().table().getGameType() != game_type::kRelearning || !controller().table().currentGame()) return;
    controller().store().askForRelearningData(true, false);
    controller().joining().leaveTable(controller().table().currentTableId());
}
