/*
 * Offers a like and a share button after a question and takes them away on a timer. show() begins
 * with reset() and then starts the timer; at its end hideQuestionFeedBackUI calls onTimeOver and,
 * after the fade, onFadedOut. showFastestPlayer must follow show(), because the reset inside
 * show() hides the fastest player again. The four callbacks are called without a check, so the
 * owner must set them beforehand.
 */
#include "play/feedback_panel.h"

#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr float kInset = 10;
constexpr float kGap = 20;
constexpr float kShownSeconds = 2;
constexpr float kFadeSeconds = 0.25f;
constexpr int kNameLength = 16;

}  // namespace

// The order is needed: createFastestPlayerNodes places its nodes relative to the like button, and
// reset() touches nodes from both methods. The layout is kept by reference and must outlive the
// panel.
FeedbackPanel::FeedbackPanel(Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {
    createQuestionFeedbackUI();
    createFastestPlayerNodes();
    reset();
}

void FeedbackPanel::createQuestionFeedbackUI() {
    likeButton_ = makeButton("like_bg.png", [this] { likeQuestion(); });
    auto likeLabel = makeLabel("Like", fonts::kBold, 25);
    put(*likeButton_, likeLabel, {0.75f * likeLabel->width() + kInset, likeButton_->height() / 2});
    likeButtonHeart_ = makeSprite("heart.png");
    likeButtonHeart_->setColor({168, 255, 0});
    put(*likeButton_, likeButtonHeart_, likeButton_->at(1, 0.5f) - Vec2{kInset + likeButtonHeart_->width() / 2, 0});

    shareButton_ = makeButton(Sprite::fromFile("fb_share_btn.png"), [this] {
        questionFeedback(*shareButton_, "sounds/YQ_SD_Questionnaire_Dislike_v3.mp3");
        onShared();
    });
    put(*shareButton_, makeLabel("Share", fonts::kBold, 25), shareButton_->at(0.65f, 0.5f));
    const float markX = kInset + makeSprite("brheart_2.png")->width() / 2;
    put(*shareButton_, makeSprite("party_fbicon.png"), {markX, shareButton_->height() / 2});

    const Vec2 underBoard{layout_.centerX(), layout_.boardBottom() - kGap};
    // A position is the center of a button. The like button's right edge ends 20 left of the
    // middle, the share button's left edge begins 20 right of it, and both tops lie 20 below the
    // board.
    likeButton_->setPosition(underBoard - likeButton_->at(0.5f, 0.5f) - Vec2{kGap, 0});
    shareButton_->setPosition(underBoard + shareButton_->at(0.5f, -0.5f) + Vec2{kGap, 0});
    buttonMenu_ = put(layer_, create<Menu>(likeButton_, shareButton_), {}, play_z::kBoard);
    flyingHeart_ = put(layer_, makeSprite("heart.png"), {}, play_z::kBoard);
}

void FeedbackPanel::createFastestPlayerNodes() {
    fastestPlayerBorder_ = makeSprite("fastplayer_border.png");
    const Vec2 place{layout_.centerX(), likeButton_->y() - 0.85f * fastestPlayerBorder_->height()};
    put(layer_, fastestPlayerBorder_, place, play_z::kBoard);
    fastestPlayerFace_ = putInCenter(*fastestPlayerBorder_, create<RoundPicture>(102, 204));
    spinningFrame_ = putInCenter(*fastestPlayerBorder_, makeSprite("fastest_placeholder.png"));

    // The plate keeps the black text readable in front of the houses.
    fastestPlayerNamePlate_ =
        put(*fastestPlayerBorder_, makeNineSlice("fastest_nameplate.png"), {fastestPlayerBorder_->width() / 2, -20});
    fastestPlayerLabel_ = put(*fastestPlayerNamePlate_, makeLabel("", fonts::kBold, 32, colors::black));
}

void FeedbackPanel::show(bool offerSharing) {
    reset();
    if (!offerSharing) {
        shareButton_->setVisible(false);
        likeButton_->setX(layout_.centerX());
    }
    // The flying heart is a child of the layer, so the place of the button's heart is converted:
    // for a button of 160 by 60 at (300, 200) with its heart at (130, 30), the result is (350,
    // 200). This must come after the like button has moved.
    flyingHeart_->setPosition(likeButton_->position() - likeButton_->at(0.5f, 0.5f) + likeButtonHeart_->position());
    buttonMenu_->setVisible(true);
    flyingHeart_->setVisible(true);
    hideTimer_ = layer_.run(sequence(wait(kShownSeconds), call([this] { hideQuestionFeedBackUI(); })));
}

void FeedbackPanel::showFastestPlayer(const std::string& playerId, const std::string& name) {
    fastestPlayerFace_->showPlayer(playerId);
    fastestPlayerBorder_->setVisible(true);
    spinningFrame_->stopActions();
    spinningFrame_->setRotation(0);
    spinningFrame_->setScale(1.1f);
    // 2880 degrees are eight full turns, so the frame stops upright.
    spinningFrame_->run(sequence(rotateBy(0.5f, 2880), scaleTo(0.4f, 1)));

    fastestPlayerLabel_->setString(GameHelper::getInstance()->getTrimmedStringWithRange(name, kNameLength));
    shrinkToWidth(*fastestPlayerLabel_, 0.6f * layout_.visibleSize.width);
    // Uses the label's width after shrinking: on a screen 640 wide the label takes at most 384 and
    // the plate 424. The label is placed last, because at() depends on the plate's new size.
    fastestPlayerNamePlate_->setContentSize(
        {fastestPlayerLabel_->bounds().width + 2 * kGap, fastestPlayerNamePlate_->height()});
    fastestPlayerNamePlate_->setVisible(!name.empty());
    fastestPlayerLabel_->setPosition(fastestPlayerNamePlate_->at(0.5f, 0.55f));
}

void FeedbackPanel::hideQuestionFeedBackUI() {
    flyingHeart_->run(fadeOut(kFadeSeconds));
    buttonMenu_->run(sequence(fadeOut(kFadeSeconds), call([this] { onFadedOut(); })));
    fastestPlayerBorder_->setVisible(false);
    onTimeOver();
}

void FeedbackPanel::reset() {
    // Keeps an earlier timer from hiding the panel when it is shown again. Stopping the menu's
    // actions below also cancels a pending onFadedOut.
    hideTimer_.stop();
    for (Node* node : std::initializer_list<Node*>{buttonMenu_.get(), flyingHeart_.get()}) {
        node->stopActions();
        node->setVisible(false);
        node->setOpacity(255);
    }
    flyingHeart_->setScale(1);
    buttonMenu_->setEnabled(true);
    fastestPlayerBorder_->setVisible(false);
}

// Disables both buttons after the first tap, because the player can like or share a question only once.
void FeedbackPanel::questionFeedback(MenuItem& button, const char* sound) {
    buttonMenu_->setEnabled(false);
    button.run(sequence(scaleTo(0.1f, 1.3f), scaleTo(0.1f, 1)));
    playEffect(sound);
}

void FeedbackPanel::likeQuestion() {
    questionFeedback(*likeButton_, "sounds/YQ_SD_Questionnaire_Like_v3.mp3");
    flyingHeart_->run(parallel(easeIn(moveBy(0.4f, {0, 60}), 0.4f), scaleTo(0.4f, 1.3f), fadeOut(0.4f)));
    onLiked();
}
