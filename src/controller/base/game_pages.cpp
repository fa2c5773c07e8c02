/*
 * Decides whether a URL belongs to the game by comparing it with the tournament page of the
 * configuration and two pages of the deployment settings.
 */
#include "controller/base/game_pages.h"

#include <algorithm>

#include "platform/deployment_config.h"
#include "platform/web/external_urls.h"

bool isGamePage(const std::string& url, const ConfigValues& config) {
    const std::string pages[] = {config.tournamentUrl, quobi::deploymentConfig().text("pages", "home"),
                                 quobi::deploymentConfig().text("pages", "tournaments")};
    const std::string host = quobi::hostOfSecureUrl(url);
    const auto isOnSameHost = [&](const std::string& page) {
        return quobi::hostOfSecureUrl(page) == host || quobi::isHttpsVersionOf(url, page);
    };
    // Without the test for an empty host, a URL without a secure host would match any page that
    // has none either.
    return !host.empty() && std::ranges::any_of(pages, isOnSameHost);
}
