#pragma once

#include "widgets/kit.h"
#include "widgets/pictures/picture_downloads.h"

namespace lobby {

// The sponsor's button at the left edge. Its picture and its web page come from the configuration.
class PromoButton : public engine::MenuItem {
public:
    PromoButton();

    void updateTournamentPromoButton();

    // Report to the sponsor that the player sees the button. Call reportFirstImpression() when the page has been
    // created, and reportRepeatedImpression() when the player returns to the page. reportRepeatedImpression() sends at
    // most one successful report per hour.
    void reportFirstImpression();
    static void reportRepeatedImpression();

private:
    void DownloadTournamentPromoButtonImage(const std::string& url);
    void alignToLeftEdge();
    void spawnThread(const std::string& url);

    PictureDownloads downloads_;
};

}  // namespace lobby
