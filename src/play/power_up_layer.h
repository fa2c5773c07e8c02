#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/layer.h"
#include "engine/widgets/list_view.h"
#include "play/rules/power_up_stock.h"

// The bar of power-up buttons below the board. Each button shows how many of its power-ups the player has left. A tap
// uses one power-up and calls the owner's callback, which applies the effect.
class PowerUPLayer : public engine::Layer, public engine::ListSource, public engine::ListDelegate {
public:
    static engine::Ref<PowerUPLayer> createPowerUPLayer() { return engine::create<PowerUPLayer>(); }
    PowerUPLayer();

    void setList(const std::vector<PowerUPStruct>& powerUps);  // keeps the buttons if names and counts are unchanged
    void setNotifierCallback(std::function<void(const std::string& name)> callback);

    void resetPowerUpUsedMap();  // resets the states of all power-ups, but not their counts
    void disablePowerUp(std::string_view name);
    void optionpressed();
    void disablePowerUps();
    void reloadPowerUpView() { listView_->reload(); }

private:
    int rowCount(engine::ListView& list) override;
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void onRowTapped(engine::ListView& list, engine::ListRow& row) override;
    void animateMinusOne(engine::Vec2 from);

    engine::Size cellSize_;
    engine::Ref<engine::ListView> listView_;
    PowerUpStock powerUpStock_;
    std::function<void(const std::string&)> notifierCallback_;
};
