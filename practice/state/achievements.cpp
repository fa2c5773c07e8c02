/*
 * Defines the achievements in one table and compares each goal with a number computed from the
 * account. Reaching a goal and being paid are separate steps: unlocking records the id and
 * notifies the person, and the coins follow only when the person claims them. Two id sets in the
 * account hold this state, so an achievement stays unlocked even if the number behind it falls
 * again.
 */
#include "practice/state/achievements.h"

#include <algorithm>

#include "practice/text.h"

namespace practice {
namespace {

struct Achievement {
    // Also part of the picture's file name and stored in the saved accounts, so a changed id would
    // lock the achievement again for people who had it.
    const char* id;
    const char* title;
    const char* task;
    int coins;
    int goal;
    // Computes the current number from the account at each call. It may be negative or exceed the
    // goal.
    int (*progress)(const Account&);
};

// The order matters: it is the order of the list that clients receive, and unlockNextAchievement()
// takes the first entry that is still locked.
constexpr Achievement achievements[] = {
    {"first_win", "First Win", "Win a game", 500, 1, [](const Account& person) { return person.wins; }},
    {"hat_trick", "Hat Trick", "Win three in a row", 1500, 3,
     [](const Account& person) { return person.win_loss_streak; }},
    {"regular", "Regular", "Play ten games", 1000, 10,
     [](const Account& person) { return person.wins + person.losses; }},
    {"know_it_all", "Know-It-All", "Give 100 right answers", 2000, 100,
     [](const Account& person) { return total(person.right_answer_counts); }},
};

// Adds the shared fields to `element`, which lets the list rows and the unlock message use the
// same description.
Xml describe(Xml element, const ServerState& state, const Achievement& achievement) {
    const auto picture = state.artUrl("achievement_" + std::string(achievement.id) + ".png");
    return element.add({{"id", achievement.id},
                        {"title", achievement.title},
                        {"name", achievement.task},
                        {"money", achievement.coins},
                        {"xp", 0},
                        {"url", picture},
                        {"profile_url", picture}});
}

void unlock(ServerState& state, Account& person, const Achievement& achievement) {
    person.unlocked_achievement_ids.insert(achievement.id);
    state.connections.push(person, describe(makeQuery("yarvel:iq:broadcast:achivement"), state, achievement));
}

void sendAchievements(const ServerState& state, const Request& request) {
    const auto& person = request.person();
    auto reply = request.reply();
    for (const auto& achievement : achievements) {
        const bool reached = person.unlocked_achievement_ids.contains(achievement.id);
        const auto lock = person.claimed_achievement_ids.contains(achievement.id) ? "claimed"
                          : reached                                               ? "unlocked"
                                                                                  : "locked";
        // An unlocked achievement shows its full goal, because a win streak can end later: after a
        // loss, the "hat_trick" still shows 3 of 3. For a locked one, a streak of -2 is shown as
        // 0.
        const int progress = reached ? achievement.goal : std::clamp(achievement.progress(person), 0, achievement.goal);
        const auto row =
            makeElement("achievement",
                        {{"lock", lock}, {"progress_numerator", progress}, {"progress_denominator", achievement.goal}});
        reply.add({describe(row, state, achievement)});
    }
    request.answer(reply);
}

void handleClaim(ServerState& state, const Request& request) {
    auto& person = request.person();
    const auto& id = request.text("achievementid");
    const auto achievement = std::ranges::find(achievements, id, &Achievement::id);
    // The order of the conditions matters. The id is inserted only if it is known and unlocked,
    // and `second` is false if it was claimed before, so a repeated request pays nothing.
    if (achievement != std::end(achievements) && person.unlocked_achievement_ids.contains(id) &&
        person.claimed_achievement_ids.insert(id).second) {
        request.accept();
        state.ledger.grant(person, achievement->coins, "achievement");
        state.sendCoinsEnergyAndLevel(person);
    } else {
        request.refuse("There is nothing to claim.");
    }
}

}  // namespace

void registerAchievementHandlers(ServerState& state, RequestHandlers& handlers) {
    // The handlers hold a reference to `state`, not a copy, so it must outlive them.
    handlers["yarvel:iq:achievement"] = std::bind_front(sendAchievements, std::ref(state));
    handlers["yarvel:iq:claimachievement"] = std::bind_front(handleClaim, std::ref(state));
}

void unlockReachedAchievements(ServerState& state, Account& person) {
    for (const auto& achievement : achievements) {
        // Uses the numbers at the time of the call. A streak of three wins counts only if this
        // runs before a loss ends it.
        const bool reached = achievement.progress(person) >= achievement.goal;
        if (reached && !person.unlocked_achievement_ids.contains(achievement.id)) unlock(state, person, achievement);
    }
}

void unlockNextAchievement(ServerState& state, Account& person) {
    for (const auto& achievement : achievements) {
        if (!person.unlocked_achievement_ids.contains(achievement.id)) return unlock(state, person, achievement);
    }
    // Once all achievements are unlocked, the first is announced again. Its id is already in the
    // set, so only the message has an effect.
    unlock(state, person, achievements[0]);
}

}  // namespace practice
