#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "practice/state/scheduler.h"

namespace practice {

inline const std::string game_domain = "game.quiz.example";  // the domain of the server and of all tables
inline const std::string robot_domain = "bot.quiz.example";
inline const std::string google_domain = "google.quiz.example";
inline const std::string guest_domain = "guest.quiz.example";

constexpr int base_energy_capacity = 10;
// The client promises this bonus for a login. It raises both the initial energy and the capacity.
constexpr int google_energy_bonus = 20;
constexpr int public_game_energy_cost = 1;
constexpr Millis energy_growth_period = seconds(60);

inline const std::string second_chance = "2nd chance";
inline const std::vector<std::string> power_up_kinds = {"50-50", second_chance, "public poll"};

using Counts = std::map<std::string, int>;

// The data of one person or robot.
struct Account {
    std::string id;  // the bare JID
    std::string name;
    std::string photo;       // Base64; if it is empty, clients get a drawn portrait
    std::int64_t coins = 0;  // Change this only through the ledger.
    std::int64_t highest_balance = 0;
    int energy = 0;
    Millis energy_growth_start = 0;  // The next unit is added `energy_growth_period` later.
    Counts energy_items;
    Counts power_ups;

    int xp = 0;
    int trophies = 0;
    int wins = 0;
    int losses = 0;
    int win_loss_streak = 0;  // number of wins in a row; negative for losses
    int relearning_game_count = 0;
    Counts asked_question_counts;                             // by category
    Counts right_answer_counts;                               // by category
    std::map<std::string, std::string> last_wrong_answers;    // by the question's key
    std::map<std::string, Millis> question_last_asked_times;  // by the question's key

    std::set<std::string> unlocked_achievement_ids;
    std::set<std::string> claimed_achievement_ids;
    std::set<std::string> receipt_fingerprints;
    std::set<std::string> open_gift_alert_ids;  // alerts whose gift can still be accepted
    std::set<std::string> registered_tournament_ids;
    std::int64_t last_daily_bonus_day = 0;  // the local date, in days since 1970
    int daily_bonus_streak = 0;
    Millis deletion_time = 0;
    // The person has neither accepted nor declined the migration of a guest account.
    bool is_migration_decision_pending = false;

    // The following fields are not saved.
    struct Invitation {
        std::string table, sender;
    };
    std::vector<Invitation> missed_invitations;  // received while the person was offline
    int relearning_right_answer_count = 0;       // in the last relearning game
    int relearning_wrong_answer_count = 0;
    bool has_migration_offer = false;
    std::string migration_target_id;  // the account to which this guest account was migrated last
    bool is_friend_offline = false;
    bool wants_extra_rounds = false;
    bool has_unlimited_energy = false;   // If this is set, games cost no energy.
    bool skips_next_table_info = false;  // The person does not receive the next table description.
    bool knows_table = false;            // The server's last reply about the active table has named one.

    std::string user() const { return id.substr(0, id.find('@')); }
    // Returns the name of a new account. The person has not chosen it, so it is not part of their card.
    std::string initialName() const { return (isGoogleAccount() ? "User " : "Guest ") + user().substr(0, 4); }
    bool isRobot() const { return id.ends_with("@" + robot_domain); }
    bool isGoogleAccount() const { return id.ends_with("@" + google_domain); }
    // Only Facebook accounts have friends.
    bool hasFriends() const { return !isGoogleAccount() && !id.ends_with("@" + guest_domain); }
    int energyBonus() const { return isGoogleAccount() ? google_energy_bonus : 0; }
    int energyCapacity() const { return base_energy_capacity + energyBonus(); }
    int level() const;
    int levelProgressPercent() const;
    void updateEnergy(Millis now);  // Call this before you read or change `energy`.
    bool hasEnergyFor(int cost) const { return has_unlimited_energy || energy >= cost; }
    int spendEnergy(int cost);  // Returns the energy that was spent.
};

int total(const Counts& counts);

}  // namespace practice
