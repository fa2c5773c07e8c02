#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu_item.h"
#include "protocol/social/players.h"
#include "widgets/pictures/emoticons.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/players/answer_marks.h"
#include "widgets/players/letter_ring.h"

// The round button of a player in a YarvelPageView. It shows the player's picture, name, status and answer. Its node
// name is the player's ID.
class PlayerButton : public engine::MenuItem {
public:
    PlayerButton(const std::string& playerId, Handler onTapped);

    void addName(const std::string& displayName);
    void addSlotNumber(int slot);  // drawn behind the picture
    // Adds the letter ring and the answer marks. Only the game scene uses them.
    void generateYarvelLevelSprites(const std::string& penaltyLetters);

    // These two functions do nothing after one of them has set a picture.
    void loadPicture(const std::string& url);
    void updateGuestAvatars();

    // Greys the button out for STATUS_NOT_PLAYING, STATUS_WATCHING and STATUS_LEFT. Otherwise shows it normally.
    void showStatus(PLAYER_STATUS status);
    void updatingYarvelLevelSprites(const std::string& letters);
    void showingPlayersOverlays(ANSWER_OVERLAY kind);
    void clearAnswerMarks();
    void showEmoticon(EMOTICONS_TYPE emoticon);
    void showPowerUp(const std::string& powerUpName);

    void scaleIn(float delaySeconds);

private:
    void disablingPlayer();
    void watchingPlayer();
    void addGreyOverlay(const char* iconFrameName);

    engine::Ref<RoundPicture> picture_;
    bool hasFinalPicture_ = false;
    PictureDownloads downloads_{"YarvelPageView::updatePlayerAvatars"};
    engine::Ref<engine::Label> nameLabel_;
    engine::Ref<LetterRing> letterRing_;
    engine::Ref<AnswerMarks> answerMarks_;
    engine::Ref<engine::Sprite> statusOverlay_;
    engine::Ref<engine::Sprite> emoticonBubble_;
    engine::Ref<engine::Sprite> powerUpMark_;
};
