/*
 * Shows the sponsor's button and reports to the sponsor that it was seen. Visibility, picture and
 * web page are read from the configuration at the time of each call. updateTournamentPromoButton()
 * settles the visibility first, so a hidden button downloads nothing.
 */
#include "lobby/selection/promo_button.h"

#include "engine/device/http.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/configured_page.h"
#include "platform/web/external_urls.h"
#include "widgets/actions/reports.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kImpressionTimeout = 5;

void tournamentPromoButtonSelector() {
    openConfiguredPage(config().tournamentPromoButtonGotoUrl, "Please Come After Some Time");
}

}  // namespace

PromoButton::PromoButton() : MenuItem(Sprite::fromFile("loadingicon.png"), tournamentPromoButtonSelector) {
    alignToLeftEdge();
}

void PromoButton::updateTournamentPromoButton() {
    setAvailable(*this, config().showTournamentPromoButton);
    if (isVisible()) DownloadTournamentPromoButtonImage(config().tournamentPromoButtonImageUrl);
}

void PromoButton::DownloadTournamentPromoButtonImage(const std::string& url) {
    if (url.empty()) return;
    // Without this, an earlier, slower download could finish last and replace the newer picture.
    downloads_.cancelAll();
    downloads_.load(url, [this](Ref<Texture> picture) {
        setNormalPicture(Sprite::fromTexture(std::move(picture)));
        // The new picture can have another width, and x is the button's center. On a screen 720
        // wide, a button 100 wide gets x = 36 + 50 = 86, and its left edge stays at 36.
        alignToLeftEdge();
    });
}

void PromoButton::alignToLeftEdge() { setX(0.05f * visibleSize().width + width() / 2); }

void PromoButton::reportFirstImpression() {
    const std::string url = impressionUrl(lobbyPageTitle());
    if (config().showTournamentPromoButton && quobi::isWebUrl(url)) spawnThread(url);
}

// Requests the URL and ignores the reply. Cancels the request after `kImpressionTimeout`.
void PromoButton::spawnThread(const std::string& url) {
    scheduleOnce("impression", kImpressionTimeout, [request = httpGet(url)] { cancelHttpRequest(request); });
}

void PromoButton::reportRepeatedImpression() {
    if (config().showTournamentPromoButton) reportImpression(lobbyPageTitle());
}

}  // namespace lobby
