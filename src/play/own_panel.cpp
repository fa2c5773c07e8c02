/*
 * Builds the local player's nodes once and then updates them in place. setPlayersVisible()
 * combines the requested visibility with the kind of game, while refreshChatButton() decides on
 * the chat button alone, because an emoticon that is playing also hides it. The picker reports a
 * choice to sendEmoticon(), which sends it to the table and plays it here until endEmoticon()
 * restores the buttons.
 */
#include "play/own_panel.h"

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
constexpr PressScales kPress{.resting = kButtonScale, .pressed = 0.95f * kButtonScale};
constexpr float kStatusHolderScale = 0.85f;
constexpr Color kCaption{241, 235, 157};
constexpr int kNameLength = 10;
constexpr float kEmoticonFrameSeconds = 0.1f;

}  // namespace

OwnPanel::OwnPanel(Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {
    showMinePlayerInfoHolder();
    updateMyPicture();
    setPlayersVisible(true);
}

void OwnPanel::showMinePlayerInfoHolder() {
    statusHolder_ = put(layer_, create<PenaltyWordFrame>(), layout_.ownHolder(), play_z::kPenaltyWord);
    statusHolder_->setScale(kStatusHolderScale);

    picker_ = ChatEmotionsLayer::createChatEmotionsLayer(statusHolder_->contentSize());
    put(layer_, picker_, layout_.ownHolder() - picker_->at(0.5f, 0.5f), play_z::kEmoticonPicker);
    picker_->animateToShow(false);
    picker_->setNotifierCallback([this](ChatEmotionsLayer&, EMOTICONS_TYPE emoticon) { sendEmoticon(emoticon); });
    // The buttons have to exist before the labels, because the place of the name is derived from
    // the bounds of the picture button.
    addButtons();

    const Vec2 namePlace{layout_.centreX(), pictureButton_->bounds().y - 20};
    nameLabel_ = put(layer_, makeLabel("", fonts::kBold, 20, kCaption), namePlace, play_z::kPlayers);
    trophyLabel_ = put(layer_, makeLabel("", fonts::kBold, 20, kCaption), namePlace - Vec2{0, 27}, play_z::kPlayers);
    trophyIcon_ = put(layer_, Sprite::fromFile("yq_mainscreen_trophy.png"), {}, play_z::kPlayers);
    trophyIcon_->setScale(0.9f);
    placeBeside(*trophyLabel_, *trophyIcon_, Side::Left, 1);
}

void OwnPanel::addButtons() {
    pictureButton_ = makeButton("player_gl.png", [this] { profilePressed(); });
    picture_ = putInMiddle(*pictureButton_, create<RoundPicture>(62, 125));

    chatButton_ = makeButton(makeNineSlice("emo_msg_bg.png"), [this] { chatPressed(); });
    putInMiddle(*chatButton_, makeSprite("emo_msg_icon.png"));

    pictureButton_->setPosition(layout_.ownHolder());
    chatButton_->setPosition(layout_.ownHolder() + pictureButton_->at(0.4f, -0.32f));
    for (const auto& button : {pictureButton_, chatButton_}) {
        button->setScale(kButtonScale);
        acceptTouchesOnMenu(*put(layer_, create<Menu>(button), {}, play_z::kOwnButtons), kPress);
    }
}

void OwnPanel::showPlayer(const YarvelPlayer& me) {
    nameLabel_->setString(GameHelper::getInstance()->getTrimmedStringWithRange(me.playerName, kNameLength));
    trophyLabel_->setString(controller().wallet().getMyTrophies());
    // The new text may have another width, so the icon has to be placed again.
    placeBeside(*trophyLabel_, *trophyIcon_, Side::Left, 1);
    updateMyPicture();
    showLetters(me.yarvelLetters);
}

void OwnPanel::updateMyPicture() {
    if (const std::string me = controller().me().myBareJid(); !me.empty()) picture_->showPlayer(me);
}

void OwnPanel::resetPlayerHolderFor() {
    if (Sprite* face = picture_->picture()) face->run(fadeOut(0.25f));
    nameLabel_->setString("");
    showLetters("");
}

// The status is read only at the time of the call, so the letters have to be shown again after the
// player joins. For "YAR" the bar gets 3 while playing and 0 before that.
void OwnPanel::showLetters(const std::string& letters) {
    penaltyLetters_ = letters;
    statusHolder_->showLetters(letters);
    // A player who joins a running game starts with some penalty letters. These letters are already shown before the
    // player joins, but the red bar stays empty until then.
    const bool areTheirs = myStatus() == STATUS_PLAYING || myStatus() == STATUS_YARVEL;
    statusHolder_->updateMainPlayerYarvel(areTheirs ? letters.size() : 0);
}

void OwnPanel::updateYarvelStatus(const std::string& letters) {
    showLetters(letters);
    // An empty string has no last letter, and calling back() on it is undefined.
    if (!letters.empty()) statusHolder_->blinkLetter(letters.back());
}

void OwnPanel::setPlayersVisible(bool visible) {
    // Stored first, because endEmoticon() refreshes the chat button from this value. The emoticon
    // has to end here, as its bubble is a node of its own in the layer and would stay visible.
    playersVisible_ = visible;
    if (!visible && chatEmoticon_) endEmoticon();
    if (!visible) picker_->animateToShow(false);
    pictureButton_->setVisible(visible);
    nameLabel_->setVisible(visible);
    trophyLabel_->setVisible(visible && isPublicGame());
    trophyIcon_->setVisible(visible && isPublicGame());
    statusHolder_->setVisible(visible && hasOpponents());
    refreshChatButton();
}

void OwnPanel::refreshChatButton() { chatButton_->setVisible(playersVisible_ && hasOpponents() && !chatEmoticon_); }

void OwnPanel::profilePressed() {
    playEffect(sounds::kSwitchTap);
    const auto* game = currentGame();
    // Without a game or a login, the profile would be empty and cover the question.
    if (!game || !controller().me().isLoggedIn()) return;
    const auto me = game->getPlayerInfoForId(controller().me().myBareJid());
    controller().profiles().showInfoDialog();
    controller().profiles().getPlayerInfo(game->getTableId(), me ? me->playerId : controller().me().myBareJid());
    // The panel stays hidden until setPlayersVisible(true) is called from outside.
    setPlayersVisible(false);
}

void OwnPanel::chatPressed() { picker_->animateToShow(!picker_->isVisible()); }

void OwnPanel::sendEmoticon(EMOTICONS_TYPE emoticon) {
    const std::string me = controller().me().myBareJid();
    if (me.empty()) return;
    if (const auto* game = currentGame()) {
        // The text is the decimal value of the enum, so an emoticon with the value 3 is sent as
        // "3", and renumbering the enum would change what the table receives. Without a game, the
        // emoticon only plays locally.
        controller().chat().sendGameMessage(me, std::to_string(emoticon), game->getTableId());
    }
    picker_->setEmoticonsLayerVisible(false);
    playEmoticon(emoticon);
}

// Expects that no emoticon is playing, because the assignment would lose the old bubble while it
// stays in the layer. The chat button is hidden meanwhile, so the player cannot reopen the picker
// with it.
void OwnPanel::playEmoticon(EMOTICONS_TYPE emoticon) {
    chatEmoticon_ = put(layer_, create<Node>(), layout_.ownHolder(), play_z::kOwnButtons);
    fitInto(*put(*chatEmoticon_, makeEmoticonBubble()), {150, 150});
    auto face = makeEmoticon(emoticon);
    put(*chatEmoticon_, create<RoundPicture>(70, 140))->show(face);
    // Three rounds at 0.1 s per frame: an animation of 5 frames lasts 3 * 5 * 0.1 = 1.5 s.
    face->run(sequence(repeat(3, animate(emoticonAnimation(emoticon, kEmoticonFrameSeconds))),
                       call([this] { endEmoticon(); })));
    pictureButton_->setEnabled(false);
    refreshChatButton();
}

void OwnPanel::endEmoticon() {
    // `chatEmoticon_` must not be null here. It is cleared before refreshChatButton(), which would
    // keep the button hidden otherwise; the temporary reference holds the node until it is
    // removed.
    std::exchange(chatEmoticon_, nullptr)->removeFromParent();
    picker_->animateToShow(false);
    pictureButton_->setEnabled(true);
    refreshChatButton();
}
