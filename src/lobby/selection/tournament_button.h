#pragma once

#include <map>
#include <string>

#include "controller/base/downloads.h"
#include "widgets/kit.h"

namespace lobby {

// Shows the pictures of the tournaments in turn, and opens the tournament page. The button is visible only if the
// configuration enables it.
class TournamentButton : public engine::MenuItem {
public:
    // `top` is the middle of the button's upper edge.
    explicit TournamentButton(engine::Vec2 top);

    void updateTournamentButton();
    // Downloads the background picture of the button. The pictures of the tournaments are shown in front of it.
    void DownloadTournamentButtonImage(const std::string& url);

private:
    void animateTournamentButton();
    void changeTournamentButtonImage();
    void downloadPoster(const std::string& url);
    void showPoster(const engine::Ref<engine::Texture>& picture);  // ignores null

    engine::Vec2 restPosition_;
    engine::Ref<engine::Sprite> basePicture_;
    engine::Ref<engine::Sprite> poster_;
    engine::Ref<engine::ClippingNode> posterClippingNode_;
    // The pictures by URL. An entry is null while its picture is being downloaded, or if the file is not a picture.
    std::map<std::string, engine::Ref<engine::Texture>> postersByUrl_;
    // The latest download, which must end or stall before the next one starts. A download has a high priority, and
    // continues after the lobby has closed if ConfigLoader has requested the same picture. Several downloads could then
    // delay the pictures of the first questions.
    int posterRequestId_ = 0;
    int tournamentImageIndex_ = -1;
    roles::Downloads downloads_;
};

}  // namespace lobby
