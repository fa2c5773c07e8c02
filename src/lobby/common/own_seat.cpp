/*
 * Builds the local player's portrait and keeps its parts aligned. The button, the name and the
 * trophy count are children of one holder node, and positions pass down a chain: the name is
 * placed from the button, the count from the name, and the trophy icon from the count.
 * mainPlayerHolderShown_ records whether the portrait may be seen, so a refresh from the
 * controller updates the data without bringing back a hidden portrait. The methods use the nodes
 * without null checks, which is why initPlayerHolder must come first.
 */
#include "lobby/common/own_seat.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/content/pictures.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"
#include "table/same_address.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float minePlayerProfileYOffset = roadLayerHeight;
// Distance from the lower edge of the button to the centre of the name. chipsLabelYOffset does the
// same from the name to the trophy count.
constexpr float nameLabelYOffset = 13;
constexpr float chipsLabelYOffset = 25;
constexpr int kNameLength = 10;

Vec2 onTheRoadsEdge() { return {visibleSize().width / 2, minePlayerProfileYOffset}; }

}  // namespace

OwnSeat::OwnSeat(Node& layer) : layer_(layer) {}
OwnSeat::~OwnSeat() = default;

// The shown flag is kept. After a rebuild, refreshPlayerAvatar therefore shows the new portrait
// only if the old one had not been hidden.
void OwnSeat::initPlayerHolder() {
    discard(holder_);
    holder_ = put(layer_, create<Node>(), {}, z::kOnRoad);
    playerId_.clear();

    avatarButton_ = makeButton("player_gl.png", [this] { profileButtonSelector(); });
    avatarButton_->setPosition(onTheRoadsEdge());
    avatarButton_->setVisible(false);
    picture_ = putInMiddle(*avatarButton_, create<RoundPicture>(kPortraitRadius, kPortraitBox));
    acceptTouchesOnMenu(*put(*holder_, create<Menu>(avatarButton_)));

    nameLabel_ = put(*holder_, makeLabel("", fonts::kBold, 20, palette::kHeader));
    valueLabel_ = put(*holder_, makeLabel("", fonts::kBold, 20, palette::kHeader));
    trophy_ = put(*holder_, Sprite::fromFile("yq_mainscreen_trophy.png"));
    hideLabels();
}

void OwnSeat::showOnGameSelection() {
    showOnMatchMaking();
    popIn(*avatarButton_, 0.1f);
}

void OwnSeat::showOnMatchMaking() {
    setShown(true);
    setMainPlayerHolderPosition(false);
}

void OwnSeat::setMainPlayerHolderPosition(bool bidding) {
    // For the bidding, the centre moves down by half the height less 10. A button 100 high sinks
    // by 40, so 10 of it still stands above the edge of the road.
    avatarButton_->setPosition(onTheRoadsEdge() - Vec2{0, bidding ? avatarButton_->height() / 2 - 10 : 0});
    placeLabels();
    showTrophies(!bidding);
}

void OwnSeat::placeLabels() {
    nameLabel_->setPosition(avatarButton_->position() - Vec2{0, avatarButton_->height() / 2 + nameLabelYOffset});
    refreshTrophies();
}

void OwnSeat::hideLabels() {
    nameLabel_->setVisible(false);
    showTrophies(false);
}

void OwnSeat::showTrophies(bool shown) {
    valueLabel_->setVisible(shown);
    trophy_->setVisible(shown);
}

// Also turns the trophies on, whatever the page. Callers that need them hidden must do that
// afterwards.
void OwnSeat::setShown(bool shown) {
    mainPlayerHolderShown_ = shown;
    offer(*avatarButton_, shown);
    nameLabel_->setVisible(shown);
    showTrophies(shown);
}

void OwnSeat::showMainPlayerHolder(MenuType page) {
    // A portrait that is already shown keeps its present trophy setting.
    if (mainPlayerHolderShown_) return;
    setShown(true);
    // Having no game counts as public, so the trophies are shown on the game selection.
    const bool isPublic = !currentGame() || isPublicGame();
    showTrophies(isPublic && page != MenuType::Bidding);
}

void OwnSeat::refreshPlayerAvatar(MenuType page) {
    const std::string ownId = controller().me().myBareJid();
    const Ref<Sprite> face = ownId.empty() ? nullptr : controller().pictures().getSpriteForId(ownId);
    picture_->show(face ? face : Sprite::fromFile("defaultplayericon.png"));
    refreshName();
    if (!mainPlayerHolderShown_) return;  // the portrait stays hidden while a profile or the result is shown

    setShown(true);
    // Must follow setShown(true), which would otherwise leave the trophies visible during the
    // bidding.
    setMainPlayerHolderPosition(page == MenuType::Bidding);
}

void OwnSeat::refreshName() {
    nameLabel_->setString(inCapitals(helper().getTrimmedStringWithRange(controller().me().getMyName(), kNameLength)));
}

void OwnSeat::refreshTrophies() {
    valueLabel_->setString(controller().wallet().getMyTrophies());
    // Depends on the name's position, so the name has to be placed first. The icon comes last,
    // because it is placed beside the updated text.
    valueLabel_->setPosition(nameLabel_->position() - Vec2{0, nameLabel_->height() / 2 + chipsLabelYOffset});
    placeBeside(*valueLabel_, *trophy_, Side::Left, 2);
}

void OwnSeat::sitDown(const std::string& playerId) {
    playerId_ = playerId;
    updateAvatarForID(playerId);
}

void OwnSeat::updateAvatarForID(const std::string& playerId) {
    // Pictures that arrive for other players are ignored.
    if (sameAddress(playerId, playerId_)) picture_->showPlayer(playerId_);
}

void OwnSeat::profileButtonSelector() {
    if (!controller().navigation().requireOnline() || controller().dialogs().findVisibleDialog(DialogSlot::Info))
        return;
    playTapSound();

    // Stays empty without a game. In a game, the profile of the first player in the list is
    // requested.
    std::string firstPlayer;
    if (currentGame()) {
        const auto players = currentGame()->getPlayers();
        if (players.empty()) return;
        firstPlayer = players.front()->playerId;
    }
    controller().profiles().showInfoDialog();
    controller().profiles().getPlayerInfo(controller().table().currentTableId(), firstPlayer);
    // The portrait makes way for the player's own profile, but stays when the first player is
    // somebody else.
    if (!currentGame() || controller().me().isMe(firstPlayer)) setShown(false);
}

}  // namespace lobby
