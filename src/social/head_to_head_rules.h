#pragma once

#include <string>

#include "controller/screens/rows.h"

// Functions that decide what the player can do with a friend in the head-to-head list.
namespace head_to_head {

// The data of the request that joins the friend's table.
struct Way {
    std::string tableType;
    std::string code;

    bool operator==(const Way&) const = default;
};

// Returns whether the friend is at a table. The player can join such a friend, and invite all others.
inline bool isSeated(const HeadToHeadLayerInfoStruct& row) { return !row.tableId.empty(); }
// Returns true if the friend is at a table where a player already has a penalty letter.
inline bool canBeWatched(const HeadToHeadLayerInfoStruct& row) { return isSeated(row) && !row.worstString.empty(); }

Way wayTo(const HeadToHeadLayerInfoStruct& row);
// Returns how much of the penalty word's bar is filled, from 0 to 1.
float filledShare(const std::string& worstString);

}  // namespace head_to_head
