#pragma once

#include <functional>

#include "engine/widgets/check_box.h"

// "PUBLISH FOR NEARBY" between its icon and a check box, which begins as the stored setting says. It has no size: its
// position is the middle of the text.
//
//     row_ = put(*panel, create<NearbyRow>([this](bool checked) { publish(checked); }), {x, y});
class NearbyRow : public engine::Node {
public:
    // A tap has changed the box already; an owner that waits for a confirmation sets it back.
    explicit NearbyRow(std::function<void(bool checked)> whenTapped);

    void setChecked(bool checked) { checkBox_->setSelected(checked); }
    bool isChecked() const { return checkBox_->isSelected(); }

private:
    engine::Ref<engine::CheckBox> checkBox_;
};
