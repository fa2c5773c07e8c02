#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/game/power_ups.h"
#include "table/power_up_kinds.h"

struct PowerUpUseState {
    bool used = false;  // in the current question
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
    const std::vector<std::string>& names() const { return names_; }
    int count(const std::string& name) const;

    bool mayUse(const std::string& name) const;
    // Returns false and changes nothing if the power-up cannot be used.
    bool use(const std::string& name);

    void beginQuestion();
    void withhold(std::string_view name);  // until the next question
    void chooseOption() { optionChosen_ = true; }
    void endQuestion();

    bool operator==(const PowerUpStock&) const = default;

private:
    void setAll(bool usable);

    std::vector<std::string> names_;
    std::map<std::string, PowerUpUseState> useStates_;
    bool optionChosen_ = false;
};
