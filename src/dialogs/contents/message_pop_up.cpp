#include "dialogs/contents/message_pop_up.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kMenuZ = 100;
constexpr int kLongestMessage = 100;
constexpr float kHighestMessage = 0.5f;  // of the screen's height, so that there is space for the buttons
constexpr float kPanelPerMessage = 1.1f;
constexpr float kRim = 16;  // width of the border in the panel's picture

constexpr float kButtonShare = 0.8f;  // of the panel's width
constexpr float kCaptionSize = 22;
constexpr float kMargin = 40;
constexpr float kGap = 16;

Size panelSizeOf(POPUP_TYPE type) {
    constexpr POPUP_TYPE kLargeOnes[] = {POPUP_TYPE::BuyCoins, POPUP_TYPE::Confirm, POPUP_TYPE::RateUs};
    const bool isLarge = std::ranges::find(kLargeOnes, type) != std::end(kLargeOnes);
    const Size screen = visibleSize();
    return isLarge ? Size{0.65f * screen.width, 0.35f * screen.height}
                   : Size{0.47f * screen.width, 0.27f * screen.height};
}

std::string shortened(const std::string& text) {
    return GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestMessage);
}

Ref<MenuItem> makeAnswer(const std::string& picture, float width, const std::string& caption,
                         std::function<void()> onPress) {
    auto button = makeButton(makeNineSlice(picture, {width, 0}), std::move(onPress));
    shrinkToWidth(*putOnFace(*button, makeLabel(caption, fonts::kMedium, kCaptionSize)), button->width() - 24);
    return button;
}

}  // namespace

void MessagePopUp::setMessage(POPUP_TYPE type, const std::string& text) {
    popUpType_ = type;
    Node& panel = replacePanel("popopbg.png", panelSizeOf(type));
    messageLabel_ = makeParagraph(shortened(text), fonts::kBold, 30, colors::black, 0.7f * width());
    messageLabel_->setLineBreakWithoutSpace(true);
    shrinkToHeight(*messageLabel_, kHighestMessage * height());
    const Rect needed = messageLabel_->bounds();
    panel.setContentSize({std::max(panel.width(), kPanelPerMessage * needed.width + 2 * kRim),
                          std::max(panel.height(), kPanelPerMessage * needed.height + 2 * kRim)});
    putInMiddle(panel, messageLabel_);
    if (type != POPUP_TYPE::Connecting) return;
    const auto spinner = makeSpinner();
    put(panel, spinner, {panel.width() / 2, panel.height() - 2 * kRim - spinner->height() / 2});
}

void MessagePopUp::setMessageLabel(const std::string& text) { messageLabel_->setString(shortened(text)); }

void MessagePopUp::showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                               const std::string& negative) {
    Node& panel = getBackground();
    const auto yes = makeAnswer("green_btn.png", kButtonShare * panel.width(), positive, [=] { onAnswer(true); });
    yes->setPosition({panel.width() / 2, kMargin + yes->height() / 2});
    const auto menu = put(panel, create<Menu>(yes), {}, kMenuZ);
    if (!negative.empty()) {
        const auto no = makeAnswer("red_btn.png", yes->width(), negative, [=] { onAnswer(false); });
        put(*menu, no, yes->position());
        yes->setY(yes->y() + yes->height() + kGap);
    }
    closePanelOver(*yes);

    if (popUpType_ == POPUP_TYPE::NetworkRetry && !controller().me().isOnline()) addRetryingLine(*yes);
    if (popUpType_ == POPUP_TYPE::RateUs) {
        onBackKey(
            *this, [this] { dismiss(); }, Keys::Kept);
    }
}

void MessagePopUp::showOneButtonPopup(Answer onPress, const std::string& buttonFrame) {
    Node& panel = getBackground();
    const auto press = [=] { onPress(true); };
    const auto button = buttonFrame.empty() ? makeAnswer("green_btn.png", kButtonShare * panel.width(), "OK", press)
                                            : makeAnswer(buttonFrame, 0, "", press);
    button->setPosition({panel.width() / 2, kMargin + button->height() / 2});
    put(panel, create<Menu>(button), {}, kMenuZ);
    closePanelOver(*button);
}

// Places the message above the upper button, and adjusts the panel's height to both.
void MessagePopUp::closePanelOver(const MenuItem& button) {
    placeBeside(button, *messageLabel_, Side::Above, 28);
    getBackground().setContentSize({getBackground().width(), messageLabel_->bounds().top() + kMargin});
}

// Replaces the "Retry" button with a notice, because the game reconnects automatically.
void MessagePopUp::addRetryingLine(MenuItem& inPlaceOf) {
    inPlaceOf.setVisible(false);
    const auto line =
        put(getBackground(), makeLabel("Retrying To Connect", fonts::kMedium, kCaptionSize, colors::black),
            inPlaceOf.position());
    const auto spinner = makeSpinner();
    spinner->setScale(0.5f);
    putBeside(*line, spinner, Side::Right, 5);
}
