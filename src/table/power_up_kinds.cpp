#include "table/power_up_kinds.h"

#include <algorithm>
#include <iterator>

namespace {

using enum PowerUpKind::Usable;

constexpr PowerUpKind kKinds[] = {
    {
        .name = kFiftyFifty,
        .usable = BeforeAnOption,
        .icon = "yq_powerup_50.png",
        .badge = "counter_1.png",
        .spentBadge = "disable_counter.png",
        .tint = {75, 59, 83},
        .seatPicture = "5050_75x75.png",
        .storePicture = "yq_power_50.png",
    },
    {
        .name = kSecondChance,
        .usable = AfterAnOption,
        .icon = "yq_powerup_2chance.png",
        .badge = "counter_2.png",
        .spentBadge = "disable_counter.png",
        .tint = {40, 52, 116},
        .seatPicture = "2ndChance_75x75.png",
        .storePicture = "yq_power_chance.png",
    },
    {
        .name = kPublicPoll,
        .usable = BeforeAnOption,
        .icon = "yq_powerup_audiencepoll.png",
        .badge = "counter_3.png",
        .spentBadge = "disable_counter.png",
        .tint = {29, 85, 110},
        .seatPicture = "audiencePoll_75x75.png",
        .storePicture = "yq_power_poll.png",
    },
};

constexpr PowerUpKind kUnknown{
    .name = "",
    .usable = BeforeAnOption,
    .icon = "yq_powerup_50.png",
    .badge = "yq_ui_power_ui_count_inventory.png",
    .spentBadge = "yq_ui_power_ui_count_inventory.png",
    .tint = engine::colors::white,
    .seatPicture = "audiencePoll_75x75.png",
    .storePicture = "yq_power_chance.png",
};

}  // namespace

const PowerUpKind& powerUpKind(std::string_view name) {
    const auto* const kind = std::ranges::find(kKinds, name, &PowerUpKind::name);
    return kind == std::end(kKinds) ? kUnknown : *kind;
}
