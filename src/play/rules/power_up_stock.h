#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/game/power_ups.h"
#include "table/power_up_kinds.h"

struct PowerUpUseState {
    bool used = false;  // on this question
    bool enabled = true;
    int count = 0;

    bool operator==(const PowerUpUseState&) const = default;
};

// The power-ups that the player has at this table, and which of them the open question allows: each once, and by its
// kind only before an option was pressed or only after that.
class PowerUpStock {
public:
    // The counts are the table's; what has been used on the open question stays so.
    void setList(const std::vector<PowerUPStruct>& list);
    const std::vector<std::string>& names() const { return names_; }
    int count(const std::string& name) const;

    bool mayUse(const std::string& name) const;
    // False, and nothing changes, when it may not be used.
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
