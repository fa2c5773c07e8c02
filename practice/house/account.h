#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "practice/house/agenda.h"

namespace practice {

inline const std::string game_domain = "game.quiz.example";  // the domain of the server and of all tables
inline const std::string robot_domain = "bot.quiz.example";
inline const std::string google_domain = "google.quiz.example";
inline const std::string guest_domain = "guest.quiz.example";

constexpr int full_energy = 10;
constexpr int capacity_for_a_login = 20;  // The client's login dialog promises this bonus.
constexpr int public_game_energy = 1;
constexpr Millis energy_period = seconds(60);

inline const std::string second_chance = "2nd chance";
inline const std::vector<std::string> power_up_kinds = {"50-50", second_chance, "public poll"};

using Counts = std::map<std::string, int>;

// All data about one person or robot.
struct Account {
    std::string id;  // the bare JID
    std::string name;
    std::string photo;       // Base64; empty if the person has not sent a photo
    std::int64_t coins = 0;  // Only the ledger changes this.
    std::int64_t most_coins = 0;
    int energy = 0;
    Millis energy_since = 0;  // The next unit is added `energy_growth_period` later.
    Counts energy_items;
    Counts power_ups;

    int xp = 0;
    int trophies = 0;
    int wins = 0;
    int losses = 0;
    int streak = 0;  // number of wins in a row; negative for losses
    int relearning_games = 0;
    Counts seen;                                // by category
    Counts known;                               // by category
    std::map<std::string, std::string> missed;  // by the question's key
    std::map<std::string, Millis> asked;        // by the question's key

    std::set<std::string> unlocked;
    std::set<std::string> claimed;
    std::set<std::string> receipts;
    std::set<std::string> gifts;  // alerts whose gift can still be accepted
    std::set<std::string> tournaments;
    std::int64_t bonus_day = 0;  // in days since 1970
    int bonus_streak = 0;
    Millis deletion_due = 0;
    // The person has neither accepted nor declined the migration of a guest account.
    bool is_new = false;

    // The following fields are not saved.
    struct Invitation {
        std::string table, sender;
    };
    std::vector<Invitation> invitations;  // received while the person was offline
    int right_when_relearning = 0;        // in the last relearning game
    int wrong_when_relearning = 0;
    bool is_asked_to_inherit = false;
    std::string heir;  // the account to which this guest account was migrated last
    bool friend_away = false;
    bool wants_rare_rounds = false;
    bool has_unlimited_energy = false;  // If this is set, `energy` is ignored.
    bool misses_table = false;          // The person does not receive the next table description.
    bool contacts_are_fresh = false;    // true from the login until the client requests the first leaderboard

    std::string user() const { return id.substr(0, id.find('@')); }
    bool isRobot() const { return id.ends_with("@" + robot_domain); }
    bool isFromGoogle() const { return id.ends_with("@" + google_domain); }
    // Only Facebook accounts have friends.
    bool hasFriends() const { return !isFromGoogle() && !id.ends_with("@" + guest_domain); }
    int energyCapacity() const { return full_energy + (isFromGoogle() ? capacity_for_a_login : 0); }
    int level() const;
    int percentToNextLevel() const;
    void growEnergy(Millis now);  // Call this before you read or change `energy`.
    bool hasEnergyFor(int cost) const { return has_unlimited_energy || energy >= cost; }
    int spendEnergy(int cost);  // Returns the energy that was spent.
};

int total(const Counts& counts);

}  // namespace practice
