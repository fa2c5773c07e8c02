/*
 * Builds and sends the reports about pages seen and rounds finished. A page title passes through
 * impressionUrl, which joins it with the player's JID and the configured campaign, and
 * reportImpression fetches the result unless it is empty. The round report takes its number from a
 * counter in the device settings instead.
 */
#include "widgets/actions/reports.h"

#include "controller/base/analytics.h"
#include "controller/base/game_config.h"
#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "engine/device/settings.h"
#include "platform/deployment_config.h"
#include "platform/settings_keys.h"
#include "platform/web/lifetimes.h"
#include "platform/web/web_manager.h"
#include "talk/url_encode.h"

std::string encodeQueryValue(std::string_view text) {
    std::string value;
    // Encodes byte by byte, so a UTF-8 character of several bytes goes through UrlEncodeString in
    // pieces.
    for (const char& c : text) value += c == '@' || c == '/' ? std::string{c} : talk_base::UrlEncodeString({&c, 1});
    return value;
}

std::string impressionUrl(std::string_view pageTitle) {
    const std::string& sponsor = controller().config().configValues().brandImpressionsUrl;
    if (sponsor.empty() || !controller().me().getMineInfo()) return "";
    // The title is appended as it is, so external text in it must go through encodeQueryValue
    // first.
    return sponsor + "userid=" + encodeQueryValue(controller().me().myJid()) +
           "&source_campaign=" + quobi::deploymentConfig().text("sponsor", "campaign") +
           "&page_title=" + std::string(pageTitle);
}

void reportImpression(std::string_view pageTitle) {
    const std::string url = impressionUrl(pageTitle);
    if (!url.empty()) quobi::WebManager::getInstance()->fetchWebPage({.url = url, .ttl = lifetimes::kHour});
}

std::string lobbyPageTitle() { return quobi::deploymentConfig().text("sponsor", "lobby_page"); }

void reportRoundComplete() {
    const int games = engine::settings().getInt(keys::kGamesPerSession);
    if (games <= 0) return;
    controller().analytics().logAnalyticsEvent(
        "Round_Complete", {{"Number of Games", controller().analytics().getrRangeForGamesPerSession(games)}});
    engine::settings().setInt(keys::kGamesPerSession, 0);
}
