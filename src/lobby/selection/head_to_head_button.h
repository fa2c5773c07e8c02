#pragma once

#include "widgets/kit.h"
#include "widgets/pictures/picture_downloads.h"

class RoundPicture;

namespace lobby {

// Shows the friends who are online, one after the other. If the player is logged in with Facebook, a tap opens the list
// of friends who can be challenged.
class HeadToHeadButton : public engine::MenuItem {
public:
    // The new button is invisible until AnimateHTHButton() shows it.
    HeadToHeadButton();
    ~HeadToHeadButton() override;

    void AnimateHTHButton(bool show);
    // Shows the friends in turn, starting with the first one.
    void startFriendSlideshow();
    void stopFriendSlideshow();

private:
    void changeHTHButtonsAvatar();
    void showAvatar(engine::Ref<engine::Texture> picture, bool isAnimated);
    void headToHeadButtonSelector();

    engine::Ref<RoundPicture> friendPicture_;
    engine::Ref<engine::Node> onlineBadge_;
    int shownFriendIndex_ = -1;
    PictureDownloads avatarDownloads_;
};

}  // namespace lobby
