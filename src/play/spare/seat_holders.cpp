/*
 * Keeps a button, a name label and a set of marks for the seat of each other player, and fills or
 * empties them as players come and go. showPlayerInfoHolder must run first, since a player who
 * joins before that is recorded in players_ but gets no holder. A holder with an empty playerId is
 * free. holdersByPlayerId_ points into the playerHolders_ vector, so the vector must not grow or
 * shrink while the map has entries.
 */
#include "play/spare/seat_holders.h"

#include <algorithm>

#include "controller/content/player_pictures.h"
#include "controller/game_controller.h"
#include "play/spare/player_positions.h"
#include "widgets/kit.h"
#include "widgets/pictures/round_picture.h"
#include "widgets/players/player_info_holder.h"

using namespace engine;

namespace {

enum Z { kPictureZ, kAnswerZ, kRingZ };

constexpr float kNameWidth = 100;
constexpr float kOffsetForName = 20;
constexpr float kSideOffsetForPlayerImage = 14;
constexpr float kTopBottomOffsetForPlayerImage = 46;

void replacePicture(SeatHolders::Holder& holder, Ref<Node> picture) {
    // The old picture has to leave the button first, or both would stay on it, as the holder keeps
    // only the newest one.
    if (holder.picture) holder.picture->removeFromParent();
    holder.picture = putInCenter(*holder.menuItem, std::move(picture), kPictureZ);
}

void showLetters(SeatHolders::Holder& holder, const std::string& letters) {
    holder.penaltyLetters = letters;
    if (holder.letterRing) holder.letterRing->removeFromParent();
    holder.letterRing = putInCenter(*holder.menuItem, create<LetterRing>(letters), kRingZ);
}

}  // namespace

void SeatHolders::showPlayerInfoHolder(int seatCount) {
    if (!playerHolders_.empty()) return;
    // Seat 0 is left out: a seatCount of 4 gives holders for seats 1 to 3, at indexes 0 to 2 of
    // the vector.
    for (int seat = 1; seat < seatCount; ++seat) playerHolders_.push_back(makeHolder(seat));
}

SeatHolders::Holder SeatHolders::makeHolder(int seat) {
    Holder holder;
    holder.menuItem = makeButton("players.png", [this, seat] { profilePressed(seat); });
    putButton(layer_, holder.menuItem, {}, play_z::kPlayers);
    holder.answerMarks = putInCenter(*holder.menuItem, create<AnswerMarks>(), kAnswerZ);
    holder.nameLabel = put(layer_, makeLabel("", fonts::kMedium, 16, palette::kHeader), {}, play_z::kPlayers);
    return holder;
}

void SeatHolders::placePlayersAtBottom() {
    int seat = 0;
    for (const Holder& holder : playerHolders_) {
        MenuItem& item = *holder.menuItem;
        item.setPosition(getHolderPosFor(layout_, ++seat));
        item.setVisible(false);
        // The label takes its place from the button's bounds, so the button must be positioned
        // first.
        holder.nameLabel->setPosition({item.x(), item.bounds().y - kOffsetForName});
        holder.nameLabel->setVisible(false);
    }
}

void SeatHolders::resetPlayerHolder() {
    for (const Holder& holder : playerHolders_) {
        if (Node* menu = holder.menuItem->parent()) menu->removeFromParent();
        holder.nameLabel->removeFromParent();
    }
    holdersByPlayerId_.clear();
    playerHolders_.clear();
}

void SeatHolders::handleNewPlayerJoined(Player player) {
    players_.seat(player, "");
    const auto free = std::ranges::find(playerHolders_, "", &Holder::playerId);
    // A player who already has a holder keeps it, so a repeated join neither takes a second seat
    // nor refreshes the name and picture.
    if (free == playerHolders_.end() || getPlayerHolderFor(player->playerId)) return;
    holdersByPlayerId_[player->playerId] = &*free;
    free->playerId = player->playerId;
    free->nameLabel->setString(player->playerName);
    shrinkToWidth(*free->nameLabel, kNameWidth);
    updatePlayerPicture(*free);
    showLetters(*free, player->yarvelLetters);
}

void SeatHolders::handlePlayerLeft(const std::string& playerId) {
    // Empties the holder while the map can still find it; the map entry goes afterwards.
    if (Holder* holder = getPlayerHolderFor(playerId)) resetPlayerHolderFor(*holder);
    removePlayerFromPlayerHolderFor(playerId);
}

void SeatHolders::resetPlayerHolderFor(Holder& holder) {
    // Detaches the picture from the holder before it fades, so a player who takes the seat within
    // the 0.25 seconds gets a new picture without cutting the fade short.
    if (const auto picture = std::exchange(holder.picture, nullptr)) {
        picture->setOpacityAffectsChildren(true);
        picture->run(removeAfter(*picture, fadeOut(0.25f)));
    }
    holder.playerId.clear();
    holder.nameLabel->setString("");
    holder.answerMarks->clear();
    showLetters(holder, "");
}

void SeatHolders::updateYarvelStatus(const std::string& playerId, const std::string& letters) {
    if (Holder* holder = getPlayerHolderFor(playerId)) showLetters(*holder, letters);
}

void SeatHolders::updatePlayerPicture(Holder& holder) {
    const auto picture = create<RoundPicture>(35, 75);
    picture->showPlayer(holder.playerId);
    replacePicture(holder, picture);
}

void SeatHolders::updateWithDownloadedAvatar() {
    for (const auto& [playerId, holder] : holdersByPlayerId_) {
        const Ref<Sprite> picture = controller().playerPictures().getSpriteForId(playerId);
        if (!picture) continue;
        const MenuItem& item = *holder->menuItem;
        replacePicture(*holder, picture);
        // Each axis has its own scale, so the picture fits the inner area of the button but may be
        // stretched. On a button 114 wide, a picture 200 wide gets (114 - 14) / 200 = 0.5.
        picture->setScale((item.width() - kSideOffsetForPlayerImage) / picture->width(),
                          (item.height() - kTopBottomOffsetForPlayerImage) / picture->height());
        picture->setY(picture->y() - kSideOffsetForPlayerImage / 2);
    }
}

SeatHolders::Holder* SeatHolders::getPlayerHolderFor(const std::string& playerId) {
    const auto found = holdersByPlayerId_.find(playerId);
    return found == holdersByPlayerId_.end() ? nullptr : found->second;
}

std::string SeatHolders::getMaxYarvelStringStatus() const {
    std::vector<PlayerInfoHolderStruct> seated;
    for (const Holder& holder : playerHolders_) {
        const Player player = getPlayerInfoForId(holder.playerId);
        if (player) seated.push_back({.penaltyLetters = holder.penaltyLetters, .status = player->status});
    }
    return longestPenaltyLetters(seated);
}
