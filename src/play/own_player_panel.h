#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu.h"
#include "play/chat_emotions_layer.h"
#include "play/penalty_word_frame.h"
#include "play/play_layout.h"
#include "widgets/pictures/round_picture.h"

struct YarvelPlayer;

// The local player at the bottom of the game: picture, name, trophies, penalty word, and a button for sending emoticons
// to the table.
class OwnPlayerPanel {
public:
    OwnPlayerPanel(engine::Node& layer, const PlayLayout& layout);

    void showPlayer(const YarvelPlayer& me);
    void updateMyPicture();
    // Removes the picture, the name and the penalty letters after the local player has left the table.
    void resetPlayerHolderFor();

    const std::string& penaltyLetters() const { return penaltyLetters_; }
    void showPenaltyLetters(const std::string& letters);
    // Shows the letters, and lets the newest one blink.
    void updateYarvelStatus(const std::string& letters);

    // The panel is hidden while a profile or the result is shown.
    void setVisible(bool visible);

private:
    void showMinePlayerInfoHolder();
    void addButtons();
    void profilePressed();
    void chatPressed();
    void sendEmoticon(EMOTICONS_TYPE emoticon);
    void playEmoticonAnimation(EMOTICONS_TYPE emoticon);
    void removePlayingEmoticon();
    void refreshChatButton();

    engine::Node& layer_;
    const PlayLayout& layout_;
    engine::Ref<PenaltyWordFrame> penaltyWordFrame_;
    engine::Ref<ChatEmotionsLayer> emoticonPicker_;
    engine::Ref<engine::MenuItem> pictureButton_;
    engine::Ref<RoundPicture> picture_;
    engine::Ref<engine::MenuItem> chatButton_;
    engine::Ref<engine::Label> nameLabel_;
    engine::Ref<engine::Label> trophyLabel_;
    engine::Ref<engine::Sprite> trophyIcon_;
    engine::Ref<engine::Node> playingEmoticon_;  // null unless an emoticon is playing

    bool isVisible_ = true;
    std::string penaltyLetters_;
};
