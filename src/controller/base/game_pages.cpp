#include "controller/base/game_pages.h"

#include <algorithm>

#include "engine/device/settings.h"
#include "platform/deployment_config.h"
#include "platform/settings_keys.h"
#include "platform/web/external_urls.h"

bool isGamePage(const std::string& url, const ConfigValues& config) {
    std::vector<std::string> pages{config.tournamentUrl, config.tournamentPromoButtonGotoUrl, config.helpSupportUrl,
                                   quobi::deploymentConfig().text("pages", "home"),
                                   quobi::deploymentConfig().text("pages", "tournaments")};
    for (const char* key : {keys::kFaqUrl, keys::kTutorialUrl, keys::kConditionsUrl, keys::kTermsUrl}) {
        pages.push_back(engine::settings().getText(key));
    }
    const std::string host = quobi::hostOfSecureUrl(url);
    const auto isOnSameHost = [&](const std::string& page) {
        return quobi::hostOfSecureUrl(page) == host || quobi::isHttpsVersionOf(url, page);
    };
    return !host.empty() && std::ranges::any_of(pages, isOnSameHost);
}
