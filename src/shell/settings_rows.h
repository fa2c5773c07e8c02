#pragma once

#include <string>
#include <vector>

// What the settings offer, and what each row does; SettingsLayer shows them.
struct SettingsRow {
    enum class Kind { Group, Switch, Link };

    std::string label;  // of a switch, also its key in the settings store
    Kind kind;
    void (*act)(const std::string& label) = nullptr;  // a group has none: the panel opens and closes it
    bool inGroup = false;
};

// From top to bottom, for the way in which the player is logged in now.
std::vector<SettingsRow> settingsRows(bool soundGroupOpen);
