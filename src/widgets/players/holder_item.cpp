/*
 * Assembles a player's button from layers and updates them during the game. The constructor makes
 * only the picture; the name, slot number, letter ring and answer marks are added on demand, and
 * updates to a ring or marks that do not exist are ignored. Status, emoticon and power-up overlays
 * are made anew each time, after the previous one is removed. hasOwnPicture_ decides whether
 * another picture may still be requested.
 */
#include "widgets/players/holder_item.h"

#include "platform/device/game_helper.h"
#include "table/power_up_kinds.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

// The z orders of the parts inside the button. The parts are children of the button and not of the scene, because
// otherwise they would be drawn over dialogs and over the cloud curtain.
enum Z { kSlotNumberZ, kPictureZ, kAnswerZ, kStatusZ, kRingZ, kPowerUpZ, kEmoticonZ };

constexpr float kPictureRadius = 34;
constexpr float kPictureBox = 75;
constexpr Size kDownloadedPictureBox{70, 70};
constexpr int kNameLength = 10;
constexpr float kNameWidth = 124;  // less than 128, which is the distance between neighbouring buttons
constexpr int kFaintLetters = 90;
constexpr float kEmoticonFrameSeconds = 0.142f;

}  // namespace

HolderItem::HolderItem(const std::string& playerId, Handler whenTapped)
    : MenuItem(makeSprite("player.png"), std::move(whenTapped)) {
    // updateGuestAvatars reads the player ID back from this name.
    setName(playerId);
    picture_ =
        putInMiddle(*this, create<RoundPicture>(kPictureRadius, kPictureBox, RoundPicture::Fit::ShrinkOnly), kPictureZ);
    // The z order of -1 keeps this behind the player's picture. It survives a change of picture,
    // because RoundPicture::show removes only its own sprite.
    put(*picture_, makeSprite("player_gl.png"), {}, -1);
    // hasOwnPicture_ stays false here, so a download can still replace this first picture.
    picture_->showPlayer(playerId);
}

void HolderItem::addName(const std::string& displayName) {
    const std::string shortName = GameHelper::getInstance()->getTrimmedStringWithRange(displayName, kNameLength);
    nameLabel_ = makeLabel(shortName, fonts::kMedium, 24);
    // The name is already cut by length, but wide letters can still exceed the limit, so it is
    // scaled as well.
    shrinkToWidth(*nameLabel_, kNameWidth);
    // Leaves a gap of 12 below the button: a label 30 high gets y = -12 - 15 = -27.
    put(*this, nameLabel_, {width() / 2, -12 - nameLabel_->height() / 2});
}

void HolderItem::addSlotNumber(int slot) {
    putInMiddle(*this, makeLabel(std::to_string(slot), fonts::kBold, 25), kSlotNumberZ);
}

void HolderItem::generateYarvelLevelSprites(const std::string& penaltyLetters) {
    letterRing_ = putInMiddle(*this, create<LetterRing>(penaltyLetters), kRingZ);
    answerMarks_ = putInMiddle(*this, create<AnswerMarks>(), kAnswerZ);
}

void HolderItem::loadPicture(const std::string& url) {
    if (hasOwnPicture_) return;
    loads_.loadFace(url, [this](Ref<Texture> texture) {
        picture_->show(Sprite::fromTexture(std::move(texture)));
        // picture_ only shrinks and would leave a small picture as it is. This second fit brings
        // it to the 70 by 70 box as well.
        fitInto(*picture_->picture(), kDownloadedPictureBox);
        // Set on arrival and not at the start, so that after a failed download loadPicture can be
        // called again.
        hasOwnPicture_ = true;
    });
}

void HolderItem::updateGuestAvatars() {
    if (hasOwnPicture_) return;
    picture_->showPlayer(name());
    // A picture found here counts as the player's own, and later calls of loadPicture do nothing.
    hasOwnPicture_ = picture_->picture() != nullptr;
}

