/*
 * Turns the counters of an account into achievements that are first unlocked and then claimed for
 * coins. announceAchievements compares progress with the goals, and unlock records the id and
 * tells the person. The client can then list the achievements and claim each unlocked one once.
 * Two sets of ids in the account, `unlocked` and `claimed`, hold the whole state.
 */
#include "practice/house/achievements.h"

#include <algorithm>

#include "practice/text.h"

namespace practice {
namespace {

struct Achievement {
    const char* id;
    const char* title;
    const char* task;
    int coins;
    int goal;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    int (*progress)(const Account&);
};

// The ids are stored in the accounts and are part of the picture names, so changing one makes
// earlier unlocks and claims unrecognizable. The order decides what unlockNextAchievement picks.
constexpr Achievement achievements[] = {
    {"first_win", "First Win", "Win a game", 500, 1, [](const Account& person) { return person.wins; }},
    {"hat_trick", "Hat Trick", "Win three in a row", 1500, 3, [](const Account& person) { return person.streak; }},
    {"regular", "Regular", "Play ten games", 1000, 10,
     [](const Account& person) { return person.wins + person.losses; }},
    {"know_it_all", "Know-It-All", "Give 100 right answers", 2000, 100,
     [](const Account& person) { return total(person.known); }},
};

// Adds the shared details to whatever element it is given, so the announcement and the rows of the
// list describe an achievement alike.
Xml describe(Xml element, const House& house, const Achievement& achievement) {
    const auto picture = house.artAddress("achievement_" + std::string(achievement.id) + ".png");
    return element.add({{"id", achievement.id},
                        {"title", achievement.title},
                        {"name", achievement.task},
                        {"money", achievement.coins},
                        {"xp", 0},
                        {"url", picture},
                        {"profile_url", picture}});
}

void unlock(House& house, Account& person, const Achievement& achievement) {
    person.unlocked.insert(achievement.id);
    house.post.push(person, describe(query("yarvel:iq:broadcast:achivement"), house, achievement));
}

void list(const House& house, const Request& request) {
    const auto& person = request.person();
    auto reply = request.reply();
    for (const auto& achievement : achievements) {
        const bool reached = person.unlocked.contains(achievement.id);
        // Tests for "claimed" first, because a claimed achievement is also unlocked.
        const auto lock = person.claimed.contains(achievement.id) ? "claimed" : reached ? "unlocked" : "locked";
        // Progress can fall again after the unlock: when a loss ends a streak of 3, "hat_trick"
        // still shows 3 of 3. Before the unlock, a streak of -2 shows as 0.
        const int progress = reached ? achievement.goal : std::clamp(achievement.progress(person), 0, achievement.goal);
        const auto row =
            group("achievement",
                  {{"lock", lock}, {"progress_numerator", progress}, {"progress_denominator", achievement.goal}});
        reply.add({describe(row, house, achievement)});
    }
    request.answer(reply);
}

void claim(House& house, const Request& request) {
    auto& person = request.person();
    const auto& id = request.text("achievementid");
    const auto achievement = std::ranges::find(achievements, id, &Achievement::id);
    // The order matters: the insertion runs only for a known and unlocked achievement. It succeeds
    // only the first time, so a second claim is refused.
    if (achievement != std::end(achievements) && person.unlocked.contains(id) && person.claimed.insert(id).second) {
        request.grant();
        house.ledger.grant(person, achievement->coins, "achievement");
        // Follows the ledger entry, so that the message includes the new coins.
        house.tellMoney(person);
    } else {
        request.refuse("There is nothing to claim.");
    }
}

}  // namespace

void routeAchievements(House& house, Routes& routes) {
    routes["yarvel:iq:achievement"] = std::bind_front(list, std::ref(house));
    routes["yarvel:iq:claimachievement"] = std::bind_front(claim, std::ref(house));
}

// Skips what is already unlocked, so repeated calls do not announce an achievement again.
void announceAchievements(House& house, Account& person) {
    for (const auto& achievement : achievements) {
        const bool reached = achievement.progress(person) >= achievement.goal;
        if (reached && !person.unlocked.contains(achievement.id)) unlock(house, person, achievement);
    }
}

// Ignores the progress and unlocks the first achievement that is still locked. If none is left,
// the first one is announced again, which leaves the set as it was.
void unlockNextAchievement(House& house, Account& person) {
    for (const auto& achievement : achievements) {
        if (!person.unlocked.contains(achievement.id)) return unlock(house, person, achievement);
    }
    unlock(house, person, achievements[0]);
}

}  // namespace practice
