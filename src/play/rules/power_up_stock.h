#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/game/power_ups.h"
#include "table/power_up_kinds.h"

struct PowerUpUseState {
    bool used = false;  // in the current question; also set by disableAllPowerUps()
    bool enabled = true;
    int count = 0;

    bool operator==(const PowerUpUseState&) const = default;
};

// The player's power-ups at this table, and whether they can be used in the current question. Each power-up can be used
// once per question. Some can only be used before the player presses an option, the others only afterwards.
class PowerUpStock {
public:
    // Copies the counts from `list`. Power-ups that were used in the current question stay used.
    void setList(const std::vector<PowerUPStruct>& list);
    const std::vector<std::string>& powerUpNames() const { return powerUpNames_; }
    int count(const std::string& name) const;

    bool canUse(const std::string& name) const;
    // Returns false and changes nothing if the power-up cannot be used.
    bool use(const std::string& name);

    void enableAllPowerUps();
    void disablePowerUp(std::string_view name);  // until enableAllPowerUps() is called
    void onOptionPressed() { isOptionPressed_ = true; }
    void disableAllPowerUps();

    bool operator==(const PowerUpStock&) const = default;

private:
    void setAllUsable(bool usable);

    std::vector<std::string> powerUpNames_;
    std::map<std::string, PowerUpUseState> useStates_;
    bool isOptionPressed_ = false;
};
