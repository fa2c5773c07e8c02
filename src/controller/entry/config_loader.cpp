/*
 * Fetches the server's time and the game's configuration with two independent requests and spreads
 * the configuration through the game. A configuration goes into config_ first, because the later
 * steps read their values back from there. Then its texts are saved in the settings, its files and
 * pictures are downloaded, and the energy, the tournament registrations and the ads are updated.
 * The screens are refreshed last, so that they show the new state.
 */
#include "controller/entry/config_loader.h"

#include <algorithm>

#include "controller/content/fact_and_legend_files.h"
#include "controller/content/tournament_content.h"
#include "controller/economy/ads.h"
#include "controller/economy/inventory.h"
#include "controller/play/tournaments.h"
#include "controller/role_includes.h"
#include "platform/device/game_helper.h"
#include "platform/web/web_manager.h"
#include "protocol/account/config_requests.h"
#include "talk/clock.h"

using engine::settings;

namespace roles {
namespace {

// An empty logo address is saved as well, so it replaces the address from an earlier
// configuration.
void saveTexts(const GameConfigStruct& config) {
    settings().setText(keys::kSplashLogoUrl, config.splash_screen_logo_url);
    // An empty address keeps the page that an earlier configuration has saved.
    if (!config.next_applaunch_webpage_url.empty()) {
        settings().setText(keys::kNextLaunchPage, config.next_applaunch_webpage_url);
    }
    for (const auto& [key, link] : config.settings_links) settings().setText(key, link);
    // Written after the links, so a key that is in both maps ends up with the share text.
    for (const auto& [key, text] : config.share_texts) settings().setText(key, text);
}

void downloadSharePicture(const GameConfigStruct& config, Downloads& downloads) {
    const auto url = config.share_texts.find(keys::kShareImageUrl);
    if (url == config.share_texts.end()) return;
    const auto savePicture = [](const quobi::QbResponse& response) {
        // Without a body nothing is written, so a picture that was saved earlier stays in place.
        // The callback captures nothing, so it does not matter which objects still exist when the
        // response arrives.
        if (Downloads::hasBody(response)) Downloads::saveFileToDisk("yq_sharecreative.png", response.body());
        GameHelper::getInstance()->printCrashlyticsLog("Configuring::fetchSharePicture");
        quobi::logLine("YARVEL QUIZ", " SHARE VIA IMAGE DOWNLOADED ");
    };
    downloads.getWebPage({.url = url->second, .callback = savePicture});
}

// The buttons of the lobby request the same pictures, but cancel their requests when the lobby closes. With these
// additional requests, the downloads continue.
void downloadButtonPictures(const ConfigValues& values, Downloads& downloads) {
    const auto prefetchIfMissing = [&downloads](const std::string& url) {
        if (!quobi::WebManager::getInstance()->isFileExist(url)) downloads.prefetch(url);
    };
    // A button that the configuration switches off causes no download, even if its picture
    // addresses are filled in.
    if (values.enableTournament) std::ranges::for_each(values.tournamentButtonImages, prefetchIfMissing);
    if (values.showTournamentPromoButton) prefetchIfMissing(values.tournamentPromoButtonImageUrl);
}

}  // namespace

ConfigLoader::ConfigLoader(const CommonRoles& commonRoles, FactAndLegendFiles& factAndLegendFiles,
                           TournamentContent& tournamentContent, Inventory& inventory, Ads& ads,
                           Tournaments& tournaments)
    : Role(commonRoles),
      factAndLegendFiles_(factAndLegendFiles),
      tournamentContent_(tournamentContent),
      inventory_(inventory),
      ads_(ads),
      tournaments_(tournaments) {
    // saveTexts() never empties this entry, so without this handler the page saved for one account
    // would carry over to the next.
    me_.SignalAccountChanged.connect([] { settings().setText(keys::kNextLaunchPage, ""); });
}

void ConfigLoader::syncServerTime() {
    serverTimeRequest_ = RequestUntilAccepted<game_tasks::SyncUTCTimeTask>(
        [](auto& task, const buzz::Jid& gameServer) {
            // Ignores a reply that arrives after the time-out. It could put the clock ahead by its whole delay.
            task.reply_handler.reset();
            task.SyncUTCTime(gameServer);
        },
        [this](bool ok, const GameTimeSyncStruct& times) {
            // The age of the request in seconds: sent at 10000 ms and answered at 10250 ms gives
            // 0.25. The cast comes before the division, because an integer division would cut this
            // to 0.
            const double replySeconds = static_cast<double>(talk_base::Time() - times.monotonic_request_time_ms) / 1000;
            // A failed reply never reaches the clock. If the clock turns the time down, the reply
            // counts as not accepted, just like a failed one.
            return ok && config_.serverClock_.synchronize(static_cast<double>(times.server_time), replySeconds);
        });
}

void ConfigLoader::askForGameConfig() {
    configRequest_ = RequestUntilAccepted<game_tasks::GameConfigTask>(
        [](auto& task, const buzz::Jid& gameServer) { task.AskForGameConfig(gameServer); },
        [this](bool ok, const GameConfigStruct& config) {
            // A failed reply leaves the current configuration untouched.
            if (ok) applyGameConfig(config);
            return ok;
        });
}

void ConfigLoader::applyGameConfig(const GameConfigStruct& config) {
    config_.applyConfig(config);
    saveTexts(config);
    downloadConfiguredContent(config);
    // Empty energy data leaves the inventory as it is. The registrations below are passed on even
    // when they are empty.
    if (!config.energy.empty()) inventory_.updateEnergyInventory(config.energy);
    tournaments_.setTournamentRegistrations(config.tournaments_enrolled);
    // The part about the rewarded video is optional, and without it no ad is loaded here.
    if (config.rewarded_video) ads_.loadAdMobAd(config.rewarded_video->appid, config.rewarded_video->unitid);
    updateScreensFromConfig();
}

void ConfigLoader::downloadConfiguredContent(const GameConfigStruct& config) {
    const ConfigValues& values = config_.configValues();
    // Deletes the old files first, so that those that are still in use are downloaded again.
    tournamentContent_.deleteFileWithUrls(config.delete_url_file);
    const std::string& logo = values.splashScreenLogoUrl;
    // An existing file is kept, so a new picture under the same address is only fetched here if
    // the old file has been deleted before.
    if (!logo.empty() && !quobi::WebManager::getInstance()->isFileExist(logo)) {
        tournamentContent_.downloadImageWithUrl(logo);
    }
    tournamentContent_.downloadFilesFromGameConfig(config.files);
    tournamentContent_.downloadTournamentAssets(config.tournaments_theme_url);
    tournamentContent_.downloadTournamentAssets(config.tournaments_cloud_image_url);
    if (!config.tournaments_theme_url.empty()) tournamentContent_.onTournamentBackgroundRecieved();

    factAndLegendFiles_.downloadFileFrom(values.interestingFactUrl, keys::kFactsFile, values.interestingFactFileHash);
    factAndLegendFiles_.downloadFileFrom(values.legendUrl, keys::kLegendsFile, values.legendFileHash);
    downloadSharePicture(config, downloads_);
    downloadButtonPictures(values, downloads_);
}

void ConfigLoader::updateScreensFromConfig() {
    // The splash screen may already be gone when the configuration arrives, so null is a normal
    // case.
    if (auto* splash = screen_.runningSplash()) splash->switchScene();
    tournaments_.updateTournamentButton();
    tournaments_.updateTournamentPromoButton();
    screen_.refreshUIWithConfig();
    ads_.rewardButtonConfigChange(config_.getRewardedVideoButtonState(), config_.getFreeEnergyButtonState());
}

}  // namespace roles
