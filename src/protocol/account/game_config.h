#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/account/config_parts.h"
#include "protocol/game/tournaments.h"
#include "protocol/store/inventory.h"

// The game's configuration and the server's time. Plain records: read on the XMPP thread, then owned by whoever gets
// them on the main thread.

struct EnergyData {
    std::string max_energy;     // that a player can have
    std::string public_energy;  // that a game costs
    std::string party_energy;
};

// What the server decides about the game, read after each login.
struct GameConfigStruct {
    std::map<std::string, std::string> settings_links;  // both by the names under which they are stored
    std::map<std::string, std::string> share_texts;
    std::string help_support;
    std::string support_email;
    bool rateus = false;
    std::vector<std::string> sharevia;
    std::vector<std::string> pdm;  // messages to choose from in a chat
    std::vector<ConfigurableButtons> button;
    std::vector<EnergyStruct> energy;
    std::optional<RewardedVideoConfig> rewarded_video;
    EnergyData energy_data;
    LoginDetailsStruct login_details;
    bool tapjoyenabledcoin = false;
    bool tapjoyenabledenergy = false;
    std::string interestingfact;  // the link of a file, and what tells its versions apart
    std::string interestingfactfilehash;
    std::string legend;
    std::string legendfilehash;
    std::string minimumbid;
    std::vector<std::string> tournaments_theme_url;
    std::vector<std::string> tournaments_cloud_image_url;
    std::vector<std::string> delete_url_file;  // what need not be kept any longer
    std::vector<std::string> tournaments_button_image_list;
    std::vector<std::string> files;  // to download
    std::vector<TournamentRegistrationInfoStruct> tournaments_enrolled;
    std::string error;
    std::string rewarded_video_enable;
    std::string energy_by_invite;
    bool enable_tournament = false;
    bool shake_tournament = false;
    std::string tournament_url;
    std::string tournament_button_image_url;  // no server says this
    std::string splash_screen_logo_url;
    std::string brand_impressions_url;
    std::string ingame_leave_message;
    bool show_tournament_promo_button = false;
    bool show_relearning_button = false;
    std::string tournament_promo_button_goto_url;
    std::string tournament_promo_button_image_url;
    std::string next_applaunch_webpage_url;
    std::string power_up_store_message;
};

// Two moments in seconds since 1970. Their difference tells how the clocks differ.
struct GameTimeSyncStruct {
    std::int64_t server_time = 0;
    std::int64_t client_time = 0;  // when the device asked
    std::uint64_t asked = 0;       // the same by talk_base::Time, which nobody can set
    std::string error;
};
