#pragma once

#include <string>

#include "engine/pictures/progress_node.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// The values that an EnergyBar shows.
struct EnergyReading {
    int energy = 0;
    int capacity = 0;
    bool unlimited = false;
    std::string unlimitedText = "Unlimited";

    static EnergyReading ofPlayer();

    float percent() const;
    std::string text() const;
    int fontSize() const { return capacity < 100 ? 25 : 22; }
};

// Shows an energy level as a bar. In a menu, it is also a button.
//
//     energyBar_ = create<EnergyBar>(EnergyBar::Style::Lobby, 0.3f * width(), [this] { openStore(); });
//     energyBar_->refresh();
class EnergyReadout : public engine::MenuItem {
public:
    // Lobby: has a plus sign, animates changes of the level, and shows a ribbon while the energy is unlimited. Result:
    // glows while the energy is unlimited. Profile: has none of these effects.
    enum class Look { Lobby, Profile, Result };

    EnergyReadout(Look look, float width, Handler whenTapped = {});

    // Shows the player's energy plus `extraEnergy`.
    void refresh(int extra = 0);
    void show(const EnergyReading& reading);

    // Returns the position at which energy animations start or end.
    engine::Vec2 iconInWorld() const { return toWorld(icon_->position()); }
    // Returns how far the ribbon extends below the bar. Returns 0 if no ribbon is visible.
    float overhang() const { return ribbon_ && unlimitedMarks_->isVisible() ? ribbon_->height() : 0; }

private:
    void addUnlimitedMarks();

    Look look_;
    engine::Ref<engine::ProgressNode> fill_;
    engine::Ref<engine::Sprite> icon_;
    engine::Ref<QuobiLabel> label_;
    engine::Ref<engine::Node> unlimitedMarks_;
    engine::Ref<engine::Node> ribbon_;
    float labelRoom_ = 0;
};
