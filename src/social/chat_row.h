#pragma once

#include <string>

#include "controller/screens/rows.h"
#include "widgets/kit/lists.h"
#include "widgets/pictures/round_picture.h"

// One message of the chat: a bubble beside its sender's picture, the player's own on the right and in yellow.
class ChatRow : public CustomTableViewCell {
public:
    static float heightFor(const std::string& text);

    ChatRow(const GameMessageStruct& message, bool isOwn, engine::Size size);

private:
    void showSender();

    std::string sender_;
    engine::Ref<RoundPicture> picture_;

public:  // Spare: nothing calls these.
    void refreshPictureOf(const std::string& playerId);
};
