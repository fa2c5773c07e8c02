/*
 * Draws one place at the table and switches it between searching and taken. playerId_ decides
 * which: it is empty while the place is free, and take() and resetPlayerHolder() change it before
 * they touch the picture or the texts. The search is a chain of actions in which each avatar
 * starts the next, while reveal_ holds the delayed appearance of a new player's name so that it
 * can be cancelled. popUp() also restores the size and the texts after leaveForTheRoad().
 */
#include "lobby/waiting/seat.h"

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

float chance() { return static_cast<float>(randomReal()); }

Ref<RoundPicture> makeWindow() { return create<RoundPicture>(kPortraitRadius, kPortraitBox); }

// Moves the filled part back to the left end of the progress bar.
void loadingCallback(Node& fill) { fill.setX(fill.width() / 2); }

}  // namespace

// The shares count down from the top edge of the screen: with a room of 1000, index 1 lies 380
// below it.
Vec2 Seat::placeOf(int index, float room) {
    constexpr float kShares[kCount] = {0.2f, 0.38f, 0.56f, 0.74f};
    return {visibleSize().width / 2, visibleSize().height - kShares[index] * room};
}

// avatarButton_ must exist before the labels, because namePlace() measures its width.
Seat::Seat(MenuItem::Handler whenTapped) : avatarButton_(makeButton("playersearching.png", std::move(whenTapped))) {
    nameLabel_ = putFromLeft(*this, makeLabel(kSearching, fonts::kMedium, 28, colors::black), namePlace());
    valueLabel_ = putFromLeft(*this, makeLabel("", fonts::kMedium, 22, colors::black), valuePlace());
    addSearchBar();
    putButton(*this, avatarButton_, {});
    searchWindow_ = putInMiddle(*avatarButton_, makeWindow());

    nameLabel_->setVisible(false);
    setVisible(false);
}

Seat::~Seat() = default;

Vec2 Seat::namePlace() const { return {avatarButton_->width() / 2 + kTextGap, 14}; }
Vec2 Seat::valuePlace() const { return namePlace() - Vec2{0, 34}; }

// Each bar gets a random length and speed, so that the four bars do not move in step.
void Seat::addSearchBar() {
    searchBar_ = putFromLeft(*this, makeNineSlice("searchbarbg.png", {loadingBarWidth, 0}), valuePlace());
    searchBar_->setVisible(false);

    // If chance() gives 0.5, the fill is 75 wide and its center goes from 37.5 to 162.5, so it
    // starts and ends flush with the ends of the bar.
    const float length = loadingBarWidth * (0.25f + 0.25f * chance());
    Node& fill =
        *put(*searchBar_, makeNineSlice("searchbarfill.png", {length, 0}), {length / 2, searchBar_->height() / 2});
    const float seconds = loadingBarSpeed + 0.1f * chance() - 0.05f;
    fill.run(
        forever(sequence(moveBy(seconds, {loadingBarWidth - length, 0}), call([&fill] { loadingCallback(fill); }))));
}

void Seat::popUp(bool isTableWaiting) {
    setVisible(true);
    if (isFree()) nameLabel_->setString(kSearching);
    // A running reveal shows the texts itself when its wait is over.
    if (!reveal_.isRunning()) showTexts();
    searchBar_->setVisible(isFree() && isTableWaiting);
    avatarButton_->stopActions();
    avatarButton_->run(sequence(scaleTo(0.25f, 1.3f), scaleTo(0.25f, 1), call([this] { startSearching(); })));
}

void Seat::showTexts() {
    for (const auto& label : {nameLabel_, valueLabel_}) {
        // An old slide or fade would go on changing the label after the reset below.
        label->stopActions();
        label->setOpacity(255);
        label->setVisible(true);
        shrinkToWidth(*label, kTextWidth);
    }
    nameLabel_->setPosition(namePlace());
    valueLabel_->setPosition(valuePlace());
}

