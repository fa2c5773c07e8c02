#pragma once

#include "widgets/kit.h"
#include "widgets/pictures/picture_loads.h"

class RoundPicture;

namespace lobby {

// Shows the friends who are online, one after the other. A tap opens the list of friends who can be challenged.
class HeadToHeadButton : public engine::MenuItem {
public:
    // The new button is invisible until AnimateHTHButton() shows it.
    HeadToHeadButton();
    ~HeadToHeadButton() override;

    void AnimateHTHButton(bool show);
    // Shows the friends in turn, starting with the first one.
    void startCycle();
    void stopCycle();

private:
    void changeHTHButtonsAvatar();
    void showAvatar(engine::Ref<engine::Texture> picture, bool isOneOfMany);
    void headToHeadButtonSelector();

    engine::Ref<RoundPicture> face_;
    engine::Ref<engine::Node> onlinePlate_;
    int hthAvatarIndex_ = -1;
    PictureLoads avatarLoads_;
};

}  // namespace lobby
