#pragma once

#include <functional>

#include "dialogs/energy/friend_selection.h"
#include "engine/widgets/check_box.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/picture_loads.h"

// A friend who can be asked for energy: picture, name and a check box.
class FriendRow : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{504, 95};

    FriendRow(const ShownFriend& shown, PictureLoads& loads, std::function<void(int index)> toggled);

    void setTicked(bool ticked) { checkBox_->setSelected(ticked); }

private:
    engine::Ref<engine::CheckBox> checkBox_;
};

// The dialog's check boxes are of two pictures each.
engine::Ref<engine::CheckBox> makeCheckBox(const char* empty, const char* ticked, engine::CheckBox::Handler whenTapped);
