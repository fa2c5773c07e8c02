#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/edit_box.h"
#include "widgets/pictures/round_picture.h"

// Lets a guest choose a name and one of the game's avatars. The button "LET'S PLAY" and a touch outside the dialog send
// both to the controller, which publishes them and removes the dialog. Without a connection, the dialog shows a message
// and stays open.
class GuestNamePopUp : public PopUpDialogOf<GuestNameDialog> {
public:
    GuestNamePopUp();

    // Shows the player's current picture, unless the player has chosen an avatar. The controller calls this when the
    // picture arrives after the dialog has opened.
    void refreshPlayerAvatar() override;

    bool prepareToCloseOnTouchOutside() override { return trySubmitNameAndAvatar(); }

private:
    void addAvatarChooser(engine::Node& panel);
    void changeAvatarButtonSelector(int step);
    void editGuestNameGoButtonSelector();
    bool hasEnteredName() const;
    bool trySubmitNameAndAvatar();  // returns false if there is no connection

    engine::Ref<RoundPicture> avatarPicture_;
    engine::Ref<engine::EditBox> guestNameBox_;
    int avatarIndex_ = 1;
    std::string selectedAvatarPath_;  // empty until the player chooses an avatar
};
