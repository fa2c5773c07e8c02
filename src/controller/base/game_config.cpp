#include "controller/base/game_config.h"

#include <cmath>

#include "engine/device/device_clock.h"
#include "platform/text/read_number.h"
#include "protocol/account/game_config.h"

namespace roles {
namespace {

std::string orElse(const std::string& text, const char* fallback) { return text.empty() ? fallback : text; }

}  // namespace

std::int64_t GameConfig::getTimeDiff() const { return std::llround(engine::currentTime() - serverTime()); }

void GameConfig::takeValues(const GameConfigStruct& config) {
    takeRules(config);
    takeContent(config);
    takeButtons(config);
}

void GameConfig::takeRules(const GameConfigStruct& config) {
    const EnergyData& energy = config.energy_data;
    values_.energyCapacity = quobi::readNumber(energy.max_energy) == 0 ? "1" : energy.max_energy;
    values_.energyForPublic = orElse(energy.public_energy, "1");
    values_.energyForParty = orElse(energy.party_energy, "1");
    values_.minimumBid = config.minimumbid;
    values_.loginDetails = config.login_details;
    values_.tapjoyCoinEnabled = config.tapjoyenabledcoin;
    values_.tapjoyEnergyEnabled = config.tapjoyenabledenergy;
    if (config.rewarded_video) values_.rewardedVideoConfig = config.rewarded_video;
}

void GameConfig::takeContent(const GameConfigStruct& config) {
    values_.ingameLeaveMessage = orElse(config.ingame_leave_message, "Computing Results...");
    values_.powerUpStoreMessage = config.power_up_store_message;
    values_.helpSupportUrl = config.help_support;
    values_.supportEmail = config.support_email;
    values_.shareViaList = config.sharevia;
    if (!config.pdm.empty()) values_.configPdms = config.pdm;

    values_.interestingFactUrl = config.interestingfact;
    values_.interestingFactFileHash = orElse(config.interestingfactfilehash, "-1");
    values_.legendUrl = config.legend;
    values_.legendFileHash = orElse(config.legendfilehash, "-1");
    values_.splashScreenLogoUrl = config.splash_screen_logo_url;
    if (!config.tournaments_theme_url.empty()) values_.themeImageUrls = config.tournaments_theme_url;
}

void GameConfig::takeButtons(const GameConfigStruct& config) {
    values_.enableTournament = config.enable_tournament;
    values_.shakeTournament = config.shake_tournament;
    values_.tournamentUrl = config.tournament_url;
    values_.tournamentButtonImageUrl = config.tournament_button_image_url;
    values_.tournamentButtonImages = config.tournaments_button_image_list;
    values_.showTournamentPromoButton = config.show_tournament_promo_button;
    values_.tournamentPromoButtonGotoUrl = config.tournament_promo_button_goto_url;
    values_.tournamentPromoButtonImageUrl = config.tournament_promo_button_image_url;
    values_.brandImpressionsUrl = config.brand_impressions_url;
    values_.showRelearningButton = config.show_relearning_button;
    values_.rewardedVideoButtonState = config.rewarded_video_enable == "true";
    values_.freeEnergyButtonState = config.energy_by_invite == "true";

    std::vector<ConfigurableButtons>& buttons = values_.configurableButtons;
    buttons.insert(buttons.end(), config.button.begin(), config.button.end());
}

int GameConfig::getEnergyCapacity() const { return quobi::readNumber(values_.energyCapacity); }
int GameConfig::getEnergyForPublic() const { return quobi::readNumber(values_.energyForPublic); }
int GameConfig::getEnergyForParty() const { return quobi::readNumber(values_.energyForParty); }

}  // namespace roles
