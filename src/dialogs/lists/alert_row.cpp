#include "dialogs/lists/alert_row.h"

#include <algorithm>

#include "controller/content/pictures.h"
#include "controller/game_controller.h"
#include "dialogs/lists/masked_picture.h"
#include "platform/device/game_helper.h"
#include "platform/text/read_number.h"
#include "protocol/account/admin_messages.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

using Layout = AlertKind::Layout;

constexpr char kPlainButton[] = "al_whitebtn.png";
constexpr float kLeastHeight = 120;
// The height is the same on all screens, because the picture would be distorted in a taller row.
constexpr float kPromotionHeight = 240;
constexpr float kPictureSize = 100;
constexpr float kPictureX = 60;
constexpr float alertLabelXOffset = 15;
constexpr float kTextX = kPictureX + kPictureSize / 2 + alertLabelXOffset;
constexpr float kTextGap = 3;
constexpr float kPadding = 25;  // space to the right of the texts, and the total space above and below them
constexpr float kWidestButton = 200;
constexpr float kCaptionPadding = 20;

float rowWidth() { return AlertRow::listWidth() - 2 * AlertRow::kMargin; }
float timerWidth() { return rowWidth() - kTextX - kPadding; }
float buttonHeight() { return makeSprite(kPlainButton)->height(); }

std::string shortened(const std::string& text) {
    constexpr int kLongestText = 300;
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestText);
}

float buttonWidthOf(const AlertStruct& alert) {
    if (alert.buttontext.empty()) return kWidestButton;
    return std::min(kWidestButton,
                    makeLabel(shortened(alert.buttontext), fonts::kBold, 25)->width() + 2 * kCaptionPadding);
}

// The labels for the heading and the message. The text is wrapped so that it fits between the picture and the button.
struct Texts {
    explicit Texts(const AlertStruct& alert) {
        const Layout layout = kindOf(alert).layout;
        left = layout == Layout::TextsOnly ? kPadding : kTextX;
        const float buttonRoom = layout == Layout::Button ? buttonWidthOf(alert) + 10 : 0;
        const float width = rowWidth() - left - kPadding - buttonRoom;
        heading = makeParagraph(shortened(alert.head), fonts::kBold, 25, colors::black, width, Align::Left);
        message = makeParagraph(shortened(alert.message), fonts::kMedium, 20, {92, 64, 51}, width, Align::Left);
        heading->setLineBreakWithoutSpace(true);
        message->setLineBreakWithoutSpace(true);
    }

    float height() const { return heading->height() + kTextGap + message->height(); }

    float left;
    Ref<QuobiLabel> heading;
    Ref<QuobiLabel> message;
};

// Creates the picture of an alert's button. If the server sends a color, a white picture is tinted with this color.
Ref<NineSlice> makeButtonPicture(const AlertStruct& alert, float width) {
    if (alert.buttoncolor.size() != 3) return makeNineSliceOfFile(kindOf(alert).button, {width, 0});
    const auto part = [&alert](int i) { return quobi::readNumber<std::uint8_t>(alert.buttoncolor[i]); };
    auto picture = makeNineSlice(kPlainButton, {width, 0});
    picture->setColor({part(0), part(1), part(2)});
    return picture;
}

}  // namespace

float calculateHeightOfRow(const AlertStruct& alert) {
    if (kindOf(alert).layout == Layout::Promotion) return kPromotionHeight;
    return std::max(kLeastHeight, Texts(alert).height() + buttonHeight() + kPadding);
}

float AlertRow::listWidth() { return 0.88f * visibleSize().width + kMargin; }

AlertRow::AlertRow(const AlertStruct& alert, PictureLoads& loads, Callbacks callbacks)
    : kind_(kindOf(alert)), alertId_(alert.alertid), callbacks_(std::move(callbacks)) {
    background_ = makeNineSliceOfFile("yq_alert_tabs.png", {rowWidth(), calculateHeightOfRow(alert)});
    background_->setAnchor({0, 0});
    put(*this, background_, {kMargin, kGap / 2});
    if (kind_.layout == Layout::Promotion) {
        addPromotion(alert.imageurl, loads);
        return;
    }

    addTexts(alert);
    if (kind_.layout != Layout::TextsOnly) addPicture(alert, loads);
    if (kind_.layout == Layout::Button) {
        const float width = buttonWidthOf(alert);
        const auto caption = addButtons(alert, width, {rowWidth() - kPadding - width / 2, background_->height() / 2});
        caption->setString(shortened(alert.buttontext));
        shrinkToWidth(*caption, width - kCaptionPadding);
    }
    if (kind_.seconds) addTimer(alert);
}

