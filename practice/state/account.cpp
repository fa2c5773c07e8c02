/*
 * Derives the level and its progress from xp, and grows energy from the elapsed time whenever
 * updateEnergy() is called.
 */
#include "practice/state/account.h"

#include <algorithm>

namespace practice {
namespace {

// Each level needs a hundred points more than the previous one.
std::int64_t xpAtStartOf(std::int64_t level) { return 50 * level * (level - 1); }

}  // namespace

int Account::level() const {
    int reached = 1;
    while (xp >= xpAtStartOf(reached + 1)) ++reached;
    return reached;
}

int Account::levelProgressPercent() const {
    const auto start = xpAtStartOf(level());
    // With 200 xp, level 2 spans 100 to 300, so the result is 100 * 100 / 200 = 50.
    return static_cast<int>(100 * (xp - start) / (xpAtStartOf(level() + 1) - start));
}

void Account::updateEnergy(Millis now) {
    if (has_unlimited_energy) return;
    const auto grown = std::clamp<Millis>((now - energy_growth_start) / energy_growth_period, 0,
                                          std::max(energyCapacity() - energy, 0));
    energy += static_cast<int>(grown);
    // Advances by whole periods only, so a partly elapsed period still counts next time. At full
    // capacity, growth restarts from now, so no time is saved up.
    energy_growth_start =
        energy >= energyCapacity() ? now : std::min(now, energy_growth_start + grown * energy_growth_period);
}

int Account::spendEnergy(int cost) {
    if (has_unlimited_energy) return 0;
    energy -= cost;
    return cost;
}

int total(const Counts& counts) {
    int sum = 0;
    for (const auto& [name, count] : counts) sum += count;
    return sum;
}

}  // namespace practice
