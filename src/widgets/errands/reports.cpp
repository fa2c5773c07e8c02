/*
 * Tells the sponsor about pages seen and the analytics about rounds finished. An impression needs
 * a configured sponsor and the player's data; without either, impressionAddress returns an empty
 * string and reportImpression sends nothing. The count of games lives in the device settings, from
 * where reportRoundComplete takes and clears it.
 */
#include "widgets/errands/reports.h"

#include "controller/base/analytics.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "engine/device/settings.h"
#include "platform/deployment.h"
#include "platform/settings_keys.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "talk/url_encode.h"

std::string asQueryValue(std::string_view text) {
    std::string value;
    for (const char& c : text) value += c == '@' || c == '/' ? std::string{c} : talk_base::UrlEncodeString({&c, 1});
    return value;
}

std::string impressionAddress(std::string_view pageTitle) {
    const std::string& sponsor = controller().config().configValues().brandImpressionsUrl;
    if (sponsor.empty() || !controller().me().getMineInfo()) return "";
    // "userid=" follows the configured address directly, so that address must already end in a way
    // that lets a query parameter follow.
    return sponsor + "userid=" + asQueryValue(controller().me().myJid()) +
           "&source_campaign=" + quobi::deployment().text("sponsor", "campaign") +
           "&page_title=" + std::string(pageTitle);
}

void reportImpression(std::string_view pageTitle) {
    const std::string address = impressionAddress(pageTitle);
    if (!address.empty()) quobi::WebManager::getInstance()->fetchWebPage({.url = address, .ttl = lifetimes::kHour});
}

std::string lobbyPageTitle() { return quobi::deployment().text("sponsor", "lobby_page"); }

void reportRoundComplete() {
    const int games = engine::settings().getInt(keys::kGamesPerSession);
    if (games <= 0) return;
    controller().analytics().logAnalyticsEvent(
        "Round_Complete", {{"Number of Games", controller().analytics().getrRangeForGamesPerSession(games)}});
    // Clearing the count makes a second call return early until new games are counted, so no game
    // is reported twice.
    engine::settings().setInt(keys::kGamesPerSession, 0);
}