void HolderItem::showStatus(PLAYER_STATUS status) {
    // Also clears the member, so that further down a null statusOverlay_ means that the new status
    // needs no overlay.
    if (statusOverlay_) std::exchange(statusOverlay_, nullptr)->removeFromParent();
    if (status == STATUS_LEFT) disablingPlayer();
    if (status == STATUS_WATCHING || status == STATUS_NOT_PLAYING) watchingPlayer();
    if (letterRing_) letterRing_->PlayerYarvelMapOpacity(statusOverlay_ ? kFaintLetters : 255);
}

void HolderItem::disablingPlayer() { greyOver("cross.png"); }

void HolderItem::watchingPlayer() { greyOver("watchingplayer_icon.png"); }

void HolderItem::greyOver(const char* icon) {
    statusOverlay_ = putInMiddle(*this, makeSprite("playerleft_overlay.png"), kStatusZ);
    // The icon is a child of the overlay and disappears with it.
    putInMiddle(*statusOverlay_, makeSprite(icon));
}

void HolderItem::updatingYarvelLevelSprites(const std::string& letters) {
    if (letterRing_) letterRing_->showLetters(letters);
}

void HolderItem::showingPlayersOverlays(ANSWER_OVERLAY kind) {
    if (answerMarks_) answerMarks_->show(kind);
}

void HolderItem::clearAnswer() {
    if (answerMarks_) answerMarks_->clear();
}

void HolderItem::showEmoticon(EMOTICONS_TYPE emoticon) {
    if (emoticonBubble_) emoticonBubble_->removeFromParent();
    emoticonBubble_ = putInMiddle(*this, makeEmoticonBubble(), kEmoticonZ);
    const Size piece = makeSprite(LetterRing::kPiece)->contentSize();
    // Dividing by the button's scale cancels its effect on the child. With a piece 50 wide, a
    // bubble 100 wide and a button scale of 0.5, the result is 2 * 50 / 100 / 0.5 = 2, and the
    // bubble appears 100 wide, as wide as two pieces.
    emoticonBubble_->setScale(2 * piece.width / emoticonBubble_->width() / scaleX(),
                              2.17f * piece.height / emoticonBubble_->height() / scaleY());

    auto face = putInMiddle(*emoticonBubble_, makeEmoticon(emoticon));
    face->setScale(0.9f);
    // After three rounds the bubble is only hidden; the next emoticon removes it.
    face->run(sequence(repeat(3, animate(emoticonAnimation(emoticon, kEmoticonFrameSeconds))),
                       call([this] { emoticonBubble_->setVisible(false); })));
}

void HolderItem::showPowerUp(const std::string& powerUpName) {
    if (powerUpMark_) powerUpMark_->removeFromParent();
    powerUpMark_ = putInMiddle(*this, Sprite::fromFile(powerUpKind(powerUpName).seatPicture), kPowerUpZ);
    powerUpMark_->setScale(0);
    // The mark grows to the size of the button: a mark 200 wide on a button 100 wide ends at a
    // horizontal scale of 0.5.
    const Action cover = scaleTo(0.5f, width() / powerUpMark_->width(), height() / powerUpMark_->height());
    const Action settle = together(moveTo(0.5f, at(0.5f, 0)), scaleTo(1, 0.6f));
    // The mark covers the button after 0.5 seconds and stays until 1.5, because the wait runs
    // alongside the growth. It then moves to the lower edge by 2.0 and reaches its final scale at
    // 2.5.
    powerUpMark_->run(sequence(together(cover, wait(1.5f)), settle));
}

void HolderItem::growIn(float delay) {
    setVisible(true);
    setScale(0);
    // Overshoots to 1.1 and settles at 1. With a delay of 0.4, the button is done at 0.7 seconds
    // and the name has faded in at 0.6.
    run(sequence(wait(delay), scaleTo(0.2f, 1.1f), scaleTo(0.1f, 1)));
    if (nameLabel_) nameLabel_->run(sequence(wait(delay), fadeIn(0.2f)));
}
