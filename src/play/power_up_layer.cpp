/*
 * Draws a bar that fits three buttons across its width and fills it from powerUpStock_, which
 * holds the names, counts and states. The list view pulls its rows from this layer, so a change to
 * the stock becomes visible only after a reload. A tap is the exception: onRowTapped() updates the
 * tapped row in place, tells the table the new count and then calls the owner's callback.
 */
#include "play/power_up_layer.h"

#include <cmath>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

// onRowTapped() finds the power-up again by the name of the row. A row can turn grey but not back,
// so a power-up that becomes usable again needs a new row.
class PowerUpRow : public ListRow {
public:
    PowerUpRow(const std::string& name, int count, bool active, Size cell) {
        setName(name);
        const PowerUpKind& kind = powerUpKind(name);
        const Size size{0.85f * cell.width, cell.height};
        button_ = put(*this, makeNineSlice("watchvideofreechips_disabled_btn.png", size), size.at(0.5f, 0.5f));
        button_->setColor(kind.tint);

        auto icon = putLeftAligned(*button_, makeSprite(kind.iconPicture), {10, size.height / 2});
        fitInto(*icon, Size{0.3f * size.width, 0.7f * size.height});
        // Halfway between the icon and the button's right edge: with a button 100 wide and an icon
        // that ends at 40, the texts are centered at 70.
        const float textX = (icon->bounds().right() + size.width) / 2;
        auto title = put(*button_, makeLabel(name, fonts::kBold, 16), {textX, size.height / 2 + 14});
        shrinkToWidth(*title, size.width - icon->bounds().right() - 10);

        const Vec2 countPlace{textX, size.height / 2 - 10};
        badge_ = put(*button_, makeSprite(active ? kind.badgePicture : kind.disabledBadgePicture), countPlace);
        badge_->setScale(1.7f, 0.6f);
        // A child of the button and not of the badge, because the badge's uneven scale would
        // distort the digits.
        countLabel_ = put(*button_, makeLabel(std::to_string(count), fonts::kBold, 20), countPlace);
        if (!active) turnGrey();
    }

    void showUsed(int countLeft) {
        countLabel_->setString(std::to_string(countLeft));
        turnGrey();
        button_->run(sequence(scaleTo(0.1f, 1.1f), scaleTo(0.1f, 0.9f), scaleTo(0.1f, 1)));
    }

    Vec2 centerInWorld() const { return button_->toWorld(button_->at(0.5f, 0.5f)); }

private:
    void turnGrey() {
        button_->setColor(colors::grey);
        badge_->setColor(colors::grey);
    }

    Ref<NineSlice> button_;
    Ref<Sprite> badge_;
    Ref<Label> countLabel_;
};

}  // namespace

PowerUPLayer::PowerUPLayer() {
    // With a usable height of 1000, the cells are 60 high and the bar 70, so the list sits 5 above
    // the bar's lower edge.
    const float usableHeight = height() - safeAreaTopInset();
    cellSize_ = {std::floor(width() / 3), std::floor(0.06f * usableHeight)};
    auto background =
        put(*this, makeNineSlice("yq_ui_bidding_textbg.png", {width(), std::floor(0.07f * usableHeight)}));
    background->setAnchor({0, 0});
    background->setOpacity(230);

    listView_ = create<ListView>(this, Size{width() - 5, cellSize_.height}, ListView::Direction::Horizontal);
    listView_->setDelegate(this);
    listView_->setBounces(false);
    put(*background, listView_, {0.025f * width(), (background->height() - cellSize_.height) / 2});
}

void PowerUPLayer::setList(const std::vector<PowerUPStruct>& powerUps) {
    const PowerUpStock before = powerUpStock_;
    powerUpStock_.setList(powerUps);
    // Reloads the buttons only if something has changed, because a reload stops the animation of a tapped button.
    if (powerUpStock_ != before) reloadPowerUpView();
}

void PowerUPLayer::setNotifierCallback(std::function<void(const std::string&)> callback) {
    notifierCallback_ = std::move(callback);
}

void PowerUPLayer::resetPowerUpUsedMap() {
    powerUpStock_.enableAllPowerUps();
    reloadPowerUpView();
}

void PowerUPLayer::disablePowerUp(std::string_view name) {
    powerUpStock_.disablePowerUp(name);
    reloadPowerUpView();
}

void PowerUPLayer::optionpressed() {
    powerUpStock_.onOptionPressed();
    reloadPowerUpView();
}

void PowerUPLayer::disablePowerUps() {
    powerUpStock_.disableAllPowerUps();
    reloadPowerUpView();
}

int PowerUPLayer::rowCount(ListView&) { return static_cast<int>(powerUpStock_.powerUpNames().size()); }

Size PowerUPLayer::rowSize(ListView&, int) { return cellSize_; }

Ref<ListRow> PowerUPLayer::makeRow(ListView& list, int index) {
    // Discards the reusable row, because each row is built for one power-up and one state.
    list.takeReusableRow();
    const std::string& name = powerUpStock_.powerUpNames()[index];
    // The connection is checked when the row is built, so a button can still look active after the
    // connection is lost. onRowTapped() therefore checks it again.
    const bool active = powerUpStock_.canUse(name) && roles::OwnPlayer::isOnline();
    return create<PowerUpRow>(name, powerUpStock_.count(name), active, cellSize_);
}

void PowerUPLayer::onRowTapped(ListView&, ListRow& row) {
    const std::string name = row.name();
    // Without a connection, the server might not learn that the power-up was used.
    if (!roles::OwnPlayer::isOnline()) return;
    if (!powerUpStock_.use(name)) return;
    controller().table().setCountValuesForPowerUP(name, powerUpStock_.count(name));
    auto& button = static_cast<PowerUpRow&>(row);
    button.showUsed(powerUpStock_.count(name));
    animateMinusOne(toNode(button.centerInWorld()));
    // Comes last, because a callback that reloads the list may discard the row that `button`
    // refers to.
    if (notifierCallback_) notifierCallback_(name);
}

// The sprite belongs to the layer and not to the row, so a reload of the list does not remove it.
// It rises for 0.5 seconds, fades for 0.4 and is then removed.
void PowerUPLayer::animateMinusOne(Vec2 from) {
    Sprite* minusOne = put(*this, makeSprite("yq_powerup_1.png"), from).get();
    minusOne->setScale(2);
    minusOne->setGlobalZ(1);  // above the board
    minusOne->run(removeAfter(*minusOne, sequence(moveBy(0.5f, {0, cellSize_.height}), fadeOut(0.4f))));
}
