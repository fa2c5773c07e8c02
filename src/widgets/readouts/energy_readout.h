#pragma once

#include <string>

#include "engine/pictures/progress_node.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// The player's energy as a bar shows it.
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

// The energy bar. In a menu it is a button; elsewhere it only shows.
//
//     energy_ = create<EnergyReadout>(EnergyReadout::Look::Lobby, 0.3f * width(), [this] { openStore(); });
//     energy_->refresh();
class EnergyReadout : public engine::MenuItem {
public:
    // Lobby: with a plus sign, and a ribbon while energy is unlimited. Profile: plain, and filled at once.
    enum class Look { Lobby, Profile, Result };

    EnergyReadout(Look look, float width, Handler whenTapped = {});

    // With what the controller knows, and `extra` on top.
    void refresh(int extra = 0);
    void show(const EnergyReading& reading);

    // Where energy flies from and to.
    engine::Vec2 iconInWorld() const { return toWorld(icon_->position()); }
    // How far the ribbon hangs down from the bar at present.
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
