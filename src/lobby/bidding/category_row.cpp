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
    background_ = put(*this, makeNineSlice("categories.png", {width, 0}), {width / 2, kHeight / 2});
    const float middle = background_->height() / 2 + 2;

    icon_ = makeSprite("categories_icon.png");
    put(*background_, icon_, {icon_->width() / 2 + categoryIconXOffset, middle}, 1);
    name_ = putFromLeft(*background_, makeParagraph("", fonts::kBold, kNameSize, colors::black, 0, Align::Left),
                        {icon_->bounds().right() + categoryNameLabelXOffset, middle});

    plate_ = put(*background_, makeNineSlice("bidamnt9patch.png"), {width - amountBGWidth / 2 - kMargin, middle});
    const float nameRoom = plate_->x() - amountBGWidth / 2 - kMargin - name_->x();
    setFittedText(*name_, name, kNameSize, {nameRoom, amountBGHeight});
    amount_ = put(*background_, makeLabel("", fonts::kBold, 35));
    amountCoin_ = put(*background_, makeSprite("coins.png"));
    amountCoin_->setScale(0.65f);

    undoButton_ = makeButton("undo_disabled.png", [this, onUndo = std::move(onUndo)] { onUndo(*this); });
    putButton(*background_, undoButton_, plate_->position() + Vec2{amountBGWidth / 2, 0});
    if (!iconUrl.empty()) loadIcon(iconUrl);
}

void CategoryRow::loadIcon(const std::string& url) {
    const auto showIcon = [this](Ref<Texture> picture) { icon_->setTexture(std::move(picture)); };
    loads_.load(url, showIcon, lifetimes::kHalfYear);
}

void CategoryRow::showBid(std::int64_t amount) {
    plate_->setFrame(amount > 0 ? "bidsele9patch.png" : "bidamnt9patch.png");
    plate_->setContentSize({amountBGWidth, amountBGHeight});
    undoButton_->setNormalPicture(makeSprite(amount > 0 ? "undo.png" : "undo_disabled.png"));

    amount_->setString(helper().getChipsInFormat(amount));
    shrinkToWidth(*amount_, 0.58f * amountBGWidth);
    amount_->setPosition(plate_->position() + Vec2{10, 3});
    placeBeside(*amount_, *amountCoin_, Side::Left, 4);
}

void CategoryRow::showSelected() {
    showBid(1);
    plate_->setScale(1);
    amount_->setVisible(false);
    amountCoin_->setVisible(false);
    undoButton_->setVisible(false);

    const auto tick = put(*background_, makeSprite("checkmark.png"), plate_->position() + Vec2{0, 3}, 1);
    tick->setOpacity(0);
    tick->run(fadeIn(0.5f));
}

void CategoryRow::flash() {
    background_->stopActions();
    background_->setColor(colors::red);
    background_->setOpacity(125);
    background_->run(sequence(pulse(), call([this] {
                                  background_->setColor(colors::white);
                                  background_->setOpacity(255);
                              })));
}

void CategoryRow::animateUndo() {
    const auto overlay = put(*background_, makeSprite("undo_disabled.png"), undoButton_->position(), 1);
    overlay->run(thenRemove(*overlay, together(moveBy(0.15f, {-amountBGWidth, 0}), fadeOut(0.1f))));
}

void CategoryRow::fadeAmount() {
    for (const Ref<Node>& node : std::initializer_list<Ref<Node>>{amount_, amountCoin_, undoButton_}) {
        node->run(fadeOut(0.2f));
    }
}

void CategoryRow::collapse(std::function<void()> whenGone) {
    playEffect(amount_->string().size() < 2 ? sounds::kSettle : kCollapseWithCoins);
    fadeAmount();
    plate_->run(fadeOut(0.2f));
    name_->run(fadeOut(0.2f));
    const Action shrink = forever(call([this, whenGone = std::move(whenGone)] { decreaseContentSize(whenGone); }));
    const Vec2 middle{background_->width() / 2, icon_->y()};
    icon_->run(sequence(moveTo(0.25f, middle), call([this, shrink] { run(shrink); })));
}

void CategoryRow::decreaseContentSize(const std::function<void()>& whenGone) {
    if (background_->width() > kCollapsedWidth) {
        const float width = std::max(background_->width() - kCollapseStep, kCollapsedWidth);
        background_->setContentSize({width, background_->height()});
        icon_->setX(width / 2);
        return;
    }
    const std::function<void()> done = whenGone;  // copied, because stopActions() destroys the original
    stopActions();
    done();
}

void CategoryRow::markSelected(const Pot& pot, std::function<void()> whenMarked) {
    const bool hasCoins = amount_->string().size() > 2;
    if (hasCoins) {
        playEffect(kCollapseWithCoins);
        animateBiddingChips(pot);
    }
    fadeAmount();
    plate_->run(
        sequence(scaleTo(hasCoins ? 1 : 0.3f, 0), call([this] { showSelected(); }), call(std::move(whenMarked))));
}

void CategoryRow::animateBiddingChips(const Pot& pot) {
    const Action flight =
        together(moveTo(0.3f, background_->toNode(pot.inWorld)), sequence(wait(0.15f), fadeOut(0.15f)));
    setZ(std::numeric_limits<int>::max());  // so that the coins fly over the other rows
    for (int index = 0; index < kFlyingCoins; ++index) {
        const auto coin = put(*background_, makeSprite("coins.png"), amount_->position(), 2);
        coin->run(thenRemove(*coin, sequence(wait(0.02f * static_cast<float>(index)), call(pot.shake), flight)));
    }
}

}  // namespace lobby
