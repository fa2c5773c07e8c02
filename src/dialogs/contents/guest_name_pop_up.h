#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "widgets/pictures/round_picture.h"

// Lets a guest choose a name and one of the game's avatars. The button "LET'S PLAY", which requires a name, and a touch
// outside the dialog submit the changes and close the dialog. Without a connection, changes cannot be submitted, and
// the dialog stays open.
class GuestNamePopUp : public PopUpDialogOf<GuestNameDialog> {
public:
    GuestNamePopUp();

    // Shows the player's current picture, unless the player has chosen an avatar.
    void refreshPlayerAvatar() override;

    bool prepareToCloseOnTouchOutside() override { return trySubmitNameAndAvatar(); }

private:
    void addAvatarChooser(engine::Node& panel);
    void changeAvatarButtonSelector(int step);
    void editGuestNameGoButtonSelector();
    bool hasEnteredName() const;
    bool trySubmitNameAndAvatar();  // returns false if changes cannot be sent without a connection

    engine::Ref<RoundPicture> avatarPicture_;
    engine::Ref<engine::EditBox> guestNameBox_;
    int avatarIndex_ = 1;
    std::string selectedAvatarPath_;  // empty until the player chooses an avatar
};
