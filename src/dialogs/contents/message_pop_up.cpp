/*
 * Shows a message in a panel that adapts to it, and adds one or two answer buttons on request.
 * setMessage must run first, since it creates the panel and the label that the other methods use.
 * The button methods stack their buttons from the bottom, then placeMessageAbove moves the message
 * and sets the panel's height anew. Later texts go through setMessageLabel, which keeps that
 * layout in place. popUpType_ decides the starting size and extras such as the spinner, the
 * retrying notice and the back key.
 */
#include "dialogs/contents/message_pop_up.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"
#include "widgets/kit/fitted_text.h"

using namespace engine;

namespace {

constexpr int kMenuZ = 100;
constexpr int kMaxMessageLength = 100;
constexpr int kFontSize = 30;
constexpr float kMaxMessageHeight = 0.5f;  // of the screen's height, so that there is space for the buttons
constexpr float kPanelToMessageRatio = 1.1f;
constexpr float kBorder = 16;  // width of the border in the panel's picture

constexpr float kButtonWidthShare = 0.8f;  // of the panel's width
constexpr float kCaptionFontSize = 22;
constexpr float kMargin = 40;
constexpr float kGap = 16;

// This is the starting size, which setMessage enlarges for a long text. A type that is not listed
// gets the smaller size.
Size panelSizeOf(POPUP_TYPE type) {
    constexpr POPUP_TYPE kLargeTypes[] = {POPUP_TYPE::BuyCoins, POPUP_TYPE::Confirm, POPUP_TYPE::RateUs};
    const bool isLarge = std::ranges::find(kLargeTypes, type) != std::end(kLargeTypes);
    const Size screen = visibleSize();
    return isLarge ? Size{0.65f * screen.width, 0.35f * screen.height}
                   : Size{0.47f * screen.width, 0.27f * screen.height};
}

// setMessage cuts its text here, while setMessageLabel passes the whole text on to be fitted.
std::string shorten(const std::string& text) {
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kMaxMessageLength);
}

Ref<MenuItem> makeAnswerButton(const std::string& picture, float width, const std::string& caption,
                               std::function<void()> onPress) {
    auto button = makeButton(makeNineSlice(picture, {width, 0}), std::move(onPress));
    shrinkToWidth(*putCaption(*button, makeLabel(caption, fonts::kMedium, kCaptionFontSize)), button->width() - 24);
    return button;
}

}  // namespace

void MessagePopUp::setMessage(POPUP_TYPE type, const std::string& text) {
    popUpType_ = type;
    Node& panel = replacePanel("popopbg.png", panelSizeOf(type));
    messageLabel_ = makeParagraph(shorten(text), fonts::kBold, kFontSize, colors::black, 0.7f * width());
    messageLabel_->setLineBreakWithoutSpace(true);
    shrinkToHeight(*messageLabel_, kMaxMessageHeight * height());
    const Rect messageBounds = messageLabel_->bounds();
    // The panel grows in each direction where the message needs it and never shrinks here. From a
    // width of 300, a message 200 wide needs 1.1 * 200 + 32 = 252 and changes nothing, but one 400
    // wide needs 472.
    panel.setContentSize({std::max(panel.width(), kPanelToMessageRatio * messageBounds.width + 2 * kBorder),
                          std::max(panel.height(), kPanelToMessageRatio * messageBounds.height + 2 * kBorder)});
    // Centring has to wait until the panel has its new size.
    putInCenter(panel, messageLabel_);
    if (type != POPUP_TYPE::Connecting) return;
    const auto spinner = makeSpinner();
    // The spinner's upper edge is 32 below the panel's. In a panel 300 high, a spinner of 40 has
    // its centre at 300 - 32 - 20 = 248.
    put(panel, spinner, {panel.width() / 2, panel.height() - 2 * kBorder - spinner->height() / 2});
}

