/*
 * Builds one row as a tree of nodes under its background, and changes it through short animations.
 * showBid() sets the amount's text, and the length of this text later steers the sound of a
 * collapse and the flight of coins. Both long animations report their end through a callback,
 * which lets the list go on to the next row.
 */
#include "lobby/bidding/category_row.h"

#include <algorithm>
#include <limits>

#include "lobby/lobby_kit.h"
#include "widgets/kit/fitted_text.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float amountBGWidth = 187;
constexpr float amountBGHeight = 66;
constexpr float categoryIconXOffset = 10;
constexpr float categoryNameLabelXOffset = 10;
constexpr float kMargin = 10;
constexpr int kNameSize = 28;
constexpr float kCollapsedWidth = 80;
constexpr float kCollapseStep = 70;  // points per frame
constexpr int kFlyingCoins = 5;

constexpr char kCollapseWithCoins[] = "sounds/YQ_SD_UI_CategorySelection_Collapse_withCoin_Lvl_1_v3.mp3";

}  // namespace

CategoryRow::CategoryRow(float width, const std::string& name, const std::string& iconUrl,
                         std::function<void(CategoryRow&)> onUndo) {
    rowBackground_ = put(*this, makeNineSlice("categories.png", {width, 0}), {width / 2, kHeight / 2});
    // Two points above the middle of the background. The icon, the name and the amount share this
    // height.
    const float middle = rowBackground_->height() / 2 + 2;

    categoryIcon_ = makeSprite("categories_icon.png");
    put(*rowBackground_, categoryIcon_, {categoryIcon_->width() / 2 + categoryIconXOffset, middle}, 1);
    nameLabel_ =
        putLeftAligned(*rowBackground_, makeParagraph("", fonts::kBold, kNameSize, colors::black, 0, Align::Left),
                       {categoryIcon_->bounds().right() + categoryNameLabelXOffset, middle});

    // The center is half the amount's width plus the margin away from the right edge: 548.5 in a
    // row 652 wide.
    amountBackground_ =
        put(*rowBackground_, makeNineSlice("bidamnt9patch.png"), {width - amountBGWidth / 2 - kMargin, middle});
    // The room between the start of the name and the margin before the amount. With the amount's
    // center at 548.5 and the name at 90, this is 548.5 - 93.5 - 10 - 90 = 355. Both nodes must
    // therefore be placed first.
    const float nameRoom = amountBackground_->x() - amountBGWidth / 2 - kMargin - nameLabel_->x();
    setFittedText(*nameLabel_, name, kNameSize, {nameRoom, amountBGHeight});
    // The label and its coin get their text and places in showBid(), which must follow the
    // constructor.
    amountLabel_ = put(*rowBackground_, makeLabel("", fonts::kBold, 35));
    amountCoin_ = put(*rowBackground_, makeSprite("coins.png"));
    amountCoin_->setScale(0.65f);

    // The handler receives this row, so the list can use one handler for all its rows.
    undoButton_ = makeButton("undo_disabled.png", [this, onUndo = std::move(onUndo)] { onUndo(*this); });
    putButton(*rowBackground_, undoButton_, amountBackground_->position() + Vec2{amountBGWidth / 2, 0});
    // Without a URL, the row keeps the general icon.
    if (!iconUrl.empty()) loadCategoryIcon(iconUrl);
}

void CategoryRow::loadCategoryIcon(const std::string& url) {
    const auto showIcon = [this](Ref<Texture> picture) { categoryIcon_->setTexture(std::move(picture)); };
    downloads_.load(url, showIcon, lifetimes::kHalfYear);
}

void CategoryRow::showBid(std::int64_t amount) {
    amountBackground_->setFrame(amount > 0 ? "bidsele9patch.png" : "bidamnt9patch.png");
    // Both backgrounds get the same size, so a first bid does not change the layout.
    amountBackground_->setContentSize({amountBGWidth, amountBGHeight});
    undoButton_->setNormalPicture(makeSprite(amount > 0 ? "undo.png" : "undo_disabled.png"));

    amountLabel_->setString(gameHelper().getChipsInFormat(amount));
    // Limits the text to about 108 points. The coin is placed after this, because its place
    // depends on the label's final width.
    shrinkToWidth(*amountLabel_, 0.58f * amountBGWidth);
    amountLabel_->setPosition(amountBackground_->position() + Vec2{10, 3});
    moveBeside(*amountLabel_, *amountCoin_, Side::Left, 4);
}

