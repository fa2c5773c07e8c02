#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "controller/base/server_clock.h"
#include "protocol/account/config_parts.h"

struct GameConfigStruct;

// The values of the latest configuration, and some values of earlier ones.
struct ConfigValues {
    std::string energyCapacity;
    std::string energyForPublic;
    std::string energyForParty;
    std::string minimumBid;
    std::string ingameLeaveMessage;
    std::string powerUpStoreMessage;
    std::optional<LoginDetailsStruct> loginDetails;

    std::string helpSupportUrl;
    std::string supportEmail;
    std::vector<std::string> shareViaList;
    std::vector<std::string> configPdms;

    std::string interestingFactUrl;
    std::string interestingFactFileHash = "-1";
    std::string legendUrl;
    std::string legendFileHash = "-1";
    std::string splashScreenLogoUrl;
    std::vector<std::string> themeImageUrls;

    bool enableTournament = false;
    bool shakeTournament = false;
    std::string tournamentUrl;
    std::string tournamentButtonImageUrl;
    std::vector<std::string> tournamentButtonImages;
    bool showTournamentPromoButton = false;  // if true, the sponsor is also notified when the player sees the button
    std::string tournamentPromoButtonGotoUrl;
    std::string tournamentPromoButtonImageUrl;
    std::string brandImpressionsUrl;
    bool showRelearningButton = false;
    std::vector<ConfigurableButtons> configurableButtons;

    bool tapjoyCoinEnabled = false;
    bool tapjoyEnergyEnabled = false;
    std::optional<RewardedVideoConfig> rewardedVideoConfig;
    bool rewardedVideoButtonState = false;
    bool freeEnergyButtonState = false;
};

namespace roles {

// Stores the game's configuration and the server's time.
class GameConfig {
public:
    const ConfigValues& configValues() const { return configValues_; }

    int getEnergyCapacity() const;
    int getEnergyForPublic() const;
    int getEnergyForParty() const;
    bool getRewardedVideoButtonState() const { return configValues_.rewardedVideoButtonState; }
    bool getFreeEnergyButtonState() const { return configValues_.freeEnergyButtonState; }
    const std::string& getHelpSupportUrl() const { return configValues_.helpSupportUrl; }
    const std::string& helpSupportEmailID() const { return configValues_.supportEmail; }
    const std::vector<std::string>& getThemeImageUrlVector() const { return configValues_.themeImageUrls; }
    const std::vector<std::string>& getPDMs() const { return configValues_.configPdms; }

    // Returns the server's time in seconds since 1970, or the device's time until the server has sent its own.
    double exactServerTimeSeconds() const { return serverClock_.now(); }
    bool isServerTimeKnown() const { return serverClock_.isSynchronized(); }
    std::int64_t serverTimeSeconds() const { return static_cast<std::int64_t>(exactServerTimeSeconds()); }
    // Returns by how many seconds the device's clock is ahead of the server's clock.
    std::int64_t getTimeDiff() const;
    // Returns how long the server's latest reply to a request for its time took.
    double latestReplyDelaySeconds() const { return serverClock_.latestReplyDelaySeconds(); }

private:
    friend class ConfigLoader;  // requests the configuration and the time, and applies them
    void applyConfig(const GameConfigStruct& config);

    void applyRules(const GameConfigStruct& config);
    void applyContent(const GameConfigStruct& config);
    void applyButtons(const GameConfigStruct& config);

    ConfigValues configValues_;
    ServerClock serverClock_;

public:  // The rest of this class is unused so far, but kept for later features.
    const std::string& getHelpAndSupportUrl() const { return configValues_.helpSupportUrl; }
    void updateWithConfiguration() const {}  // does nothing: the lobby reads the values itself
};

}  // namespace roles
