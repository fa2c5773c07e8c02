/*
 * Animates one seat of the matchmaking screen through the states free, taken and hidden. The empty
 * or filled playerId_ decides the state: isFree() reads it, and the search text, bar and sliding
 * avatars depend on it. showPlayer() fills the slot and stops the search, and resetPlayerHolder()
 * empties it and starts the search again. textAnimation_ holds the delayed reveal of the name and
 * chips, so the methods that show, reset or hide the slot must check or stop it before they touch
 * the labels.
 */
#include "lobby/waiting/opponent_slot.h"

#include "lobby/lobby_kit.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace lobby {
namespace {

constexpr char kSearching[] = "Searching ...";
constexpr int kAvatars = 20;
constexpr int kNameLength = 12;

constexpr float kTextGap = 16;  // from the border of the picture
constexpr float kTextWidth = 220;
constexpr float loadingBarWidth = 200;
constexpr float loadingBarSpeed = 0.75f;

float randomFraction() { return static_cast<float>(randomReal()); }

Ref<RoundPicture> makePictureFrame() { return create<RoundPicture>(kPortraitRadius, kPortraitSize); }

// Moves the filled part back to the left end of the progress bar.
void loadingCallback(Node& fill) { fill.setX(fill.width() / 2); }

}  // namespace

Vec2 OpponentSlot::slotPosition(int index, float usableHeight) {
    // Shares of usableHeight, measured down from the top of the screen, so the index must be 0 to
    // 3. With a visible height of 1200 and a usable height of 1000, index 1 gives y = 1200 - 380 =
    // 820.
    constexpr float kShares[kSlotCount] = {0.2f, 0.38f, 0.56f, 0.74f};
    return {visibleSize().width / 2, visibleSize().height - kShares[index] * usableHeight};
}

OpponentSlot::OpponentSlot(MenuItem::Handler onTapped)
    : avatarButton_(makeButton("playersearching.png", std::move(onTapped))) {
    nameLabel_ = putLeftAligned(*this, makeLabel(kSearching, fonts::kMedium, 28, colors::black), namePosition());
    chipsLabel_ = putLeftAligned(*this, makeLabel("", fonts::kMedium, 22, colors::black), chipsPosition());
    addSearchProgressBar();
    putButton(*this, avatarButton_, {});
    searchAnimationPicture_ = putInCenter(*avatarButton_, makePictureFrame());

    nameLabel_->setVisible(false);
    setVisible(false);
}

OpponentSlot::~OpponentSlot() = default;

Vec2 OpponentSlot::namePosition() const { return {avatarButton_->width() / 2 + kTextGap, 14}; }
Vec2 OpponentSlot::chipsPosition() const { return namePosition() - Vec2{0, 34}; }

// Each bar gets a random length and speed, so that the four bars do not move in step.
void OpponentSlot::addSearchProgressBar() {
    searchProgressBar_ = putLeftAligned(*this, makeNineSlice("searchbarbg.png", {loadingBarWidth, 0}), chipsPosition());
    searchProgressBar_->setVisible(false);

    // A random fraction of 0.5 gives a length of 200 * 0.375 = 75, which leaves 125 for the fill
    // to travel.
    const float length = loadingBarWidth * (0.25f + 0.25f * randomFraction());
    Node& fill = *put(*searchProgressBar_, makeNineSlice("searchbarfill.png", {length, 0}),
                      {length / 2, searchProgressBar_->height() / 2});
    const float seconds = loadingBarSpeed + 0.1f * randomFraction() - 0.05f;
    // moveBy() is relative, so the callback must put the fill back after each run. Without it, the
    // fill would move further to the right with each repetition and leave the bar.
    fill.run(repeatForever(
        sequence(moveBy(seconds, {loadingBarWidth - length, 0}), call([&fill] { loadingCallback(fill); }))));
}

void OpponentSlot::showWithAnimation(bool isTableWaitingForPlayers) {
    setVisible(true);
    // stopSearchAnimation() blanks the text of a free slot, so it has to be set again here.
    if (isFree()) nameLabel_->setString(kSearching);
    // While the reveal from showPlayer() is pending, the labels must stay hidden, or the name
    // would appear before its sound and slide.
    if (!textAnimation_.isRunning()) showNameAndChips();
    searchProgressBar_->setVisible(isFree() && isTableWaitingForPlayers);
    // Ends a pulse or a hideWithAnimation() that is still running on the button. The onFinished of
    // such a hide is then not called. The new sequence ends at scale 1, which also restores a
    // picture that was shrunk to 0.
    avatarButton_->stopActions();
    avatarButton_->run(sequence(scaleTo(0.25f, 1.3f), scaleTo(0.25f, 1), call([this] { startSearchAnimation(); })));
}