void AlertRow::addPromotion(const std::string& url, PictureLoads& loads) {
    const auto shape = makeNineSliceOfFile("yq_alert_tabs.png", background_->contentSize());
    const auto window = putInMiddle(*background_, create<ClippingNode>(shape));
    window->setAlphaThreshold(0);
    const auto board = put(*window, makeNineSlice("board_9patch.png", background_->contentSize()));
    const auto whenLoaded = [window, room = board->contentSize()](Ref<Texture> texture) {
        window->removeAllChildren();
        const auto picture = put(*window, Sprite::fromTexture(std::move(texture)));
        picture->setScale(room.width / picture->width(), room.height / picture->height());
    };
    loads.load(url, whenLoaded, lifetimes::kMonth);
}

void AlertRow::addPicture(const AlertStruct& alert, PictureLoads& loads) {
    const auto picture = create<MaskedPicture>(Sprite::fromFile("yq_alert_clipper.png"), kPictureSize);
    put(*background_, picture, {kPictureX, background_->height() / 2 + 2});
    picture->show(Sprite::fromFile(kind_.icon));
    if (alert.imageurl.empty() && kind_.press == AlertKind::Press::AnswersGift) {
        picture->show(controller().pictures().getSpriteForId(alert.senderID));
    }
    loads.loadFace(alert.imageurl,
                   [picture](Ref<Texture> texture) { picture->show(Sprite::fromTexture(std::move(texture))); });
}

void AlertRow::addTexts(const AlertStruct& alert) {
    const Texts texts(alert);
    const float bottom = kind_.seconds ? buttonHeight() + 8 : 4;
    const float top = (background_->height() + bottom + texts.height()) / 2;
    putFromLeft(*background_, texts.heading, {texts.left, top - texts.heading->height() / 2});
    putFromLeft(*background_, texts.message, {texts.left, top - texts.height() + texts.message->height() / 2});
}

// Adds the action button and the close button. Returns the label on the action button. The label has no text yet.
Ref<QuobiLabel> AlertRow::addButtons(const AlertStruct& alert, float width, Vec2 position) {
    const auto tell = [this](Button button) {
        return [pressed = callbacks_.pressed, id = alertId_, button] { pressed(id, button); };
    };
    const auto menu = put(*background_, makeRowMenu());
    const auto action = put(*menu, makeButton(makeButtonPicture(alert, width), tell(Button::Action)), position);
    put(*menu, makeButton(Sprite::fromFile("yq_alert_close.png"), tell(Button::Close)),
        background_->at(1, 1) - Vec2{13, 14});
    return putOnFace(*action, makeLabel("", fonts::kMedium, 22));
}

void AlertRow::addTimer(const AlertStruct& alert) {
    const Vec2 position{kTextX + timerWidth() / 2, 14 + buttonHeight() / 2};
    if (kind_.layout == Layout::TimerButton) {
        timeLabel_ = addButtons(alert, timerWidth(), position);
    } else {
        const auto bar = put(*background_, makeNineSlice("al_timerbg.png", {timerWidth(), buttonHeight()}), position);
        timeLabel_ = putInMiddle(*bar, makeLabel("", fonts::kMedium, 20));
    }
    secondsLeft_ = quobi::readLongNumber(alert.*kind_.seconds);
    showTime();
    if (secondsLeft_ >= 1) run(forever(sequence(call([this] { tick(); }), wait(1))));
}

void AlertRow::showTime() {
    timeLabel_->setString(getRemainingTimeInString(secondsLeft_));
    shrinkToWidth(*timeLabel_, timerWidth() - kCaptionPadding);
}

void AlertRow::tick() {
    showTime();
    if (secondsLeft_ > 1) return callbacks_.ticked(alertId_, --secondsLeft_);
    const Ref<AlertRow> kept = this;
    stopActions();
    callbacks_.expired(alertId_);
}
