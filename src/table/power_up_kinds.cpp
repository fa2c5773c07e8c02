/*
 * Holds a constant table of power-up properties and looks entries up by name. A lookup yields a
 * reference to data that lives as long as the program, so callers may keep it and need no null
 * check. A name without an entry leads to a shared fallback entry instead of an error.
 */
#include "table/power_up_kinds.h"

#include <algorithm>
#include <iterator>

namespace {

using enum PowerUpKind::UsePhase;

constexpr PowerUpKind kKinds[] = {
    {
        .name = kFiftyFifty,
        .usePhase = BeforeAnswer,
        .iconPicture = "yq_powerup_50.png",
        .badgePicture = "counter_1.png",
        .disabledBadgePicture = "disable_counter.png",
        .tint = {75, 59, 83},
        .playerMarkPicture = "5050_75x75.png",
        .storePicture = "yq_power_50.png",
    },
    {
        .name = kSecondChance,
        .usePhase = AfterAnswer,
        .iconPicture = "yq_powerup_2chance.png",
        .badgePicture = "counter_2.png",
        .disabledBadgePicture = "disable_counter.png",
        .tint = {40, 52, 116},
        .playerMarkPicture = "2ndChance_75x75.png",
        .storePicture = "yq_power_chance.png",
    },
    {
        .name = kPublicPoll,
        .usePhase = BeforeAnswer,
        .iconPicture = "yq_powerup_audiencepoll.png",
        .badgePicture = "counter_3.png",
        .disabledBadgePicture = "disable_counter.png",
        .tint = {29, 85, 110},
        .playerMarkPicture = "audiencePoll_75x75.png",
        .storePicture = "yq_power_poll.png",
    },
};

// Kept out of kKinds, and its name must stay empty, because isKnownPowerUp() recognises an unknown
// power-up by that.
constexpr PowerUpKind kUnknown{
    .name = "",
    .usePhase = BeforeAnswer,
    .iconPicture = "yq_powerup_50.png",
    .badgePicture = "yq_ui_power_ui_count_inventory.png",
    .disabledBadgePicture = "yq_ui_power_ui_count_inventory.png",
    .tint = engine::colors::white,
    .playerMarkPicture = "audiencePoll_75x75.png",
    .storePicture = "yq_power_chance.png",
};

}  // namespace

const PowerUpKind& powerUpKind(std::string_view name) {
    // The match is exact and case-sensitive: "public poll" finds the third entry, while "Public
    // Poll" reaches the end and gets kUnknown.
    const auto* const kind = std::ranges::find(kKinds, name, &PowerUpKind::name);
    return kind == std::end(kKinds) ? kUnknown : *kind;
}
