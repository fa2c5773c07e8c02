#pragma once

#include <string>

#include "controller/screens/rows.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A row that shows one chat message in a bubble, next to the sender's picture. The player's own messages are yellow and
// on the right.
class ChatRow : public CustomTableViewCell {
public:
    static float heightFor(const std::string& text);

    ChatRow(const GameMessageStruct& message, bool isOwn, engine::Size size);

private:
    void showSender();

    std::string sender_;
    engine::Ref<RoundPicture> picture_;

public:  // The rest of this class is unused so far, but kept for later features.
    void refreshPictureOf(const std::string& playerId);
};
