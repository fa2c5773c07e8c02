#pragma once

#include <string>

// Rows that the controller puts together for its panels.

// A friend who sits at a table now.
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

// A message of the table's chat.
struct GameMessageStruct {
    static constexpr int kFromOtherPlayer = 4;                 // a msgReceivedType
    static constexpr int kNoMark = 0, kUnread = 1, kRead = 2;  // the values of msgType

    std::string userid;
    std::string sender;
    std::string content;
    int msgReceivedType = 0;
    double time = 0;
    int msgType = kNoMark;
};
