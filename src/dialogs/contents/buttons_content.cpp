/*
 * Fills a dialog's panel, whose message is already set, with one or two answer buttons and fits
 * the panel's height to them. The public constructors first run the private one, which stores the
 * callback and puts an empty menu on the panel. They then stack the buttons from the bottom up and
 * close the panel over the message. A press goes through positiveNegativePressed to the stored
 * callback.
 */
#include "dialogs/contents/buttons_content.h"

#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kMenuZ = 100;
constexpr float kButtonShare = 0.8f;  // of the panel's width
constexpr float kCaptionSize = 22;
constexpr float kMargin = 40;
constexpr float kGap = 16;

// The message goes over the upper button, and the panel ends over that.
void closePanelOver(const MenuItem& button, DialogFrame& frame) {
    // The button must already be in its final place, because the message is placed from it and the
    // panel's height follows from the message. A message top at 300 gives a height of 340.
    QuobiLabel& message = frame.getMessageLabel();
    placeBeside(button, message, Side::Above, 28);
    NineSlice& panel = frame.getBackground();
    panel.setContentSize({panel.width(), message.bounds().top() + kMargin});
}

}  // namespace

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback)
    : resultCallback_(std::move(resultCallback)), menu_(put(frame.getBackground(), create<Menu>(), {}, kMenuZ)) {}

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Question& question)
    : ButtonsContent(frame, std::move(resultCallback)) {
    const float panelWidth = frame.getBackground().width();
    const auto yes = makeAnswer("green_btn.png", kButtonShare * panelWidth, question.positive, true);
    put(*menu_, yes, {panelWidth / 2, kMargin + yes->height() / 2});
    if (!question.negative.empty()) {
        // The negative button takes the lower place and the positive one moves above it. With a
        // height of 80, the positive button goes from y = 80 to 80 + 80 + 16 = 176.
        put(*menu_, makeAnswer("red_btn.png", yes->width(), question.negative, false), yes->position());
        yes->setY(yes->y() + yes->height() + kGap);
    }
    closePanelOver(*yes, frame);

    // The panel has been closed by now, so the line takes the hidden button's place without
    // changing the layout.
    if (question.retrying) {
        yes->setVisible(false);
        addRetryingLine(yes->position());
    }
}

ButtonsContent::ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Notice& notice)
    : ButtonsContent(frame, std::move(resultCallback)) {
    const float panelWidth = frame.getBackground().width();
    const auto button = notice.buttonFrame.empty() ? makeAnswer("green_btn.png", kButtonShare * panelWidth, "OK", true)
                                                   : makeAnswer(notice.buttonFrame, 0, "", true);
    put(*menu_, button, {panelWidth / 2, kMargin + button->height() / 2});
    closePanelOver(*button, frame);
}

// The panel stays when other buttons follow these.
ButtonsContent::~ButtonsContent() { menu_->removeFromParent(); }

Ref<MenuItem> ButtonsContent::makeAnswer(const std::string& picture, float width, const std::string& caption,
                                         bool positive) {
    auto button =
        makeButton(makeNineSlice(picture, {width, 0}), [this, positive] { positiveNegativePressed(positive); });
    shrinkToWidth(*putOnFace(*button, makeLabel(caption, fonts::kMedium, kCaptionSize)), button->width() - 24);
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
    // The copy keeps the function alive while it runs, even if the answer removes the dialog and
    // this object with it. After forgetCallback() a press does nothing.
    if (const Dialog::Answer answer = resultCallback_) answer(positive);
}
