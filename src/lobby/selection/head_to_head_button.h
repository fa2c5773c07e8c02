#pragma once

#include "widgets/kit.h"
#include "widgets/pictures/picture_loads.h"

class RoundPicture;

namespace lobby {

// Shows the friends who are online, one after the other, and opens the list in which they can be challenged.
class HeadToHeadButton : public engine::MenuItem {
public:
    // Shrunk to nothing, until it is animated into view.
    HeadToHeadButton();
    ~HeadToHeadButton() override;

    void AnimateHTHButton(bool show);
    // From the first friend on.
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
