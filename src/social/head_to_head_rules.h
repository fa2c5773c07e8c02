#pragma once

#include <string>

#include "controller/screens/rows.h"

// What the head-to-head list offers for a friend.
namespace head_to_head {

// What to ask the server for, to get to the friend's table.
struct Way {
    std::string tableType;
    std::string code;

    bool operator==(const Way&) const = default;
};

// A friend who sits at a table can be joined, any other invited.
inline bool isSeated(const HeadToHeadLayerInfoStruct& row) { return !row.tableId.empty(); }
// Once somebody at that table has a penalty letter.
inline bool canBeWatched(const HeadToHeadLayerInfoStruct& row) { return isSeated(row) && !row.worstString.empty(); }

Way wayTo(const HeadToHeadLayerInfoStruct& row);
// How much of the penalty word's bar is filled, from 0 to 1.
float filledShare(const std::string& worstString);

}  // namespace head_to_head
