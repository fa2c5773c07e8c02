#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu.h"
#include "play/chat_emotions_layer.h"
#include "play/penalty_word_frame.h"
#include "play/play_layout.h"
#include "widgets/pictures/round_picture.h"

struct YarvelPlayer;

// The local player at the bottom of the game: picture, name, trophies, penalty word, and the button that sends an
// emoticon to the table.
class OwnPanel {
public:
    OwnPanel(engine::Node& layer, const PlayLayout& layout);

    void showPlayer(const YarvelPlayer& me);
    void updateMyPicture();
    // Clears the panel after the local player has left the table.
    void resetPlayerHolderFor();

    const std::string& penaltyLetters() const { return penaltyLetters_; }
    void showLetters(const std::string& letters);
    // Shows the letters, and lets the newest one blink.
    void updateYarvelStatus(const std::string& letters);

    // The panel is hidden while a profile or the result is shown.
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
    engine::Ref<engine::Node> chatEmoticon_;  // null unless an emoticon is playing

    bool playersVisible_ = true;
    std::string penaltyLetters_;
};
