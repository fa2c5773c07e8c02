#pragma once

#include <functional>

#include "engine/widgets/check_box.h"

// A check box with an icon and the text "PUBLISH FOR NEARBY". Its initial state comes from the saved setting. The node
// has no size; its position is the center of the text.
//
//     publishNearby_ = put(*panel, create<PublishNearbyCheckBox>([this](bool checked) { publish(checked); }), {x, y});
class PublishNearbyCheckBox : public engine::Node {
public:
    // `onToggled` is called after a tap has already changed the check box. If the change then fails, call `setChecked`
    // to restore the previous state.
    explicit PublishNearbyCheckBox(std::function<void(bool checked)> onToggled);

    void setChecked(bool checked) { checkBox_->setSelected(checked); }
    bool isChecked() const { return checkBox_->isSelected(); }

private:
    engine::Ref<engine::CheckBox> checkBox_;
};
