#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/account/config_parts.h"
#include "protocol/game/tournaments.h"
#include "protocol/store/inventory.h"

// The game's configuration and the server's time. Records from the server are created on the XMPP thread and passed to
// the main thread.

struct EnergyData {
    std::string max_energy;     // maximum energy of a player
    std::string public_energy;  // energy that a public game costs
    std::string party_energy;
};

// The game's configuration, which the server sends on request.
struct GameConfigStruct {
    // The keys of both maps are the keys under which the texts are saved in the settings.
    std::map<std::string, std::string> settings_links;
    std::map<std::string, std::string> share_texts;
    std::string help_support;
    std::string support_email;
    bool rateus = false;
    std::vector<std::string> sharevia;
    std::vector<std::string> pdm;  // predefined chat messages
    std::vector<ConfigurableButtons> button;
    std::vector<EnergyStruct> energy;
    std::optional<RewardedVideoConfig> rewarded_video;
    EnergyData energy_data;
    LoginDetailsStruct login_details;
    bool tapjoyenabledcoin = false;
    bool tapjoyenabledenergy = false;
    // The URLs of two text files, each with the hash of the file's current version.
    std::string interestingfact;
    std::string interestingfactfilehash;
    std::string legend;
    std::string legendfilehash;
    std::string minimumbid;
    std::vector<std::string> tournaments_theme_url;
    std::vector<std::string> tournaments_cloud_image_url;
    std::vector<std::string> delete_url_file;  // URLs or names of downloaded files to delete
    std::vector<std::string> tournaments_button_image_list;
    std::vector<std::string> files;  // URLs of files to download
    std::vector<TournamentRegistrationInfoStruct> tournaments_enrolled;
    std::string error;
    std::string rewarded_video_enable;
    std::string energy_by_invite;
    bool enable_tournament = false;
    bool shake_tournament = false;
    std::string tournament_url;
    std::string tournament_button_image_url;  // never set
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

// The server's time, and the times of the request.
struct GameTimeSyncStruct {
    std::int64_t server_time = 0;  // in seconds since 1970
    std::int64_t client_time = 0;  // time of the request on the device's clock, in seconds since 1970
    // Time of the request in milliseconds of talk_base::Time(), which does not jump if the user sets the clock.
    std::uint64_t monotonic_request_time_ms = 0;
    std::string error;
};
