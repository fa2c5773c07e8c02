#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "engine/engine.h"

// An example of a screen that is written with the engine: a panel slides in over a dimmed screen. It contains a list of
// friends, a bar that counts down, and a menu.
namespace example {

class FriendsPanel : public engine::Layer, public engine::ListSource, public engine::ListDelegate {
public:
    explicit FriendsPanel(std::vector<std::string> names);

    void onEnterStage() override;

    std::vector<std::string> invitedNames;
    int secondsLeft = 10;

private:
    int rowCount(engine::ListView& list) override;
    engine::Size rowSize(engine::ListView& list, int index) override;
    engine::Ref<engine::ListRow> makeRow(engine::ListView& list, int index) override;
    void onRowTapped(engine::ListView& list, engine::ListRow& row) override;
    void countDown();
    void slideOut();

    std::vector<std::string> names_;
    engine::Ref<engine::NineSlice> panel_;
    engine::Ref<engine::ListView> list_;
    engine::Ref<engine::ProgressNode> timeBar_;
};

}  // namespace example
