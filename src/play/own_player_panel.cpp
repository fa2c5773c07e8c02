/*
 * Builds the local player's nodes once and then keeps them in step with the game. The constructor
 * creates every node; later, showPlayer fills in the data, while setVisible and refreshChatButton
 * decide what is seen from isVisible_, the kind of game and playingEmoticon_. An emoticon chosen
 * in the picker passes through sendEmoticon to playEmoticonAnimation and ends in
 * removePlayingEmoticon, which gives the buttons back. A new set of penalty letters is stored here
 * and handed on to the penalty word frame.
 */
#include "play/own_player_panel.h"

#include "controller/base/own_player.h"
#include "controller/economy/wallet.h"
#include "controller/game_controller.h"
#include "controller/play/profiles.h"
#include "controller/social/chat.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"
#include "widgets/players/current_game.h"

using namespace engine;

namespace {

constexpr float kButtonScale = 0.75f;
// The buttons rest at 0.75 rather than 1, so the pressed scale is derived from that: 0.95 * 0.75 =
// 0.7125.
constexpr ButtonScales kPress{.normal = kButtonScale, .pressed = 0.95f * kButtonScale};
constexpr float kStatusHolderScale = 0.85f;
constexpr Color kCaption{241, 235, 157};
constexpr int kNameLength = 10;
constexpr float kEmoticonFrameSeconds = 0.1f;

}  // namespace

