#pragma once

#include <string>

#include "engine/pictures/sprite.h"
#include "widgets/kit/quobi_label.h"

// A box with one value of a player's statistics, and a heading above the box. The node has no size; its position is the
// center of the box.
class StatBox : public engine::Node {
public:
    enum class Unit { None, Coins };

    explicit StatBox(const std::string& heading, Unit unit = Unit::None);

    void setValue(const std::string& value);

private:
    engine::Ref<QuobiLabel> valueLabel_;
    engine::Ref<engine::Sprite> coinIcon_;
};
