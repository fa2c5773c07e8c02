/*
 * Turns the player's energy into a fill level and a text on a bar. refresh() takes a snapshot from
 * the wallet and the configuration, adjusts it and hands it to show(), which also accepts a level
 * from elsewhere. The constructor builds the parts once, including the effects for unlimited
 * energy; show() then only switches, fills and relabels them. Later changes in the wallet need
 * another refresh().
 */
#include "widgets/readouts/energy_bar.h"

#include <algorithm>

#include "controller/base/game_config.h"
#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "platform/text/read_number.h"
#include "widgets/kit.h"

using namespace engine;

EnergyLevel EnergyLevel::ofOwnPlayer() {
    GameController& controller = *GameController::getDelegate();
    // Filled by position, so the order must match the fields of EnergyLevel. unlimitedText keeps
    // its default.
    return {quobi::readNumber(controller.wallet().getMyEnergy()), controller.config().getEnergyCapacity(),
            controller.wallet().hasUnlimitedEnergy()};
}

float EnergyLevel::percent() const {
    if (isUnlimited) return 100;
    if (energy <= 0) return 0;
    // The division runs only for 0 < energy < capacity, so capacity cannot be 0 there. 3 of 12
    // gives 25, and 15 of 12 stays at 100.
    return energy >= capacity ? 100 : 100 * static_cast<float>(energy) / static_cast<float>(capacity);
}

std::string EnergyLevel::text() const {
    return isUnlimited ? unlimitedText : std::to_string(energy) + "/" + std::to_string(capacity);
}

EnergyBar::EnergyBar(Style style, float width, Handler onTapped)
    : MenuItem(makeNineSlice("energy_bar_base.png", {width, 0}), std::move(onTapped)), style_(style) {
    const float middle = height() / 2;
    if (style != Style::Profile) {
        const float sunk = style == Style::Result ? 7 : 0;
        put(*this, makeNineSlice("shadow_bg.png", contentSize()), {width / 2, middle - sunk}, -2);
    }

    float right = width - 5;
    if (style == Style::Lobby) {
        const auto plus = makeSprite("yq_ui_main_plus_btn.png");
        fitInto(*plus, {width, height() - 8});
        put(*this, plus, {width - plus->bounds().width / 2 - 4, middle}, 1);
        right = plus->bounds().x - 3;
    }

    const auto circle = makeSprite("yq_ui_energybar_circle.png");
    // The circle is hidden in Lobby but still needed, because its position and width place the
    // icon and the fill.
    put(*this, circle, {0.4f * circle->width(), middle}, 1)->setVisible(style != Style::Lobby);
    energyIcon_ = put(*this, makeSprite("yq_ui_top_energy.png"), circle->position(), 3);

    fillBar_ =
        putLeftAligned(*this, create<ProgressNode>(makeSprite("energy_bar_fill.png")), {circle->width() / 2, middle});
    // Stretches the picture from its left edge to the right limit: with right at 295, x at 25 and
    // a picture 90 wide, the horizontal factor is 3.
    fillBar_->setScale((right - fillBar_->x()) / fillBar_->width(), (height() - 12) / fillBar_->height());

    const float left = energyIcon_->bounds().right();
    maxLabelWidth_ = right - left - 8;
    energyLabel_ = put(*this, makeLabel("", fonts::kMedium, 25), {(left + right) / 2, middle}, 3);
    addUnlimitedEnergyEffects();
}

void EnergyBar::addUnlimitedEnergyEffects() {
    // One parent for the effects lets show() switch them together.
    unlimitedEnergyEffects_ = put(*this, create<Node>(), {}, 2);
    unlimitedEnergyEffects_->setVisible(false);
    if (style_ == Style::Lobby) {
        unlimitedRibbon_ = makeNineSliceFromFile("yq_unlimited_energy.png", {0.9f * width(), 0});
        put(*unlimitedEnergyEffects_, unlimitedRibbon_, {width() / 2, -unlimitedRibbon_->height() / 2});
        putInCenter(*unlimitedRibbon_, makeLabel("Unlimited Energy", fonts::kBold, 15, palette::kEnergyText));
    } else if (style_ == Style::Result) {
        const auto light =
            put(*unlimitedEnergyEffects_, makeSprite("yq_unlimited_light.png"), fillBar_->bounds().center());
        light->setScale(fillBar_->bounds().width / light->width(), height() / light->height());
        put(*unlimitedEnergyEffects_, makeSprite("yq_unlimited_circle.png"), energyIcon_->position());
    }
}

void EnergyBar::refresh(int extraEnergy) {
    EnergyLevel level = EnergyLevel::ofOwnPlayer();
    // Changes only this copy, not the wallet. 9 plus 3 of 10 reads "12/10" on a full bar.
    level.energy += extraEnergy;
    // Instead of "true", the server may send a text, for example how long the energy is unlimited. The bar then shows
    // this text, except in a profile.
    const std::string& said = controller().wallet().unlimitedEnergy();
    if (style_ != Style::Profile && said != "true") level.unlimitedText = said;
    show(level);
}

void EnergyBar::show(const EnergyLevel& level) {
    // A running animation would otherwise go on and overwrite the new level.
    fillBar_->stopActions();
    if (style_ == Style::Lobby && !level.isUnlimited) {
        fillBar_->run(progressTo(1, level.percent()));
    } else {
        fillBar_->setPercentage(level.percent());
    }
    unlimitedEnergyEffects_->setVisible(level.isUnlimited);
    // In Result, the circle among the effects takes the icon's place.
    energyIcon_->setVisible(style_ != Style::Result || !level.isUnlimited);
    energyLabel_->setLocalFontSize(level.fontSize());
    energyLabel_->setString(level.text());
    shrinkToWidth(*energyLabel_, maxLabelWidth_);
}
