#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/widgets/menu_item.h"
#include "protocol/social/players.h"
#include "widgets/pictures/emoticons.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/players/answer_marks.h"
#include "widgets/players/letter_ring.h"

// A player's round button in the strip, with all that is shown on it. It is named after the player.
class HolderItem : public engine::MenuItem {
public:
    HolderItem(const std::string& playerId, Handler whenTapped);

    void addName(const std::string& displayName);
    void addSlotNumber(int slot);  // behind the picture
    // The letter ring and the answer marks, which only the game has.
    void generateYarvelLevelSprites(const std::string& penaltyLetters);

    // The first picture that arrives after the holder was made is the one it keeps.
    void loadPicture(const std::string& url);
    void updateGuestAvatars();

    // Greys somebody who watches or has left.
    void showStatus(PLAYER_STATUS status);
    void updatingYarvelLevelSprites(const std::string& letters);
    void showingPlayersOverlays(ANSWER_OVERLAY kind);
    void clearAnswer();
    void showEmoticon(EMOTICONS_TYPE emoticon);
    void showPowerUp(const std::string& powerUpName);

    void growIn(float delay);

private:
    void disablingPlayer();
    void watchingPlayer();
    void greyOver(const char* icon);

    engine::Ref<RoundPicture> picture_;
    bool hasOwnPicture_ = false;
    PictureLoads loads_{"YarvelPageView::updatePlayerAvatars"};
    engine::Ref<engine::Label> nameLabel_;
    engine::Ref<LetterRing> letterRing_;
    engine::Ref<AnswerMarks> answerMarks_;
    engine::Ref<engine::Sprite> statusOverlay_;
    engine::Ref<engine::Sprite> emoticonBubble_;
    engine::Ref<engine::Sprite> powerUpMark_;
};
