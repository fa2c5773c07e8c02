#pragma once

#include <map>
#include <string>

#include "controller/base/downloads.h"
#include "widgets/kit.h"

namespace lobby {

// Shows the server's pictures of its tournaments in turn, and opens their page. It is there only while the
// configuration says so.
class TournamentButton : public engine::MenuItem {
public:
    // It hangs with the middle of its upper edge at `top`, and comes back there from every bounce.
    explicit TournamentButton(engine::Vec2 top);

    void updateTournamentButton();
    // The picture behind those that take turns.
    void DownloadTournamentButtonImage(const std::string& address);

private:
    void animateTournamentButton();
    void changeTournamentButtonImage();
    void fetchPoster(const std::string& address);
    void showPoster(const engine::Ref<engine::Texture>& picture);  // null changes nothing

    engine::Vec2 restingPlace_;
    engine::Ref<engine::Sprite> holder_;
    engine::Ref<engine::Sprite> poster_;
    engine::Ref<engine::ClippingNode> window_;
    // By address; null while it is on its way, and when it is no picture.
    std::map<std::string, engine::Ref<engine::Texture>> posters_;
    int tournamentImageIndex_ = -1;
    roles::Downloads downloads_;
};

}  // namespace lobby
