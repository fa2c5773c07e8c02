/*
 * Runs the opening and closing of a panel as a small state machine around `isOpen_`. Entering the
 * stage or `animateToShow(true)` leads to `slideIn`; the back key, a touch or
 * `animateToShow(false)` leads to `slideOut`. The flag changes when a movement begins, so a panel
 * that is still sliding out already counts as closed. The stored action handles let one movement
 * cancel the other and tell the touch blocker when to block.
 */
#include "widgets/panels/slide_panel.h"

#include "widgets/kit.h"
#include "widgets/kit/touch_blocker.h"
#include "widgets/kit/touch_log.h"
#include "widgets/panels/title_bar.h"

using namespace engine;

namespace {

constexpr float kLayerSeconds = 0.15f;
constexpr float kLayerEase = 0.15f;
constexpr float kDropSeconds = 0.25f;
constexpr float kDropEase = 0.25f;
constexpr float kSlideSeconds = 0.1f;
constexpr float kDimSeconds = 0.4f;
constexpr float kRoadTop = 177;
constexpr int kDimZ = -1;
constexpr Color kShade{28, 58, 58};  // the colour of the lobby's top bar while an open panel dims it
// On a tall phone, the buttons of the lobby's top bar extend this far below the panel's title. A strip of this height
// hides them.
constexpr float kShadeHeight = 28;

}  // namespace

SlidePanel::SlidePanel(Options options) : options_(options) {
    dimLayer_ = put(*this, create<ColorLayer>(colors::black), {}, kDimZ);
    // With Motion::Drop, `slideIn` fades the dimming in. The other motions never fade it, so it
    // gets its final opacity here.
    dimLayer_->setOpacity(options.motion == Motion::Drop ? 0 : options.dimOpacity);
    acceptTouchesOnPopUp();
    TouchBlocker::addTo(*this, [this] {
        return boxMoveAction_.isRunning() || layerMoveAction_.isRunning() || ignoreTapsTimer_.isRunning();
    });
    addKeyListener();
}

// Only stores the box. The caller must have added it to the scene graph.
void SlidePanel::setBox(Ref<Node> box, float restingY) {
    panelBox_ = std::move(box);
    restingY_ = restingY;
}

Ref<NineSlice> SlidePanel::addBoxBelowTitle(float boxWidth, Color tint, float topMargin) {
    const float top = height() - topMargin - TitleBar::kHeight - TitleBar::kGapBelow;
    const auto box = makeNineSlice("invitebg9patch.png", {boxWidth, top - kRoadTop});
    box->setAnchor({0, 0});
    box->setColor(tint);
    setBox(put(*this, box, {(width() - boxWidth) / 2, height()}), kRoadTop);

    // Covers the gap between the title and the box. Otherwise parts of the screen behind the panel would be visible
    // there.
    const Vec2 underTitle{-box->x(), box->height() + TitleBar::kGapBelow - kShadeHeight};
    put(*box, create<ColorLayer>(kShade, Size{width(), kShadeHeight}), underTitle, -1);
    return box;
}

void SlidePanel::onEnterStage() {
    if (isOnStage()) return;
    // Keeps the panel alive until the function returns, because `onShow` may remove it.
    const Ref<SlidePanel> kept = this;
    Layer::onEnterStage();
    // Must precede `slideIn`, which moves the layer from its current y to 0.
    if (options_.motion == Motion::Drop) setY(height());
    slideIn();
    onShow(false);
}

void SlidePanel::animateToShow(bool show) {
    const Ref<SlidePanel> kept = this;
    if (show) {
        if (options_.playsShowSound) playEffect(sounds::kPanelOpen);
        slideIn();
        onShow(true);
    } else if (isOpen_) {
        if (options_.playsHideSound) playEffect(sounds::kPanelClose);
        slideOut();
        onHide();
        // Motion::None has no closing action that could call `onHidden`, so it is called here,
        // unless `onHide` has opened the panel again.
        if (options_.motion == Motion::None && !isOpen_) onHidden();
    }
}

void SlidePanel::backButton() {
    playTapSound();
    animateToShow(false);
}

void SlidePanel::acceptTouchesOnPopUp() {
    auto touches = swallowTouches(*this);
    touches->began = [this](Touch& touch) {
        // While the panel slides out, it no longer claims touches.
        if (!isOpen_) return false;
        touch.stop();
        if (panelBox_ && panelBox_->containsPoint(touch.location())) {
            logTouchOn(*panelBox_, touch);
        } else if (options_.closeTrigger == CloseTrigger::TouchOutside) {
            animateToShow(false);
            return false;
        }
        return true;
    };
    touches->ended = [this](Touch&) {
        // A touch inside the box closes the panel too if it gets this far.
        if (options_.closeTrigger == CloseTrigger::UnhandledTouch) animateToShow(false);
    };
}

void SlidePanel::addKeyListener() {
    auto keys = create<KeyListener>();
    keys->released = [this](KeyEvent& key) {
        if (!isOpen_) return;
        // Stops each key while the panel is open, even a back key that is then ignored because the
        // timer is running.
        key.stop();
        if (key.code() == kBackKey && !ignoreTapsTimer_.isRunning()) backButton();
    };
    addListener(keys);
}

void SlidePanel::slideIn() {
    isOpen_ = true;
    setVisible(true);
    ignoreTaps(kIgnoreTapsSeconds);
    // A closing movement may still be running. Its last step would hide the panel that has just
    // been reopened.
    layerMoveAction_.stop();
    boxMoveAction_.stop();
    // Without a box, nothing moves. A panel with Motion::Drop would then stay above the screen, so
    // its box must be set before it enters the stage.
    if (!panelBox_) return;
    const Vec2 rest{panelBox_->x(), restingY_};
    if (options_.motion == Motion::Slide) boxMoveAction_ = panelBox_->run(moveTo(kSlideSeconds, rest));
    if (options_.motion != Motion::Drop) return;

    layerMoveAction_ = run(easeIn(moveTo(kLayerSeconds, {x(), 0}), kLayerEase));
    // The box waits for the layer to arrive: 0.15 s + 0.25 s = 0.4 s, which is also the duration
    // of the fade.
    boxMoveAction_ = panelBox_->run(sequence(wait(kLayerSeconds), easeIn(moveTo(kDropSeconds, rest), kDropEase)));
    dimLayer_->stopActions();
    dimLayer_->run(fadeTo(kDimSeconds, options_.dimOpacity));
}

void SlidePanel::slideOut() {
    isOpen_ = false;
    layerMoveAction_.stop();
    boxMoveAction_.stop();
    const Action finish = call([this] { finishHiding(); });
    switch (options_.motion) {
        case Motion::Drop:
            layerMoveAction_ = run(sequence(easeOut(moveTo(kLayerSeconds, {x(), height()}), kLayerEase), finish));
            dimLayer_->stopActions();
            dimLayer_->run(fadeOut(kLayerSeconds));
            break;
        case Motion::Slide:
            if (panelBox_) boxMoveAction_ = panelBox_->run(moveTo(kSlideSeconds, {panelBox_->x(), height()}));
            // The layer, not the box, runs the final step, so hiding also completes without a box.
            // As the handle is stored, `slideIn` can cancel this step.
            layerMoveAction_ = run(sequence(wait(kSlideSeconds), finish));
            break;
        case Motion::None:
            setVisible(false);
            break;
    }
}

void SlidePanel::finishHiding() {
    const Ref<SlidePanel> kept = this;
    setVisible(false);
    // Puts the box back at its starting height, so that it can slide down again the next time.
    if (panelBox_) panelBox_->setY(height());
    onHidden();
}
