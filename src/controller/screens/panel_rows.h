#pragma once

#include <string>

// Records that the panels show as rows.

// A friend who is online, and the table at which this friend has a seat, if any.
struct HeadToHeadLayerInfoStruct {
    std::string playerId;
    std::string tableId;
    std::string pictureUrl;
    std::string name;
    std::string worstString;
    std::string tableType;
    std::string level;
    std::string gameId;
};

// A chat message of a table.
struct GameMessageStruct {
    static constexpr int kReceivedFromOtherPlayer = 4;               // a value of msgReceivedType
    static constexpr int kNoReadStatus = 0, kUnread = 1, kRead = 2;  // values of msgType

    std::string userid;  // unused so far
    std::string sender;
    std::string content;
    int msgReceivedType = 0;
    double time = 0;
    int msgType = kNoReadStatus;
};