OwnPlayerPanel::OwnPlayerPanel(Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {
    // Must come first, because the two calls below use the nodes that it creates.
    showMinePlayerInfoHolder();
    updateMyPicture();
    setVisible(true);
}

// The order matters: the picker takes its size from the penalty word frame, and the name is placed
// by the bounds of the picture button, so addButtons has to run before the labels are made.
void OwnPlayerPanel::showMinePlayerInfoHolder() {
    penaltyWordFrame_ = put(layer_, create<PenaltyWordFrame>(), layout_.ownPlayerPosition(), play_z::kPenaltyWord);
    penaltyWordFrame_->setScale(kStatusHolderScale);

    emoticonPicker_ = ChatEmotionsLayer::createChatEmotionsLayer(penaltyWordFrame_->contentSize());
    put(layer_, emoticonPicker_, layout_.ownPlayerPosition() - emoticonPicker_->at(0.5f, 0.5f),
        play_z::kEmoticonPicker);
    emoticonPicker_->animateToShow(false);
    emoticonPicker_->setNotifierCallback(
        [this](ChatEmotionsLayer&, EMOTICONS_TYPE emoticon) { sendEmoticon(emoticon); });
    addButtons();

    // Measured down from the picture button: if its bounds start at y = 100, the name stands at 80
    // and the trophies at 53.
    const Vec2 namePlace{layout_.centerX(), pictureButton_->bounds().y - 20};
    nameLabel_ = put(layer_, makeLabel("", fonts::kBold, 20, kCaption), namePlace, play_z::kPlayers);
    trophyLabel_ = put(layer_, makeLabel("", fonts::kBold, 20, kCaption), namePlace - Vec2{0, 27}, play_z::kPlayers);
    trophyIcon_ = put(layer_, Sprite::fromFile("yq_mainscreen_trophy.png"), {}, play_z::kPlayers);
    trophyIcon_->setScale(0.9f);
    moveBeside(*trophyLabel_, *trophyIcon_, Side::Left, 1);
}

void OwnPlayerPanel::addButtons() {
    pictureButton_ = makeButton("player_gl.png", [this] { profilePressed(); });
    picture_ = putInCenter(*pictureButton_, create<RoundPicture>(62, 125));

    chatButton_ = makeButton(makeNineSlice("emo_msg_bg.png"), [this] { chatPressed(); });
    putInCenter(*chatButton_, makeSprite("emo_msg_icon.png"));

    pictureButton_->setPosition(layout_.ownPlayerPosition());
    chatButton_->setPosition(layout_.ownPlayerPosition() + pictureButton_->at(0.4f, -0.32f));
    // Each button gets its own menu at z order 102, one above the picker and the penalty word, so
    // both buttons stay in front of the open picker.
    for (const auto& button : {pictureButton_, chatButton_}) {
        button->setScale(kButtonScale);
        acceptTouchesOnMenu(*put(layer_, create<Menu>(button), {}, play_z::kOwnButtons), kPress);
    }
}

// Expects the local player's own record, because the trophies come from the wallet and the picture
// from the login, not from `me`.
void OwnPlayerPanel::showPlayer(const YarvelPlayer& me) {
    nameLabel_->setString(GameHelper::getInstance()->getTrimmedStringWithRange(me.playerName, kNameLength));
    trophyLabel_->setString(controller().wallet().getMyTrophies());
    // The width of the label changes with its text, so the icon is placed again after each new
    // count.
    moveBeside(*trophyLabel_, *trophyIcon_, Side::Left, 1);
    updateMyPicture();
    showPenaltyLetters(me.yarvelLetters);
}

void OwnPlayerPanel::updateMyPicture() {
    // Without an id the picture stays as it is; showPlayer tries again later.
    if (const std::string me = controller().me().myBareJid(); !me.empty()) picture_->showPlayer(me);
}

void OwnPlayerPanel::resetPlayerHolderFor() {
    if (Sprite* face = picture_->picture()) face->run(fadeOut(0.25f));
    nameLabel_->setString("");
    showPenaltyLetters("");
}

void OwnPlayerPanel::showPenaltyLetters(const std::string& letters) {
    penaltyLetters_ = letters;
    penaltyWordFrame_->showLetters(letters);
    // The red bar stays empty until the player has joined the game.
    const bool isInGame = myStatus() == STATUS_PLAYING || myStatus() == STATUS_YARVEL;
    // The letters themselves are marked whatever the status. With two letters, the bar gets 2
    // while the player is in the game, and otherwise 0.
    penaltyWordFrame_->updateMainPlayerYarvel(isInGame ? letters.size() : 0);
}

void OwnPlayerPanel::updateYarvelStatus(const std::string& letters) {
    // Has to precede the blinking, because showLetters stops the actions of all letters and would
    // end the blink at once.
    showPenaltyLetters(letters);
    if (!letters.empty()) penaltyWordFrame_->blinkLetter(letters.back());
}

void OwnPlayerPanel::setVisible(bool visible) {
    // Set before anything else, because removePlayingEmoticon and refreshChatButton read it to
    // decide about the chat button.
    isVisible_ = visible;
    if (!visible && playingEmoticon_) removePlayingEmoticon();
    if (!visible) emoticonPicker_->animateToShow(false);
    pictureButton_->setVisible(visible);
    nameLabel_->setVisible(visible);
    trophyLabel_->setVisible(visible && isPublicGame());
    trophyIcon_->setVisible(visible && isPublicGame());
    penaltyWordFrame_->setVisible(visible && hasOpponents());
    refreshChatButton();
}

void OwnPlayerPanel::refreshChatButton() { chatButton_->setVisible(isVisible_ && hasOpponents() && !playingEmoticon_); }

void OwnPlayerPanel::profilePressed() {
    playEffect(sounds::kSwitchTap);
    const auto* game = currentGame();
    // Without a game or a login, the profile would be empty and cover the question.
    if (!game || !controller().me().isLoggedIn()) return;
    // A user who is not among the game's players has no record there, so the id from the login is
    // used instead.
    const auto me = game->getPlayerInfoForId(controller().me().myBareJid());
    controller().profiles().showInfoDialog();
    controller().profiles().getPlayerInfo(game->getTableId(), me ? me->playerId : controller().me().myBareJid());
    // The panel does not come back by itself: showMainPlayerHolder or the strip's profile callback
    // in PlayersAtTable shows it again.
    setVisible(false);
}

void OwnPlayerPanel::chatPressed() { emoticonPicker_->animateToShow(!emoticonPicker_->isVisible()); }

void OwnPlayerPanel::sendEmoticon(EMOTICONS_TYPE emoticon) {
    const std::string me = controller().me().myBareJid();
    if (me.empty()) return;
    // The emoticon travels as the decimal text of its enum value, so value 3 is sent as "3".
    // Without a game nothing is sent, but the animation still plays.
    if (const auto* game = currentGame()) {
        controller().chat().sendGameMessage(me, std::to_string(emoticon), game->getTableId());
    }
    emoticonPicker_->setEmoticonsLayerVisible(false);
    playEmoticonAnimation(emoticon);
}

// Bubble and face hang under one node, so removing that node clears both. Until the face has run
// its frames three times, the picture button is disabled and the chat button hidden.
void OwnPlayerPanel::playEmoticonAnimation(EMOTICONS_TYPE emoticon) {
    playingEmoticon_ = put(layer_, create<Node>(), layout_.ownPlayerPosition(), play_z::kOwnButtons);
    fitInto(*put(*playingEmoticon_, makeEmoticonBubble()), {150, 150});
    auto face = makeEmoticon(emoticon);
    put(*playingEmoticon_, create<RoundPicture>(70, 140))->show(face);
    face->run(sequence(repeat(3, animate(makeEmoticonAnimation(emoticon, kEmoticonFrameSeconds))),
                       call([this] { removePlayingEmoticon(); })));
    pictureButton_->setEnabled(false);
    refreshChatButton();
}

void OwnPlayerPanel::removePlayingEmoticon() {
    // Needs a playing emoticon, which setVisible checks first. The member is cleared here so that
    // refreshChatButton below can show the chat button again.
    std::exchange(playingEmoticon_, nullptr)->removeFromParent();
    emoticonPicker_->animateToShow(false);
    pictureButton_->setEnabled(true);
    refreshChatButton();
}
