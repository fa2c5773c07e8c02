#pragma once

#include "widgets/kit.h"
#include "widgets/pictures/picture_loads.h"

namespace lobby {

// The sponsor's button at the left edge, with a picture and a page that the configuration names.
class PromoButton : public engine::MenuItem {
public:
    PromoButton();

    void updateTournamentPromoButton();

    // Tell the sponsor that the button is seen, if it is: each time the page is built, and at most once in an hour
    // when the player comes back to it.
    void reportFirstSight();
    static void reportReturn();

private:
    void DownloadTournamentPromoButtonImage(const std::string& address);
    void keepToEdge();
    void spawnThread(const std::string& address);

    PictureLoads loads_;
};

}  // namespace lobby
