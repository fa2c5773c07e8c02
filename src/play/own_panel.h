#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu.h"
#include "play/chat_emotions_layer.h"
#include "play/penalty_word_frame.h"
#include "play/play_layout.h"
#include "widgets/pictures/round_picture.h"

struct YarvelPlayer;

// The own player at the foot of the game: picture, name, trophies and penalty word, and the button with which they send
// the table an emoticon.
class OwnPanel {
public:
    OwnPanel(engine::Node& layer, const PlayLayout& layout);

    void showPlayer(const YarvelPlayer& me);
    void updateMyPicture();
    // When the own player has left the table.
    void resetPlayerHolderFor();

    const std::string& penaltyLetters() const { return penaltyLetters_; }
    void showLetters(const std::string& letters);
    // The same, and the newest letter blinks.
    void updateYarvelStatus(const std::string& letters);

    // It gives way to a profile and to the result.
    void setPlayersVisible(bool visible);

private:
    void showMinePlayerInfoHolder();
    void addButtons();
    void profilePressed();
    void chatPressed();
    void sendEmoticon(EMOTICONS_TYPE emoticon);
    void playEmoticon(EMOTICONS_TYPE emoticon);
    void endEmoticon();
    void refreshChatButton();

    engine::Node& layer_;
    const PlayLayout& layout_;
    engine::Ref<PenaltyWordFrame> statusHolder_;
    engine::Ref<ChatEmotionsLayer> picker_;
    engine::Ref<engine::MenuItem> pictureButton_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::MenuItem> chatButton_;
    engine::Ref<engine::Label> nameLabel_;
    engine::Ref<engine::Label> trophyLabel_;
    engine::Ref<engine::Sprite> trophyIcon_;
    engine::Ref<engine::Node> chatEmoticon_;  // while it plays

    bool playersVisible_ = true;
    std::string penaltyLetters_;
};
