#pragma once

#include <string>

#include "engine/pictures/progress_node.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// The values that an EnergyBar shows.
struct EnergyLevel {
    int energy = 0;
    int capacity = 0;
    bool isUnlimited = false;
    std::string unlimitedText = "Unlimited";

    static EnergyLevel ofOwnPlayer();

    float percent() const;
    std::string text() const;
    int fontSize() const { return capacity < 100 ? 25 : 22; }
};

// Shows an energy level as a bar. In a menu, it is also a button.
//
//     energyBar_ = create<EnergyBar>(EnergyBar::Style::Lobby, 0.3f * width(), [this] { openStore(); });
//     energyBar_->refresh();
class EnergyBar : public engine::MenuItem {
public:
    // Lobby: has a plus sign, animates changes of the level, and shows a ribbon while the energy is unlimited. Result:
    // glows while the energy is unlimited. Profile: has none of these effects.
    enum class Style { Lobby, Profile, Result };

    EnergyBar(Style style, float width, Handler onTapped = {});

    // Shows the player's energy plus `extraEnergy`.
    void refresh(int extraEnergy = 0);
    void show(const EnergyLevel& level);

    // Returns the position of the energy icon in world coordinates.
    engine::Vec2 iconWorldPosition() const { return toWorld(energyIcon_->position()); }
    // Returns how far the ribbon extends below the bar. Returns 0 if no ribbon is visible.
    float ribbonOverhang() const {
        return unlimitedRibbon_ && unlimitedEnergyEffects_->isVisible() ? unlimitedRibbon_->height() : 0;
    }

private:
    void addUnlimitedEnergyEffects();

    Style style_;
    engine::Ref<engine::ProgressNode> fillBar_;
    engine::Ref<engine::Sprite> energyIcon_;
    engine::Ref<QuobiLabel> energyLabel_;
    engine::Ref<engine::Node> unlimitedEnergyEffects_;
    engine::Ref<engine::Node> unlimitedRibbon_;
    float maxLabelWidth_ = 0;
};
