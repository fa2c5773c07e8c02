#pragma once

#include <string>

#include "controller/screens/panel_rows.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// A row that shows one chat message in a bubble, next to the sender's picture. The player's own messages are yellow and
// on the right.
class ChatRow : public CustomTableViewCell {
public:
    static float rowHeightFor(const std::string& text);

    ChatRow(const GameMessageStruct& message, bool isOwn, engine::Size size);

private:
    void showSenderPicture();

    std::string senderId_;
    engine::Ref<RoundPicture> senderPicture_;

public:  // The rest of this class is unused so far, but kept for later features.
    void updatePictureOf(const std::string& playerId);
};
