#pragma once

#include <functional>

#include "dialogs/energy/friend_selection.h"
#include "engine/widgets/check_box.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/picture_downloads.h"

// A row with a friend's picture and name, and a check box to ask this friend for energy.
class FriendRow : public CustomTableViewCell {
public:
    static constexpr engine::Size kSize{504, 95};

    FriendRow(const FriendRowData& data, PictureDownloads& downloads, std::function<void(int index)> onToggled);

    void setSelected(bool selected) { checkBox_->setSelected(selected); }

private:
    engine::Ref<engine::CheckBox> checkBox_;
};

// Creates a check box from a picture of the empty box and a picture of the selected box.
engine::Ref<engine::CheckBox> makeCheckBox(const char* emptyFrameName, const char* selectedFrameName,
                                           engine::CheckBox::Handler onTapped);