void CategoryRow::showCheckMark() {
    // Any positive amount selects the background of a row with a bid. The text that this sets is
    // hidden below.
    showBid(1);
    // animateSelection() has scaled the background down to 0 before it calls this method.
    amountBackground_->setScale(1);
    amountLabel_->setVisible(false);
    amountCoin_->setVisible(false);
    undoButton_->setVisible(false);

    const auto tick = put(*rowBackground_, makeSprite("checkmark.png"), amountBackground_->position() + Vec2{0, 3}, 1);
    tick->setOpacity(0);
    tick->run(fadeIn(0.5f));
}

void CategoryRow::flash() {
    // Ends an earlier flash, whose last step would otherwise restore the normal color in the
    // middle of the new one.
    rowBackground_->stopActions();
    rowBackground_->setColor(colors::red);
    rowBackground_->setOpacity(125);
    rowBackground_->run(sequence(pulse(), call([this] {
                                     rowBackground_->setColor(colors::white);
                                     rowBackground_->setOpacity(255);
                                 })));
}

void CategoryRow::animateUndo() {
    // A copy of the button's picture slides left over the amount and is then removed. The real
    // button stays in place.
    const auto overlay = put(*rowBackground_, makeSprite("undo_disabled.png"), undoButton_->position(), 1);
    overlay->run(removeAfter(*overlay, parallel(moveBy(0.15f, {-amountBGWidth, 0}), fadeOut(0.1f))));
}

void CategoryRow::fadeAmountOut() {
    // The amount's background is left out, because collapse() fades it while animateSelection()
    // scales it.
    for (const Ref<Node>& node : std::initializer_list<Ref<Node>>{amountLabel_, amountCoin_, undoButton_}) {
        node->run(fadeOut(0.2f));
    }
}

void CategoryRow::collapse(std::function<void()> onCollapsed) {
    playEffect(amountLabel_->string().size() < 2 ? sounds::kSettle : kCollapseWithCoins);
    fadeAmountOut();
    amountBackground_->run(fadeOut(0.2f));
    nameLabel_->run(fadeOut(0.2f));
    // This action runs on the row itself and not on the background, so that stopActions() in
    // decreaseContentSize() can end it.
    const Action shrink =
        repeatForever(call([this, onCollapsed = std::move(onCollapsed)] { decreaseContentSize(onCollapsed); }));
    const Vec2 middle{rowBackground_->width() / 2, categoryIcon_->y()};
    // Shrinking starts only when the icon has reached the center, after a quarter of a second.
    categoryIcon_->run(sequence(moveTo(0.25f, middle), call([this, shrink] { run(shrink); })));
}

void CategoryRow::decreaseContentSize(const std::function<void()>& onCollapsed) {
    if (rowBackground_->width() > kCollapsedWidth) {
        // A width of 652 becomes 582, 512 and so on down to 92, and then 80 instead of 22. The
        // call after that finds the final width and finishes.
        const float width = std::max(rowBackground_->width() - kCollapseStep, kCollapsedWidth);
        rowBackground_->setContentSize({width, rowBackground_->height()});
        // The icon is a child of the background, so it must be centered again after each step.
        categoryIcon_->setX(width / 2);
        return;
    }
    const std::function<void()> done = onCollapsed;  // a copy, which does not depend on the stopped action
    stopActions();
    // The list's callback rebuilds its rows, so nothing after this call may use the row.
    done();
}

void CategoryRow::animateSelection(const CoinTarget& pot, std::function<void()> onMarked) {
    const bool hasCoins = amountLabel_->string().size() > 2;
    if (hasCoins) {
        playEffect(kCollapseWithCoins);
        animateBiddingChips(pot);
    }
    fadeAmountOut();
    // With coins, the scaling takes a full second, which leaves time for their flight. onMarked
    // comes last, so the next row starts only after this one has its check mark.
    amountBackground_->run(
        sequence(scaleTo(hasCoins ? 1 : 0.3f, 0), call([this] { showCheckMark(); }), call(std::move(onMarked))));
}

void CategoryRow::animateBiddingChips(const CoinTarget& pot) {
    // The coins are children of the background, so the pot's position is converted to its
    // coordinates. They fade during the second half of the flight.
    const Action flight =
        parallel(moveTo(0.3f, rowBackground_->toNode(pot.worldPosition)), sequence(wait(0.15f), fadeOut(0.15f)));
    setZ(std::numeric_limits<int>::max());  // so that the coins fly over the other rows
    for (int index = 0; index < kFlyingCoins; ++index) {
        const auto coin = put(*rowBackground_, makeSprite("coins.png"), amountLabel_->position(), 2);
        // The coins start 0.02 seconds apart. The last one leaves after 0.08 seconds and arrives
        // after 0.38. Each coin shakes the pot as it departs.
        coin->run(removeAfter(*coin, sequence(wait(0.02f * static_cast<float>(index)), call(pot.shake), flight)));
    }
}

}  // namespace lobby