// Keeps the lower edge of the message in its place, because the buttons are below it. The panel never becomes smaller.
// Otherwise a changing text, such as a countdown, could move the buttons again and again.
void MessagePopUp::setMessageLabel(const std::string& text) {
    Node& panel = getBackground();
    // The edge must be read before the new text changes the label's height.
    const float bottom = messageLabel_->bounds().y;
    const float maxWidth = panel.width() - 4 * kBorder;
    setFittedText(*messageLabel_, text, kFontSize, {maxWidth, kMaxMessageHeight * height()});
    // The position is the label's centre, so half of the new height is added. With the lower edge
    // at 100 and a height of 60, y is 130 and the top is 160, so the panel must be at least 200
    // high.
    messageLabel_->setY(bottom + messageLabel_->bounds().height / 2);
    panel.setContentSize({panel.width(), std::max(panel.height(), messageLabel_->bounds().top() + kMargin)});
}

void MessagePopUp::showPositiveNegativeButtons(AnswerHandler onAnswer, const std::string& positive,
                                               const std::string& negative) {
    Node& panel = getBackground();
    // The handler is captured by value, so the button keeps its own copy after this method has
    // returned.
    const auto yes =
        makeAnswerButton("green_btn.png", kButtonWidthShare * panel.width(), positive, [=] { onAnswer(true); });
    yes->setPosition({panel.width() / 2, kMargin + yes->height() / 2});
    const auto menu = put(panel, create<Menu>(yes), {}, kMenuZ);
    // The negative button takes the lower place, and the positive one moves up by its height and
    // the gap. With a height of 70, it goes from y = 75 to 75 + 70 + 16 = 161. Without a negative
    // text it stays at the bottom.
    if (!negative.empty()) {
        const auto no = makeAnswerButton("red_btn.png", yes->width(), negative, [=] { onAnswer(false); });
        put(*menu, no, yes->position());
        yes->setY(yes->y() + yes->height() + kGap);
    }
    placeMessageAbove(*yes);

    // This comes after the layout, because the notice takes over the final position of the
    // positive button. A negative button stays usable.
    if (popUpType_ == POPUP_TYPE::NetworkRetry && !controller().me().isOnline()) showRetryingNotice(*yes);
    if (popUpType_ == POPUP_TYPE::RateUs) {
        // The key closes this dialog and goes no further, so listeners behind it do not react to
        // the same press.
        addBackKeyListener(
            *this, [this] { dismiss(); }, KeyPropagation::Stop);
    }
}

void MessagePopUp::showOneButtonPopup(AnswerHandler onPress, const std::string& buttonFrame) {
    Node& panel = getBackground();
    const auto press = [=] { onPress(true); };
    // A given picture already contains the caption, so the text is empty and no width is taken
    // from the panel.
    const auto button = buttonFrame.empty()
                            ? makeAnswerButton("green_btn.png", kButtonWidthShare * panel.width(), "OK", press)
                            : makeAnswerButton(buttonFrame, 0, "", press);
    button->setPosition({panel.width() / 2, kMargin + button->height() / 2});
    put(panel, create<Menu>(button), {}, kMenuZ);
    placeMessageAbove(*button);
}

// Places the message above the upper button, and adjusts the panel's height to both.
void MessagePopUp::placeMessageAbove(const MenuItem& button) {
    moveBeside(button, *messageLabel_, Side::Above, 28);
    // Unlike in setMessageLabel, the height may also become smaller here. A button top at 200 puts
    // the message's lower edge at 228; a message 60 high then ends at 288, and the panel at 328.
    getBackground().setContentSize({getBackground().width(), messageLabel_->bounds().top() + kMargin});
}

// Replaces the "Retry" button with a notice, because the game reconnects automatically.
void MessagePopUp::showRetryingNotice(MenuItem& replacedButton) {
    replacedButton.setVisible(false);
    const auto notice =
        put(getBackground(), makeLabel("Retrying To Connect", fonts::kMedium, kCaptionFontSize, colors::black),
            replacedButton.position());
    const auto spinner = makeSpinner();
    spinner->setScale(0.5f);
    putBeside(*notice, spinner, Side::Right, 5);
}
