/*
 * Keeps a count and two flags for each power-up, plus one flag for the whole question that tells
 * whether an option is pressed. canUse() combines them all, and use() changes the state only after
 * that check.
 */
#include "play/rules/power_up_stock.h"

void PowerUpStock::setList(const std::vector<PowerUPStruct>& list) {
    powerUpNames_.clear();
    for (const PowerUPStruct& powerUp : list) {
        powerUpNames_.push_back(powerUp.id);
        // try_emplace() leaves a known entry as it is, so only its count is replaced. `enabled`
        // from the list matters only for new names.
        useStates_.try_emplace(powerUp.id, PowerUpUseState{.enabled = powerUp.enabled}).first->second.count =
            powerUp.count;
    }
}

int PowerUpStock::count(const std::string& name) const {
    const auto found = useStates_.find(name);
    return found == useStates_.end() ? 0 : found->second.count;
}

bool PowerUpStock::canUse(const std::string& name) const {
    // Also rejects unknown names, for which at() below would throw.
    if (count(name) < 1) return false;
    const PowerUpUseState& state = useStates_.at(name);
    return state.enabled && !state.used &&
           isOptionPressed_ == (powerUpKind(name).usePhase == PowerUpKind::UsePhase::AfterAnswer);
}

bool PowerUpStock::use(const std::string& name) {
    if (!canUse(name)) return false;
    useStates_[name] = {.used = true, .enabled = false, .count = count(name) - 1};
    return true;
}

void PowerUpStock::enableAllPowerUps() { setAllUsable(true); }

void PowerUpStock::disablePowerUp(std::string_view name) {
    // Compares the names in a loop, so an unknown name does not create an entry.
    for (auto& [known, state] : useStates_) {
        if (known == name) state.enabled = false;
    }
}

void PowerUpStock::disableAllPowerUps() { setAllUsable(false); }

void PowerUpStock::setAllUsable(bool usable) {
    isOptionPressed_ = !usable;
    for (auto& [name, state] : useStates_) {
        state.used = !usable;
        state.enabled = usable;
    }
}
