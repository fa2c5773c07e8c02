#pragma once

#include <string>
#include <vector>

// A row of the settings panel: its text and the function that a tap calls.
struct SettingsRow {
    enum class Kind { Group, Switch, Link };

    std::string label;  // also the settings key, if the row is a switch
    Kind kind;
    // Handles a tap. Null for a group, because the panel itself shows and hides the rows of the group.
    void (*onTapped)(const std::string& label) = nullptr;
    bool isInGroup = false;
};

// Returns the rows from top to bottom. They depend on how the player is logged in.
std::vector<SettingsRow> makeSettingsRows(bool isSoundGroupOpen);
