/*
 * Copies a configuration from the server into ConfigValues and fills gaps on the way. Some empty
 * texts get a default, while a few missing values leave those of an earlier configuration in
 * place. The energy values stay text and are converted to numbers when they are read.
 */
#include "controller/base/game_config.h"

#include <cmath>

#include "engine/device/device_clock.h"
#include "platform/text/read_number.h"
#include "protocol/account/game_config.h"

namespace roles {
namespace {

std::string textOrDefault(const std::string& text, const char* defaultText) {
    // Only an empty text counts as missing, so "0" is kept as it is.
    return text.empty() ? defaultText : text;
}

}  // namespace

// Rounds to the nearest second: a device at 1005.6 and a server at 1000.0 give 6. The result is
// negative if the device is behind, and about 0 until the server's time is known.
std::int64_t GameConfig::getTimeDiff() const { return std::llround(engine::unixTime() - exactServerTimeSeconds()); }

void GameConfig::applyConfig(const GameConfigStruct& config) {
    applyRules(config);
    applyContent(config);
    applyButtons(config);
}

void GameConfig::applyRules(const GameConfigStruct& config) {
    const EnergyData& energy = config.energy_data;
    // Unlike the two values below, the capacity is also replaced if it reads as 0: "0" becomes
    // "1", and "5" stays "5". After a configuration has been applied, the capacity is therefore
    // not 0.
    configValues_.energyCapacity = quobi::readNumber(energy.max_energy) == 0 ? "1" : energy.max_energy;
    configValues_.energyForPublic = textOrDefault(energy.public_energy, "1");
    configValues_.energyForParty = textOrDefault(energy.party_energy, "1");
    configValues_.minimumBid = config.minimumbid;
    configValues_.loginDetails = config.login_details;
    configValues_.tapjoyCoinEnabled = config.tapjoyenabledcoin;
    configValues_.tapjoyEnergyEnabled = config.tapjoyenabledenergy;
    // Without a value, the earlier video configuration stays, whereas loginDetails above is
    // overwritten even if the new configuration has none.
    if (config.rewarded_video) configValues_.rewardedVideoConfig = config.rewarded_video;
}

void GameConfig::applyContent(const GameConfigStruct& config) {
    configValues_.ingameLeaveMessage = textOrDefault(config.ingame_leave_message, "Computing Results...");
    configValues_.powerUpStoreMessage = config.power_up_store_message;
    configValues_.helpSupportUrl = config.help_support;
    configValues_.supportEmail = config.support_email;
    configValues_.shareViaList = config.sharevia;
    // An empty list does not clear the earlier one. The same holds for the theme images below.
    if (!config.pdm.empty()) configValues_.configPdms = config.pdm;

    configValues_.interestingFactUrl = config.interestingfact;
    // "-1" is also the initial value in ConfigValues, so a missing hash looks the same as before
    // the first configuration.
    configValues_.interestingFactFileHash = textOrDefault(config.interestingfactfilehash, "-1");
    configValues_.legendUrl = config.legend;
    configValues_.legendFileHash = textOrDefault(config.legendfilehash, "-1");
    configValues_.splashScreenLogoUrl = config.splash_screen_logo_url;
    if (!config.tournaments_theme_url.empty()) configValues_.themeImageUrls = config.tournaments_theme_url;
}

void GameConfig::applyButtons(const GameConfigStruct& config) {
    configValues_.enableTournament = config.enable_tournament;
    configValues_.shakeTournament = config.shake_tournament;
    configValues_.tournamentUrl = config.tournament_url;
    configValues_.tournamentButtonImageUrl = config.tournament_button_image_url;
    configValues_.tournamentButtonImages = config.tournaments_button_image_list;
    configValues_.showTournamentPromoButton = config.show_tournament_promo_button;
    configValues_.tournamentPromoButtonGotoUrl = config.tournament_promo_button_goto_url;
    configValues_.tournamentPromoButtonImageUrl = config.tournament_promo_button_image_url;
    configValues_.brandImpressionsUrl = config.brand_impressions_url;
    configValues_.showRelearningButton = config.show_relearning_button;
    // These two flags arrive as text, and only the exact word "true" turns them on; "True" or "1"
    // turns them off.
    configValues_.rewardedVideoButtonState = config.rewarded_video_enable == "true";
    configValues_.freeEnergyButtonState = config.energy_by_invite == "true";

    std::vector<ConfigurableButtons>& buttons = configValues_.configurableButtons;
    buttons.insert(buttons.end(), config.button.begin(), config.button.end());
}

// The text is converted at each call, so a new configuration takes effect at once.
int GameConfig::getEnergyCapacity() const { return quobi::readNumber(configValues_.energyCapacity); }
int GameConfig::getEnergyForPublic() const { return quobi::readNumber(configValues_.energyForPublic); }
int GameConfig::getEnergyForParty() const { return quobi::readNumber(configValues_.energyForParty); }

}  // namespace roles
