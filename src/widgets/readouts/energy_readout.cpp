/*
 * Draws an energy bar with a text and, in some looks, extra marks for unlimited energy. Control
 * runs from refresh() through ofPlayer() to show(), and the reading passed along is a plain value,
 * so a caller may also fill one in and call show() directly. percent() keeps the bar between 0 and
 * 100, while text() prints the numbers as they are. Both ignore the numbers when the energy is
 * unlimited.
 */
#include "widgets/readouts/energy_readout.h"

#include <algorithm>

#include "controller/base/game_config.h"
#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "platform/text/read_number.h"
#include "widgets/kit.h"

using namespace engine;

EnergyReading EnergyReading::ofPlayer() {
    GameController& controller = *GameController::getDelegate();
    return {quobi::readNumber(controller.wallet().getMyEnergy()), controller.config().getEnergyCapacity(),
            controller.wallet().hasUnlimitedEnergy()};
}

float EnergyReading::percent() const {
    if (unlimited) return 100;
    // Comes before the comparison with capacity, so that 0 of 0 gives an empty bar and not a full
    // one.
    if (energy <= 0) return 0;
    return energy >= capacity ? 100 : 100 * static_cast<float>(energy) / static_cast<float>(capacity);
}

std::string EnergyReading::text() const {
    return unlimited ? unlimitedText : std::to_string(energy) + "/" + std::to_string(capacity);
}

EnergyReadout::EnergyReadout(Look look, float width, Handler whenTapped)
    : MenuItem(makeNineSlice("energy_bar_base.png", {width, 0}), std::move(whenTapped)), look_(look) {
    const float middle = height() / 2;
    if (look != Look::Profile) {
        const float sunk = look == Look::Result ? 7 : 0;
        put(*this, makeNineSlice("shadow_bg.png", contentSize()), {width / 2, middle - sunk}, -2);
    }

    float right = width - 5;
    if (look == Look::Lobby) {
        const auto plus = makeSprite("yq_ui_main_plus_btn.png");
        fitInto(*plus, {width, height() - 8});
        put(*this, plus, {width - plus->bounds().width / 2 - 4, middle}, 1);
        right = plus->bounds().x - 3;
    }

    const auto circle = makeSprite("yq_ui_energybar_circle.png");
    put(*this, circle, {0.4f * circle->width(), middle}, 1)->setVisible(look != Look::Lobby);
    icon_ = put(*this, makeSprite("yq_ui_top_energy.png"), circle->position(), 3);

    fill_ = putFromLeft(*this, create<ProgressNode>(makeSprite("energy_bar_fill.png")), {circle->width() / 2, middle});
    fill_->setScale((right - fill_->x()) / fill_->width(), (height() - 12) / fill_->height());

    const float left = icon_->bounds().right();
    // Leaves 4 free on each side of the centered label: from 60 to 260, the center is 160 and the
    // room 192.
    labelRoom_ = right - left - 8;
    label_ = put(*this, makeLabel("", fonts::kMedium, 25), {(left + right) / 2, middle}, 3);
    // Needs the finished fill and icon, as the marks for Result use their bounds and position.
    addUnlimitedMarks();
}

void EnergyReadout::addUnlimitedMarks() {
    unlimitedMarks_ = put(*this, create<Node>(), {}, 2);
    unlimitedMarks_->setVisible(false);
    if (look_ == Look::Lobby) {
        ribbon_ = makeNineSliceOfFile("yq_unlimited_energy.png", {0.9f * width(), 0});
        // The center lies half the ribbon's height below 0, so its upper edge meets the bar's
        // lower edge.
        put(*unlimitedMarks_, ribbon_, {width() / 2, -ribbon_->height() / 2});
        putInMiddle(*ribbon_, makeLabel("Unlimited Energy", fonts::kBold, 15, palette::kEnergyText));
    } else if (look_ == Look::Result) {
        const auto light = put(*unlimitedMarks_, makeSprite("yq_unlimited_light.png"), fill_->bounds().middle());
        light->setScale(fill_->bounds().width / light->width(), height() / light->height());
        put(*unlimitedMarks_, makeSprite("yq_unlimited_circle.png"), icon_->position());
    }
}

void EnergyReadout::refresh(int extra) {
    EnergyReading reading = EnergyReading::ofPlayer();
    reading.energy += extra;
    // Instead of "true", the server may send a text, for example how long the energy is unlimited. The bar then shows
    // this text.
    const std::string& said = controller().wallet().unlimitedEnergy();
    // This also runs when the energy is limited, but has no effect then, since text() reads
    // unlimitedText only for unlimited energy.
    if (look_ != Look::Profile && said != "true") reading.unlimitedText = said;
    show(reading);
}

void EnergyReadout::show(const EnergyReading& reading) {
    // Ends an animation from an earlier call, which would otherwise move the fill away from the
    // new value.
    fill_->stopActions();
    // Only a limited level in Lobby is animated, over one second; in the other cases the fill
    // jumps.
    if (look_ == Look::Lobby && !reading.unlimited) {
        fill_->run(progressTo(1, reading.percent()));
    } else {
        fill_->setPercentage(reading.percent());
    }
    unlimitedMarks_->setVisible(reading.unlimited);
    icon_->setVisible(look_ != Look::Result || !reading.unlimited);
    label_->setLocalFontSize(reading.fontSize());
    label_->setString(reading.text());
    shrinkToWidth(*label_, labelRoom_);
}
