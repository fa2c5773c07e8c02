#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "widgets/pictures/round_picture.h"

// A guest chooses a name and one of the game's avatars. The button and a touch outside hand both to the controller,
// which publishes them and removes the dialog. Without a connection it says so and stays.
class GuestNamePopUp : public PopUpDialogOf<GuestNameDialog> {
public:
    GuestNamePopUp();

    // Shows the player's own picture, unless another has been chosen. It may come after the dialog has opened.
    void refreshPlayerAvatar() override;

    bool touchedOutside() override { return handOver(); }

private:
    void addAvatarChooser(engine::Node& panel);
    void changeAvatarButtonSelector(int step);
    void editGuestNameGoButtonSelector();
    bool hasName() const;
    bool handOver();  // false without a connection

    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::EditBox> guestNameBox_;
    int avatarIndex_ = 1;
    std::string selectedAvatarPath_;  // empty until an arrow is used
};
