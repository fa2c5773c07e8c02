#pragma once

#include <string>

#include "controller/screens/panel_rows.h"

// Rules for the rows of the head-to-head list.
namespace head_to_head {

// The data of the request that joins the friend's table.
struct JoinTableRequest {
    std::string tableType;
    std::string code;

    bool operator==(const JoinTableRequest&) const = default;
};

// Returns whether the friend is at a table. The player can join such a friend, and invite all others.
inline bool isAtTable(const HeadToHeadLayerInfoStruct& friendInfo) { return !friendInfo.tableId.empty(); }
// Returns true if the friend is at a table for which the server has sent penalty letters.
inline bool canBeWatched(const HeadToHeadLayerInfoStruct& friendInfo) {
    return isAtTable(friendInfo) && !friendInfo.worstString.empty();
}

JoinTableRequest joinRequestFor(const HeadToHeadLayerInfoStruct& friendInfo);
// Returns how much of the penalty word's bar is filled, from 0 to 1.
float penaltyWordProgress(const std::string& penaltyLetters);

}  // namespace head_to_head
