#include "play/power_up_layer.h"

#include <cmath>

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

class PowerUpRow : public ListRow {
public:
    PowerUpRow(const std::string& name, int count, bool active, Size cell) {
        setName(name);
        const PowerUpKind& kind = powerUpKind(name);
        const Size size{0.85f * cell.width, cell.height};
        button_ = put(*this, makeNineSlice("watchvideofreechips_disabled_btn.png", size), size.at(0.5f, 0.5f));
        button_->setColor(kind.tint);

        auto icon = putFromLeft(*button_, makeSprite(kind.icon), {10, size.height / 2});
        fitInto(*icon, Size{0.3f * size.width, 0.7f * size.height});
        const float textX = (icon->bounds().right() + size.width) / 2;
        auto title = put(*button_, makeLabel(name, fonts::kBold, 16), {textX, size.height / 2 + 14});
        shrinkToWidth(*title, size.width - icon->bounds().right() - 10);

        const Vec2 countPlace{textX, size.height / 2 - 10};
        badge_ = put(*button_, makeSprite(active ? kind.badge : kind.spentBadge), countPlace);
        badge_->setScale(1.7f, 0.6f);
        countLabel_ = put(*button_, makeLabel(std::to_string(count), fonts::kBold, 20), countPlace);
        if (!active) turnGrey();
    }

    void showSpent(int countLeft) {
        countLabel_->setString(std::to_string(countLeft));
        turnGrey();
        button_->run(sequence(scaleTo(0.1f, 1.1f), scaleTo(0.1f, 0.9f), scaleTo(0.1f, 1)));
    }

    Vec2 middleInWorld() const { return button_->toWorld(button_->at(0.5f, 0.5f)); }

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
    const float usableHeight = height() - safeAreaTop();
    cellSize_ = {std::floor(width() / 3), std::floor(0.06f * usableHeight)};
    auto background =
        put(*this, makeNineSlice("yq_ui_bidding_textbg.png", {width(), std::floor(0.07f * usableHeight)}));
    background->setAnchor({0, 0});
    background->setOpacity(230);

    tableView_ = create<ListView>(this, Size{width() - 5, cellSize_.height}, ListView::Direction::Horizontal);
    tableView_->setDelegate(this);
    tableView_->setBounces(false);
    put(*background, tableView_, {0.025f * width(), (background->height() - cellSize_.height) / 2});
}

void PowerUPLayer::setList(const std::vector<PowerUPStruct>& powerUps) {
    const PowerUpStock before = stock_;
    stock_.setList(powerUps);
    // Reloads the buttons only if something has changed, because a reload stops the animation of a tapped button.
    if (stock_ != before) reloadPowerUpView();
}

void PowerUPLayer::setNotifierCallback(std::function<void(const std::string&)> callback) {
    notifierCallback_ = std::move(callback);
}

void PowerUPLayer::resetPowerUpUsedMap() {
    stock_.beginQuestion();
    reloadPowerUpView();
}

void PowerUPLayer::withhold(std::string_view name) {
    stock_.withhold(name);
    reloadPowerUpView();
}

void PowerUPLayer::optionpressed() {
    stock_.chooseOption();
    reloadPowerUpView();
}

void PowerUPLayer::disablePowerUps() {
    stock_.endQuestion();
    reloadPowerUpView();
}

int PowerUPLayer::rowCount(ListView&) { return static_cast<int>(stock_.names().size()); }

Size PowerUPLayer::rowSize(ListView&, int) { return cellSize_; }

Ref<ListRow> PowerUPLayer::makeRow(ListView& list, int index) {
    // Discards the reusable row, because each row is built for one power-up and one state.
    list.freeRow();
    const std::string& name = stock_.names()[index];
    const bool active = stock_.mayUse(name) && roles::OwnPlayer::isOnline();
    return create<PowerUpRow>(name, stock_.count(name), active, cellSize_);
}

void PowerUPLayer::rowTouched(ListView&, ListRow& row) {
    const std::string name = row.name();
    // Without a connection, the server would not learn that the power-up was used.
    if (!roles::OwnPlayer::isOnline()) return;
    if (!stock_.use(name)) return;
    controller().table().setCountValuesForPowerUP(name, stock_.count(name));
    auto& button = static_cast<PowerUpRow&>(row);
    button.showSpent(stock_.count(name));
    showOneLess(toNode(button.middleInWorld()));
    if (notifierCallback_) notifierCallback_(name);
}

void PowerUPLayer::showOneLess(Vec2 from) {
    Sprite* minusOne = put(*this, makeSprite("yq_powerup_1.png"), from).get();
    minusOne->setScale(2);
    minusOne->setGlobalZ(1);  // above the board
    minusOne->run(thenRemove(*minusOne, sequence(moveBy(0.5f, {0, cellSize_.height}), fadeOut(0.4f))));
}