void OpponentSlot::showNameAndChips() {
    for (const auto& label : {nameLabel_, chipsLabel_}) {
        // A stopped slide or fade leaves the label somewhere on its way, so opacity and position
        // are both reset in this method.
        label->stopActions();
        label->setOpacity(255);
        label->setVisible(true);
        shrinkToWidth(*label, kTextWidth);
    }
    nameLabel_->setPosition(namePosition());
    chipsLabel_->setPosition(chipsPosition());
}

void OpponentSlot::startSearchAnimation(AvatarOrder order) {
    if (isFree()) shuffleAvatarsWhileSearching(randomInt(0, kAvatars - 1), order);
}

void OpponentSlot::shuffleAvatarsWhileSearching(int avatar, AvatarOrder order) {
    const auto face = makeSprite("avtar_" + std::to_string(avatar + 1) + ".png");
    searchAnimationPicture_->show(face);
    // The face starts one picture size left of the center, slides in, rests, and slides out to the
    // right. One round takes 0.2 + 0.2 + 0.2 + 0.55 = 1.15 seconds, and then the face's own action
    // starts the next one.
    face->setX(-kPortraitSize);
    const Action slide = moveBy(0.2f, {kPortraitSize, 0});
    face->run(sequence(slide, wait(0.2f), slide, wait(0.55f), call([this, avatar, order] {
                           const int next = order == AvatarOrder::Sequential ? avatar + 1 : randomInt(0, kAvatars - 1);
                           // Keeps the index within 0 to 19, which are the files 1 to 20. In
                           // sequential order, 19 is followed by 20 % 20 = 0.
                           shuffleAvatarsWhileSearching(next % kAvatars, order);
                       })));
}

void OpponentSlot::stopSearchAnimation() {
    searchProgressBar_->setVisible(false);
    searchAnimationPicture_->show(nullptr);
    if (isFree()) nameLabel_->setString("");
}

void OpponentSlot::showPlayer(const std::string& playerId, const std::string& name, std::int64_t chips,
                              bool isAnimated) {
    // Must come first: stopSearchAnimation() asks isFree(), and updatePlayerPicture() reads the
    // id.
    playerId_ = playerId;
    stopSearchAnimation();
    updatePlayerPicture();

    nameLabel_->setString(gameHelper().getTrimmedStringWithRange(name, kNameLength));
    chipsLabel_->setString(gameHelper().getChipsInShortFormat(chips));
    if (!isAnimated) return showNameAndChips();
    nameLabel_->setVisible(false);
    chipsLabel_->setVisible(false);
    textAnimation_ = run(sequence(wait(0.25f), call([this] { showNameAndMoneyForPlayerFound(); })));
}

void OpponentSlot::showNameAndMoneyForPlayerFound() {
    playEffect("sounds/YQ_SD_UI_Matchmaking_v3.mp3");
    showNameAndChips();
    // The target of moveTo() is read from the label's final position, so the action must be built
    // before setX() moves the label to its start on the left.
    for (const auto& label : {nameLabel_, chipsLabel_}) {
        label->run(parallel(easeOut(moveTo(0.5f, label->position()), 2), fadeIn(0.25f)));
        label->setX(-kPortraitRadius);
        label->setOpacity(0);
    }
}

void OpponentSlot::updatePlayerPicture() {
    discard(playerPicture_);
    playerPicture_ = putInCenter(*avatarButton_, makePictureFrame());
    playerPicture_->showPlayer(playerId_);
    if (Sprite* picture = playerPicture_->picture()) {
        picture->setX(-45);
        picture->run(moveBy(0.25f, {45, 0}));
    }
}

void OpponentSlot::resetPlayerHolder() {
    // Otherwise a pending reveal would still play its sound after the player has left.
    textAnimation_.stop();
    playerId_.clear();
    // The member becomes null at once, while the old picture fades out and removes itself. A
    // player who arrives during the fade gets a new picture, and the old one is left to finish.
    if (const auto old = std::exchange(playerPicture_, nullptr)) old->run(removeAfter(*old, fadeOut(0.25f)));

    nameLabel_->setString(kSearching);
    chipsLabel_->setString("");
    showNameAndChips();
    searchProgressBar_->setVisible(true);
    startSearchAnimation();
}

void OpponentSlot::hideWithAnimation(float delaySeconds, std::function<void()> onFinished) {
    textAnimation_.stop();
    for (const auto& label : {nameLabel_, chipsLabel_}) {
        label->run(
            sequence(wait(delaySeconds), parallel(moveTo(0.25f, {-kPortraitRadius, label->y()}), fadeOut(0.25f))));
    }
    // The shrinking starts when the texts are gone. onFinished follows 0.25 + 0.5 + 0.5 = 1.25
    // seconds after the delay, so a delay of 0.5 gives 1.75 seconds.
    avatarButton_->run(sequence(wait(delaySeconds + 0.25f), scaleTo(0.5f, 0), wait(0.5f), call(std::move(onFinished))));
}

}  // namespace lobby