void Seat::startSearching(Order order) {
    // The call from popUp() comes half a second late, and a player may have taken the seat by
    // then.
    if (isFree()) shuffleAvatarsWhileSearching(randomInt(0, kAvatars - 1), order);
}

// Slides one avatar in and out, and calls itself for the next after 1.15 seconds. Avatars count
// from 0 but the pictures from 1, so avatar 19 is avtar_20.png, and the modulo leads from there
// back to 0 when they come in turn.
void Seat::shuffleAvatarsWhileSearching(int avatar, Order order) {
    const auto face = makeSprite("avtar_" + std::to_string(avatar + 1) + ".png");
    searchWindow_->show(face);
    face->setX(-kPortraitBox);
    const Action slide = moveBy(0.2f, {kPortraitBox, 0});
    face->run(sequence(slide, wait(0.2f), slide, wait(0.55f), call([this, avatar, order] {
                           const int next = order == Order::InTurn ? avatar + 1 : randomInt(0, kAvatars - 1);
                           shuffleAvatarsWhileSearching(next % kAvatars, order);
                       })));
}

void Seat::stopSearching() {
    searchBar_->setVisible(false);
    searchWindow_->show(nullptr);
    if (isFree()) nameLabel_->setString("");
}

void Seat::take(const std::string& playerId, const std::string& name, std::int64_t chips, bool announced) {
    // The ID comes first, because stopSearching() and updatePlayerPicture() read it.
    playerId_ = playerId;
    stopSearching();
    updatePlayerPicture();

    nameLabel_->setString(helper().getTrimmedStringWithRange(name, kNameLength));
    valueLabel_->setString(helper().getChipsInShortFormat(chips));
    if (!announced) return showTexts();
    nameLabel_->setVisible(false);
    valueLabel_->setVisible(false);
    reveal_ = run(sequence(wait(0.25f), call([this] { showNameAndMoneyForPlayerFound(); })));
}

void Seat::showNameAndMoneyForPlayerFound() {
    playEffect("sounds/YQ_SD_UI_Matchmaking_v3.mp3");
    showTexts();
    for (const auto& label : {nameLabel_, valueLabel_}) {
        // The target is the label's present place, so it must be read before the label is moved
        // left to its start.
        label->run(together(easeOut(moveTo(0.5f, label->position()), 2), fadeIn(0.25f)));
        label->setX(-kPortraitRadius);
        label->setOpacity(0);
    }
}

void Seat::updatePlayerPicture() {
    discard(pictureWindow_);
    pictureWindow_ = putInMiddle(*avatarButton_, makeWindow());
    pictureWindow_->showPlayer(playerId_);
    if (Sprite* picture = pictureWindow_->picture()) {
        picture->setX(-45);
        picture->run(moveBy(0.25f, {45, 0}));
    }
}

void Seat::resetPlayerHolder() {
    reveal_.stop();
    playerId_.clear();
    // pictureWindow_ becomes null at once while the old window fades. A player who sits down in
    // that time gets a new window, and the fade is not cut short.
    if (const auto old = std::exchange(pictureWindow_, nullptr)) old->run(thenRemove(*old, fadeOut(0.25f)));

    nameLabel_->setString(kSearching);
    valueLabel_->setString("");
    showTexts();
    searchBar_->setVisible(true);
    startSearching();
}

// The texts leave after `delay`, the picture starts to shrink 0.25 seconds later, and whenGone
// runs 1.25 seconds after `delay`. A delay of 0.1 thus ends at 1.35 seconds.
void Seat::leaveForTheRoad(float delay, std::function<void()> whenGone) {
    reveal_.stop();
    for (const auto& label : {nameLabel_, valueLabel_}) {
        label->run(sequence(wait(delay), together(moveTo(0.25f, {-kPortraitRadius, label->y()}), fadeOut(0.25f))));
    }
    avatarButton_->run(sequence(wait(delay + 0.25f), scaleTo(0.5f, 0), wait(0.5f), call(std::move(whenGone))));
}

}  // namespace lobby
