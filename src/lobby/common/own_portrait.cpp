/*
 * Shows the local player's round picture as a button at the road, with the name and the trophies
 * below it. initPlayerHolder() creates the nodes and must run before the other methods.
 * isPortraitShown_ remembers whether the portrait should be visible, so that a refresh of its data
 * does not reveal a hidden one. Places are derived in a chain from the button to the name to the
 * trophies, so each move of the button needs placeLabels() afterwards.
 */
#include "lobby/common/own_portrait.h"

#include "controller/base/current_table.h"
#include "controller/base/own_player.h"
#include "controller/content/player_pictures.h"
#include "controller/economy/wallet.h"
#include "controller/flow/navigation.h"
#include "controller/overlays/dialogs.h"
#include "controller/play/profiles.h"
#include "lobby/common/motions.h"
#include "lobby/lobby_kit.h"
#include "table/bare_jid.h"
#include "widgets/pictures/round_picture.h"

using namespace engine;

namespace lobby {
namespace {

constexpr float minePlayerProfileYOffset = roadLayerHeight;
constexpr float nameLabelYOffset = 13;
constexpr float chipsLabelYOffset = 25;
constexpr int kNameLength = 10;

Vec2 positionOnRoad() { return {visibleSize().width / 2, minePlayerProfileYOffset}; }

}  // namespace

OwnPortrait::OwnPortrait(Node& layer) : layer_(layer) {}
OwnPortrait::~OwnPortrait() = default;

void OwnPortrait::initPlayerHolder() {
    // Removes the nodes of an earlier call, so that no second portrait remains on the layer.
    discard(rootNode_);
    rootNode_ = put(layer_, create<Node>(), {}, z::kOnRoad);
    playerId_.clear();

    avatarButton_ = makeButton("player_gl.png", [this] { profileButtonSelector(); });
    avatarButton_->setPosition(positionOnRoad());
    avatarButton_->setVisible(false);
    // As a child of the button, the picture moves, scales and hides with it.
    picture_ = putInCenter(*avatarButton_, create<RoundPicture>(kPortraitRadius, kPortraitSize));
    acceptTouchesOnMenu(*put(*rootNode_, create<Menu>(avatarButton_)));

    nameLabel_ = put(*rootNode_, makeLabel("", fonts::kBold, 20, palette::kHeader));
    trophiesLabel_ = put(*rootNode_, makeLabel("", fonts::kBold, 20, palette::kHeader));
    trophyIcon_ = put(*rootNode_, Sprite::fromFile("yq_mainscreen_trophy.png"));
    hideLabels();
}

void OwnPortrait::showOnGameSelectionPage() {
    showOnMatchMakingPage();
    // Comes after the portrait is made visible. The button stays at scale 0 for 0.35 seconds and
    // then grows.
    popIn(*avatarButton_, 0.1f);
}

void OwnPortrait::showOnMatchMakingPage() {
    setVisible(true);
    setMainPlayerHolderPosition(false);
}

void OwnPortrait::setMainPlayerHolderPosition(bool bidding) {
    // During the bidding, the portrait sits lower by half its height less 10 points: 50 points for
    // a button 120 high.
    avatarButton_->setPosition(positionOnRoad() - Vec2{0, bidding ? avatarButton_->height() / 2 - 10 : 0});
    placeLabels();
    setTrophiesVisible(!bidding);
}

void OwnPortrait::placeLabels() {
    // With the button at 200 and 120 high, the name is placed at 200 - 60 - 13 = 127.
    nameLabel_->setPosition(avatarButton_->position() - Vec2{0, avatarButton_->height() / 2 + nameLabelYOffset});
    refreshTrophies();
}

void OwnPortrait::hideLabels() {
    nameLabel_->setVisible(false);
    setTrophiesVisible(false);
}

void OwnPortrait::setTrophiesVisible(bool shown) {
    trophiesLabel_->setVisible(shown);
    trophyIcon_->setVisible(shown);
}

void OwnPortrait::setVisible(bool shown) {
    isPortraitShown_ = shown;
    setAvailable(*avatarButton_, shown);
    nameLabel_->setVisible(shown);
    setTrophiesVisible(shown);
}

void OwnPortrait::showMainPlayerHolder(MenuType page) {
    // A portrait that is already shown keeps its current state, including that of its trophies.
    if (isPortraitShown_) return;
    setVisible(true);
    const bool isPublic = !currentGame() || isPublicGame();
    // Must follow setVisible(true), which shows the trophies on every page. Without a current
    // game, the game counts as public here.
    setTrophiesVisible(isPublic && page != MenuType::Bidding);
}

void OwnPortrait::refreshPlayerAvatar(MenuType page) {
    const std::string ownId = controller().me().myBareJid();
    // Without an ID there is no lookup, and the default picture is used below.
    const Ref<Sprite> face = ownId.empty() ? nullptr : controller().playerPictures().getSpriteForId(ownId);
    picture_->show(face ? face : Sprite::fromFile("defaultplayericon.png"));
    refreshName();
    if (!isPortraitShown_) return;  // the portrait stays hidden while a profile or the result is shown

    setVisible(true);
    // Comes after setVisible(true), because it hides the trophies again during the bidding and
    // moves the labels along with the button.
    setMainPlayerHolderPosition(page == MenuType::Bidding);
}

void OwnPortrait::refreshName() {
    nameLabel_->setString(
        toUpperCase(gameHelper().getTrimmedStringWithRange(controller().me().getMyName(), kNameLength)));
}

void OwnPortrait::refreshTrophies() {
    // The text is set before the icon is placed, because the icon stands beside the label and
    // depends on its width.
    trophiesLabel_->setString(controller().wallet().getMyTrophies());
    trophiesLabel_->setPosition(nameLabel_->position() - Vec2{0, nameLabel_->height() / 2 + chipsLabelYOffset});
    moveBeside(*trophiesLabel_, *trophyIcon_, Side::Left, 2);
}

void OwnPortrait::setPlayerId(const std::string& playerId) {
    // Stored first, because updateAvatarForID() compares its argument with this value.
    playerId_ = playerId;
    updateAvatarForID(playerId);
}

void OwnPortrait::updateAvatarForID(const std::string& playerId) {
    // Updates for other players are ignored. The comparison uses bare JIDs, so a different
    // resource part does not matter.
    if (isSameBareJid(playerId, playerId_)) picture_->showPlayer(playerId_);
}

void OwnPortrait::profileButtonSelector() {
    // Stops when the player is offline or an information dialog is already open, so a second tap
    // does not open another one.
    if (!controller().navigation().checkOnlineOrShowRetryDialog() ||
        controller().dialogs().findVisibleDialog(DialogSlot::Info))
        return;
    playTapSound();

    std::string firstPlayer;
    if (currentGame()) {
        const auto players = currentGame()->getPlayers();
        // A game without players has nobody to show, and front() must not be called on an empty
        // list.
        if (players.empty()) return;
        firstPlayer = players.front()->playerId;
    }
    controller().profiles().showInfoDialog();
    // Without a current game, the ID passed here is empty.
    controller().profiles().getPlayerInfo(controller().table().currentTableId(), firstPlayer);
    // The portrait hides only when the dialog is about the local player. It stays when the first
    // player at the table is somebody else.
    if (!currentGame() || controller().me().isMe(firstPlayer)) setVisible(false);
}

}  // namespace lobby
