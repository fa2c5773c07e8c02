#include "dialogs/contents/buttons_content.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kMenuZ = 100;
constexpr float kButtonShare = 0.8f;  // of the panel's width
constexpr float kCaptionSize = 22;

void placeMessageOver(const MenuItem& button, Label& message) {
    message.setPosition({button.x(), button.y() + button.height() + message.height() / 2});
}

}  // namespace

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback)
    : resultCallback_(std::move(resultCallback)), menu_(put(frame.getBackground(), create<Menu>(), {}, kMenuZ)) {}

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Question& question)
    : ButtonsContent(frame, std::move(resultCallback)) {
    NineSlice& panel = frame.getBackground();
    QuobiLabel& message = frame.getMessageLabel();
    const float buttonWidth = kButtonShare * panel.width();
    const float middle = panel.width() / 2;
    const float gap = 0.02f * visibleSize().height;

    const auto yes = makeAnswer("green_btn.png", buttonWidth, question.positive, true);
    const float buttonHeight = yes->height();
    put(*menu_, yes, {middle, 1.5f * buttonHeight + 2 * gap});
    if (!question.negative.empty()) {
        put(*menu_, makeAnswer("red_btn.png", buttonWidth, question.negative, false), {middle, gap + buttonHeight / 2});
    }
    placeMessageOver(*yes, message);
    panel.setContentSize({panel.width(), 0.05f * visibleSize().height + 2 * (gap + buttonHeight) + message.height()});

    if (question.retrying) {
        yes->setVisible(false);
        addRetryingLine(yes->position());
    }
}

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Notice& notice)
    : ButtonsContent(frame, std::move(resultCallback)) {
    frame.makeDismissible();
    NineSlice& panel = frame.getBackground();
    QuobiLabel& message = frame.getMessageLabel();

    const auto button = notice.buttonFrame.empty()
                            ? makeAnswer("green_btn.png", kButtonShare * panel.width(), "OK", true)
                            : makeAnswer(notice.buttonFrame, 0, "", true);
    put(*menu_, button, {panel.width() / 2, 1.5f * button->height()});
    placeMessageOver(*button, message);
    panel.setContentSize({panel.width(), 0.15f * visibleSize().height + button->height() + message.height()});
}

// The panel stays when other buttons follow these.
ButtonsContent::~ButtonsContent() { menu_->removeFromParent(); }

Ref<MenuItem> ButtonsContent::makeAnswer(const std::string& picture, float width, const std::string& caption,
                                         bool positive) {
    auto button =
        makeButton(makeNineSlice(picture, {width, 0}), [this, positive] { positiveNegativePressed(positive); });
    shrinkToWidth(*putInMiddle(*button, makeLabel(caption, fonts::kMedium, kCaptionSize)), button->width() - 24);
    return button;
}

void ButtonsContent::addRetryingLine(Vec2 position) {
    const auto line =
        put(*menu_, makeLabel("Retrying To Connect", fonts::kMedium, kCaptionSize, colors::black), position);
    const auto spinner = makeSpinner();
    spinner->setScale(0.5f);
    putBeside(*line, spinner, Side::Right, 5);
}

void ButtonsContent::positiveNegativePressed(bool positive) {
    if (const Dialog::Answer answer = resultCallback_) answer(positive);
}
