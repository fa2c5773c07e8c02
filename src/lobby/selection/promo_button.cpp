#include "lobby/selection/promo_button.h"

#include "engine/device/http.h"
#include "lobby/lobby_kit.h"
#include "lobby/selection/configured_page.h"
#include "platform/web/web_address.h"
#include "widgets/errands/reports.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float kImpressionTimeout = 5;

void tournamentPromoButtonSelector() {
    openConfiguredPage(config().tournamentPromoButtonGotoUrl, "Please Come After Some Time");
}

}  // namespace

PromoButton::PromoButton() : MenuItem(Sprite::fromFile("loadingicon.png"), tournamentPromoButtonSelector) {
    keepToEdge();
}

void PromoButton::updateTournamentPromoButton() {
    offer(*this, config().showTournamentPromoButton);
    if (isVisible()) DownloadTournamentPromoButtonImage(config().tournamentPromoButtonImageUrl);
}

void PromoButton::DownloadTournamentPromoButtonImage(const std::string& address) {
    if (address.empty()) return;
    loads_.cancelAll();
    loads_.load(address, [this](Ref<Texture> picture) {
        setNormalPicture(Sprite::fromTexture(std::move(picture)));
        keepToEdge();
    });
}

void PromoButton::keepToEdge() { setX(0.05f * visibleSize().width + width() / 2); }

void PromoButton::reportFirstSight() {
    const std::string address = impressionAddress(lobbyPageTitle());
    if (config().showTournamentPromoButton && quobi::isWebAddress(address)) spawnThread(address);
}

// Requests the URL and ignores the reply. Cancels the request after `kImpressionTimeout`.
void PromoButton::spawnThread(const std::string& address) {
    scheduleOnce("impression", kImpressionTimeout, [request = httpGet(address)] { cancelHttp(request); });
}

void PromoButton::reportReturn() {
    if (config().showTournamentPromoButton) reportImpression(lobbyPageTitle());
}

}  // namespace lobby
