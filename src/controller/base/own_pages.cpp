/*
 * Compares the secure host of an address with those of known pages, which come from the server's
 * configuration, the deployment and the stored settings.
 */
#include "controller/base/own_pages.h"

#include <algorithm>

#include "engine/device/settings.h"
#include "platform/deployment.h"
#include "platform/settings_keys.h"
#include "platform/web/web_address.h"

bool isOwnPage(const std::string& address, const ConfigValues& config) {
    std::vector<std::string> pages{config.tournamentUrl, config.tournamentPromoButtonGotoUrl, config.helpSupportUrl,
                                   quobi::deployment().text("pages", "home"),
                                   quobi::deployment().text("pages", "tournaments")};
    for (const char* key : {keys::kFaqUrl, keys::kTutorialUrl, keys::kConditionsUrl, keys::kTermsUrl}) {
        pages.push_back(engine::settings().getText(key));
    }
    const std::string host = quobi::secureHostOf(address);
    // Pages that are not set may have an empty host, so an address without a secure host must be
    // refused before the comparison, or it could match them.
    return !host.empty() &&
           std::ranges::any_of(pages, [&](const std::string& page) { return quobi::secureHostOf(page) == host; });
}
