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

FeedbackPanel::FeedbackPanel(Node& layer, const PlayLayout& layout) : layer_(layer), layout_(layout) {
    createQuestionFeedbackUI();
    addFastestPlayer();
    reset();
}

void FeedbackPanel::createQuestionFeedbackUI() {
    likeItem_ = makeButton("like_bg.png", [this] { like(); });
    auto likeLabel = makeLabel("Like", fonts::kBold, 25);
    put(*likeItem_, likeLabel, {0.75f * likeLabel->width() + kInset, likeItem_->height() / 2});
    innerHeart_ = makeSprite("heart.png");
    innerHeart_->setColor({168, 255, 0});
    put(*likeItem_, innerHeart_, likeItem_->at(1, 0.5f) - Vec2{kInset + innerHeart_->width() / 2, 0});

    shareItem_ = makeButton(Sprite::fromFile("fb_share_btn.png"), [this] {
        questionFeedback(*shareItem_, "sounds/YQ_SD_Questionnaire_Dislike_v3.mp3");
        shared();
    });
    put(*shareItem_, makeLabel("Share", fonts::kBold, 25), shareItem_->at(0.65f, 0.5f));
    const float markX = kInset + makeSprite("brheart_2.png")->width() / 2;
    put(*shareItem_, makeSprite("party_fbicon.png"), {markX, shareItem_->height() / 2});

    const Vec2 underBoard{layout_.centreX(), layout_.boardBottom() - kGap};
    likeItem_->setPosition(underBoard - likeItem_->at(0.5f, 0.5f) - Vec2{kGap, 0});
    shareItem_->setPosition(underBoard + shareItem_->at(0.5f, -0.5f) + Vec2{kGap, 0});
    menu_ = put(layer_, create<Menu>(likeItem_, shareItem_), {}, play_z::kBoard);
    heart_ = put(layer_, makeSprite("heart.png"), {}, play_z::kBoard);
}

void FeedbackPanel::addFastestPlayer() {
    fastestPlayerBorder_ = makeSprite("fastplayer_border.png");
    const Vec2 place{layout_.centreX(), likeItem_->y() - 0.85f * fastestPlayerBorder_->height()};
    put(layer_, fastestPlayerBorder_, place, play_z::kBoard);
    fastestPlayerFace_ = putInMiddle(*fastestPlayerBorder_, create<RoundPicture>(102, 204));
    fastestPlayerPicture_ = putInMiddle(*fastestPlayerBorder_, makeSprite("fastest_placeholder.png"));

    // The plate keeps the black text readable in front of the houses.
    namePlate_ =
        put(*fastestPlayerBorder_, makeNineSlice("fastest_nameplate.png"), {fastestPlayerBorder_->width() / 2, -20});
    fastestPlayerLabel_ = put(*namePlate_, makeLabel("", fonts::kBold, 32, colors::black));
}

void FeedbackPanel::show(bool offerSharing) {
    reset();
    if (!offerSharing) {
        shareItem_->setVisible(false);
        likeItem_->setX(layout_.centreX());
    }
    heart_->setPosition(likeItem_->position() - likeItem_->at(0.5f, 0.5f) + innerHeart_->position());
    menu_->setVisible(true);
    heart_->setVisible(true);
    waiting_ = layer_.run(sequence(wait(kShownSeconds), call([this] { hideQuestionFeedBackUI(); })));
}

void FeedbackPanel::showFastestPlayer(const std::string& playerId, const std::string& name) {
    fastestPlayerFace_->showPlayer(playerId);
    fastestPlayerBorder_->setVisible(true);
    fastestPlayerPicture_->stopActions();
    fastestPlayerPicture_->setRotation(0);
    fastestPlayerPicture_->setScale(1.1f);
    fastestPlayerPicture_->run(sequence(rotateBy(0.5f, 2880), scaleTo(0.4f, 1)));

    fastestPlayerLabel_->setString(GameHelper::getInstance()->getTrimmedStringWithRange(name, kNameLength));
    shrinkToWidth(*fastestPlayerLabel_, 0.6f * layout_.visibleSize.width);
    namePlate_->setContentSize({fastestPlayerLabel_->bounds().width + 2 * kGap, namePlate_->height()});
    namePlate_->setVisible(!name.empty());
    fastestPlayerLabel_->setPosition(namePlate_->at(0.5f, 0.55f));
}

void FeedbackPanel::hideQuestionFeedBackUI() {
    heart_->run(fadeOut(kFadeSeconds));
    menu_->run(sequence(fadeOut(kFadeSeconds), call([this] { fadedOut(); })));
    fastestPlayerBorder_->setVisible(false);
    timeOver();
}

void FeedbackPanel::reset() {
    waiting_.stop();
    for (Node* node : std::initializer_list<Node*>{menu_.get(), heart_.get()}) {
        node->stopActions();
        node->setVisible(false);
        node->setOpacity(255);
    }
    heart_->setScale(1);
    menu_->setEnabled(true);
    fastestPlayerBorder_->setVisible(false);
}

// Disables both buttons after the first tap, because the player can like or share a question only once.
void FeedbackPanel::questionFeedback(MenuItem& button, const char* sound) {
    menu_->setEnabled(false);
    button.run(sequence(scaleTo(0.1f, 1.3f), scaleTo(0.1f, 1)));
    playEffect(sound);
}

void FeedbackPanel::like() {
    questionFeedback(*likeItem_, "sounds/YQ_SD_Questionnaire_Like_v3.mp3");
    heart_->run(together(easeIn(moveBy(0.4f, {0, 60}), 0.4f), scaleTo(0.4f, 1.3f), fadeOut(0.4f)));
    liked();
}
