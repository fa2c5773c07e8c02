/*
 * Assembles a player's button from layers that are added on demand. The constructor makes only the
 * picture; name, slot number, ring and answer marks come from separate calls, and the methods that
 * use the ring or the marks do nothing until generateYarvelLevelSprites has made them. The status
 * overlay, emoticon bubble and power-up mark replace their predecessors through the members that
 * refer to them.
 */
#include "widgets/players/player_button.h"

#include "platform/device/game_helper.h"
#include "table/power_up_kinds.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

// The z orders of the parts inside the button.
enum Z { kSlotNumberZ, kPictureZ, kAnswerZ, kStatusZ, kRingZ, kPowerUpZ, kEmoticonZ };

constexpr float kPictureRadius = 34;
constexpr float kPictureBox = 75;
constexpr Size kDownloadedPictureBox{70, 70};
constexpr int kNameLength = 10;
constexpr float kNameWidth = 124;  // less than 128, the smallest distance between the centers of two names
constexpr int kFadedRingOpacity = 90;
constexpr float kEmoticonFrameSeconds = 0.142f;

}  // namespace

PlayerButton::PlayerButton(const std::string& playerId, Handler onTapped)
    : MenuItem(makeSprite("player.png"), std::move(onTapped)) {
    // updateGuestAvatars reads the ID back from the node name.
    setName(playerId);
    picture_ = putInCenter(
        *this, create<RoundPicture>(kPictureRadius, kPictureBox, RoundPicture::ScaleMode::ShrinkOnly), kPictureZ);
    put(*picture_, makeSprite("player_gl.png"), {}, -1);
    picture_->showPlayer(playerId);
}

void PlayerButton::addName(const std::string& displayName) {
    const std::string shortName = GameHelper::getInstance()->getTrimmedStringWithRange(displayName, kNameLength);
    nameLabel_ = makeLabel(shortName, fonts::kMedium, 24);
    shrinkToWidth(*nameLabel_, kNameWidth);
    put(*this, nameLabel_, {width() / 2, -12 - nameLabel_->height() / 2});
}

void PlayerButton::addSlotNumber(int slot) {
    putInCenter(*this, makeLabel(std::to_string(slot), fonts::kBold, 25), kSlotNumberZ);
}

void PlayerButton::generateYarvelLevelSprites(const std::string& penaltyLetters) {
    letterRing_ = putInCenter(*this, create<LetterRing>(penaltyLetters), kRingZ);
    answerMarks_ = putInCenter(*this, create<AnswerMarks>(), kAnswerZ);
}

void PlayerButton::loadPicture(const std::string& url) {
    if (hasFinalPicture_) return;
    downloads_.loadPlayerPicture(url, [this](Ref<Texture> texture) {
        picture_->show(Sprite::fromTexture(std::move(texture)));
        fitInto(*picture_->picture(), kDownloadedPictureBox);
        hasFinalPicture_ = true;
    });
}

void PlayerButton::updateGuestAvatars() {
    if (hasFinalPicture_) return;
    picture_->showPlayer(name());
    // The flag is set only if showPlayer has produced a picture. Otherwise a later call, here or
    // to loadPicture, can still supply one.
    hasFinalPicture_ = picture_->picture() != nullptr;
}

void PlayerButton::showStatus(PLAYER_STATUS status) {
    // The exchange leaves the member null, so the last line can tell from it whether this call
    // added a new overlay: the ring then fades to 90, otherwise it returns to 255.
    if (statusOverlay_) std::exchange(statusOverlay_, nullptr)->removeFromParent();
    if (status == STATUS_LEFT) disablingPlayer();
    if (status == STATUS_WATCHING || status == STATUS_NOT_PLAYING) watchingPlayer();
    if (letterRing_) letterRing_->PlayerYarvelMapOpacity(statusOverlay_ ? kFadedRingOpacity : 255);
}

void PlayerButton::disablingPlayer() { addGreyOverlay("cross.png"); }

void PlayerButton::watchingPlayer() { addGreyOverlay("watchingplayer_icon.png"); }

void PlayerButton::addGreyOverlay(const char* iconFrameName) {
    statusOverlay_ = putInCenter(*this, makeSprite("playerleft_overlay.png"), kStatusZ);
    // The icon is a child of the overlay, so removing the overlay removes both.
    putInCenter(*statusOverlay_, makeSprite(iconFrameName));
}

void PlayerButton::updatingYarvelLevelSprites(const std::string& letters) {
    if (letterRing_) letterRing_->showLetters(letters);
}

void PlayerButton::showingPlayersOverlays(ANSWER_OVERLAY kind) {
    if (answerMarks_) answerMarks_->show(kind);
}

void PlayerButton::clearAnswerMarks() {
    if (answerMarks_) answerMarks_->clear();
}

void PlayerButton::showEmoticon(EMOTICONS_TYPE emoticon) {
    if (emoticonBubble_) emoticonBubble_->removeFromParent();
    emoticonBubble_ = putInCenter(*this, makeEmoticonBubble(), kEmoticonZ);
    const Size piece = makeSprite(LetterRing::kSegmentFrame)->contentSize();
    // Dividing by the button's own scale cancels it. With a segment 60 wide, a bubble 100 wide and
    // a button scale of 0.9, the factor is 120 / 100 / 0.9 = 1.33, and the bubble appears 120
    // wide, twice the segment.
    emoticonBubble_->setScale(2 * piece.width / emoticonBubble_->width() / scaleX(),
                              2.17f * piece.height / emoticonBubble_->height() / scaleY());

    auto face = putInCenter(*emoticonBubble_, makeEmoticon(emoticon));
    face->setScale(0.9f);
    // The bubble is only hidden at the end. It stays a child until the next emoticon replaces it.
    face->run(sequence(repeat(3, animate(makeEmoticonAnimation(emoticon, kEmoticonFrameSeconds))),
                       call([this] { emoticonBubble_->setVisible(false); })));
}

void PlayerButton::showPowerUp(const std::string& powerUpName) {
    if (powerUpMark_) powerUpMark_->removeFromParent();
    powerUpMark_ = putInCenter(*this, Sprite::fromFile(powerUpKind(powerUpName).playerMarkPicture), kPowerUpZ);
    powerUpMark_->setScale(0);
    const Action cover = scaleTo(0.5f, width() / powerUpMark_->width(), height() / powerUpMark_->height());
    const Action settle = parallel(moveTo(0.5f, at(0.5f, 0)), scaleTo(1, 0.6f));
    // The wait runs beside the growth, not after it: the mark covers the button after 0.5 seconds
    // and stays for one more. Then it shrinks to 0.6 while moving to the bottom edge, 2.5 seconds
    // in all.
    powerUpMark_->run(sequence(parallel(cover, wait(1.5f)), settle));
}

void PlayerButton::scaleIn(float delaySeconds) {
    // Buttons made outside the game scene start hidden, so the animation must show them first.
    setVisible(true);
    setScale(0);
    run(sequence(wait(delaySeconds), scaleTo(0.2f, 1.1f), scaleTo(0.1f, 1)));
    if (nameLabel_) nameLabel_->run(sequence(wait(delaySeconds), fadeIn(0.2f)));
}
