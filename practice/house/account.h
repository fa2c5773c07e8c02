#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "practice/house/agenda.h"

namespace practice {

inline const std::string game_domain = "game.quiz.example";  // tables live there, too
inline const std::string robot_domain = "bot.quiz.example";
inline const std::string google_domain = "google.quiz.example";
inline const std::string guest_domain = "guest.quiz.example";

constexpr int full_energy = 10;
constexpr int capacity_for_a_login = 20;  // what the login dialog promises
constexpr int public_game_energy = 1;
constexpr Millis energy_period = seconds(60);

inline const std::string second_chance = "2nd chance";
inline const std::vector<std::string> power_up_kinds = {"50-50", second_chance, "public poll"};

using Counts = std::map<std::string, int>;

// All that the server knows of a person or a robot.
struct Account {
    std::string id;  // the bare JID
    std::string name;
    std::string photo;       // a person's own, as Base64
    std::int64_t coins = 0;  // only the ledger changes them
    std::int64_t most_coins = 0;
    int energy = 0;
    Millis energy_since = 0;  // when the next unit began to grow
    Counts energy_items;
    Counts power_ups;

    int xp = 0;
    int trophies = 0;
    int wins = 0;
    int losses = 0;
    int streak = 0;  // of wins; below zero, of losses
    int relearning_games = 0;
    Counts seen;  // questions, by category
    Counts known;
    std::map<std::string, std::string> missed;  // the last wrong answer, by the question's key
    std::map<std::string, Millis> asked;        // when it last was, by the question's key

    std::set<std::string> unlocked;  // achievements
    std::set<std::string> claimed;
    std::set<std::string> receipts;  // their fingerprints
    std::set<std::string> gifts;     // the alerts that may still be accepted
    std::set<std::string> tournaments;
    std::int64_t bonus_day = 0;  // of the last daily bonus, counted from 1970
    int bonus_streak = 0;
    Millis deletion_due = 0;
    bool is_new = false;  // no guest's winnings have been taken or declined

    // Forgotten when the server ends.
    struct Invitation {
        std::string table, sender;
    };
    std::vector<Invitation> invitations;  // that came while the person was away
    int right_when_relearning = 0;        // in the last such game
    int wrong_when_relearning = 0;
    bool is_asked_to_inherit = false;
    std::string heir;  // the account that took this guest's winnings last
    bool friend_away = false;
    bool wants_rare_rounds = false;
    bool has_unlimited_energy = false;  // `energy` does not matter then
    bool misses_table = false;          // the table's next description does not reach them
    bool contacts_are_fresh = false;    // from the login until the first leaderboard

    std::string user() const { return id.substr(0, id.find('@')); }
    bool isRobot() const { return id.ends_with("@" + robot_domain); }
    bool isFromGoogle() const { return id.ends_with("@" + google_domain); }
    bool hasFriends() const { return !isFromGoogle() && !id.ends_with("@" + guest_domain); }  // they are Facebook's
    int energyCapacity() const { return full_energy + (isFromGoogle() ? capacity_for_a_login : 0); }
    int level() const;
    int percentToNextLevel() const;
    void growEnergy(Millis now);  // before the energy is read or changed
    bool hasEnergyFor(int cost) const { return has_unlimited_energy || energy >= cost; }
    int spendEnergy(int cost);  // says how much that was
};

int total(const Counts& counts);

}  // namespace practice
