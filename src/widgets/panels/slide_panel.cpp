#include "widgets/panels/slide_panel.h"

#include "widgets/kit.h"
#include "widgets/kit/lid.h"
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
constexpr float kAboveRoad = 177;
constexpr int kDimZ = -1;
constexpr Color kShade{28, 58, 58};  // the colour of the lobby's top bar while an open panel dims it
// On a tall phone, the buttons of the lobby's top bar extend this far below the panel's title. A strip of this height
// hides them.
constexpr float kShadeHeight = 28;

}  // namespace

SlidePanel::SlidePanel(Manner manner) : manner_(manner) {
    dim_ = put(*this, create<ColorLayer>(colors::black), {}, kDimZ);
    dim_->setOpacity(manner.motion == Motion::Drop ? 0 : manner.dimming);
    acceptTouchesOnPopUp();
    Lid::putOn(*this, [this] { return boxMove_.isRunning() || layerMove_.isRunning() || pause_.isRunning(); });
    acceptKeys();
}

void SlidePanel::setBox(Ref<Node> box, float restingY) {
    box_ = std::move(box);
    restingY_ = restingY;
}

Ref<NineSlice> SlidePanel::putBoxUnderTitle(float boxWidth, Color tint, float headroom) {
    const float top = height() - headroom - TitleBar::kHeight - TitleBar::kGapBelow;
    const auto box = makeNineSlice("invitebg9patch.png", {boxWidth, top - kAboveRoad});
    box->setAnchor({0, 0});
    box->setColor(tint);
    setBox(put(*this, box, {(width() - boxWidth) / 2, height()}), kAboveRoad);

    // Covers the gap between the title and the box. Otherwise parts of the screen behind the panel would be visible
    // there.
    const Vec2 underTitle{-box->x(), box->height() + TitleBar::kGapBelow - kShadeHeight};
    put(*box, create<ColorLayer>(kShade, Size{width(), kShadeHeight}), underTitle, -1);
    return box;
}

void SlidePanel::enter() {
    if (isOnStage()) return;
    const Ref<SlidePanel> kept = this;
    Layer::enter();
    if (manner_.motion == Motion::Drop) setY(height());
    comeIn();
    showing(false);
}

void SlidePanel::animateToShow(bool show) {
    const Ref<SlidePanel> kept = this;
    if (show) {
        if (manner_.soundsOnShow) playEffect(sounds::kPanelOpen);
        comeIn();
        showing(true);
    } else if (open_) {
        if (manner_.soundsOnHide) playEffect(sounds::kPanelClose);
        goOut();
        hiding();
        if (manner_.motion == Motion::None && !open_) hidden();
    }
}

void SlidePanel::backButton() {
    playTapSound();
    animateToShow(false);
}

void SlidePanel::acceptTouchesOnPopUp() {
    auto touches = swallowTouches(*this);
    touches->began = [this](Touch& touch) {
        if (!open_) return false;
        touch.stop();
        if (box_ && box_->covers(touch.location())) {
            logTouchOn(*box_, touch);
        } else if (manner_.closing == Closing::TouchOutside) {
            animateToShow(false);
            return false;
        }
        return true;
    };
    touches->ended = [this](Touch&) {
        if (manner_.closing == Closing::UntakenTouch) animateToShow(false);
    };
}

void SlidePanel::acceptKeys() {
    auto keys = create<KeyListener>();
    keys->released = [this](Key& key) {
        if (!open_) return;
        key.stop();
        if (key.code() == kBackKey && !pause_.isRunning()) backButton();
    };
    addListener(keys);
}

void SlidePanel::comeIn() {
    open_ = true;
    setVisible(true);
    ignoreTaps(kFirstMoments);
    layerMove_.stop();
    boxMove_.stop();
    if (!box_) return;
    const Vec2 rest{box_->x(), restingY_};
    if (manner_.motion == Motion::Slide) boxMove_ = box_->run(moveTo(kSlideSeconds, rest));
    if (manner_.motion != Motion::Drop) return;

    layerMove_ = run(easeIn(moveTo(kLayerSeconds, {x(), 0}), kLayerEase));
    boxMove_ = box_->run(sequence(wait(kLayerSeconds), easeIn(moveTo(kDropSeconds, rest), kDropEase)));
    dim_->stopActions();
    dim_->run(fadeTo(kDimSeconds, manner_.dimming));
}

void SlidePanel::goOut() {
    open_ = false;
    layerMove_.stop();
    boxMove_.stop();
    const Action finish = call([this] { finishHiding(); });
    switch (manner_.motion) {
        case Motion::Drop:
            layerMove_ = run(sequence(easeOut(moveTo(kLayerSeconds, {x(), height()}), kLayerEase), finish));
            dim_->stopActions();
            dim_->run(fadeOut(kLayerSeconds));
            break;
        case Motion::Slide:
            if (box_) boxMove_ = box_->run(moveTo(kSlideSeconds, {box_->x(), height()}));
            layerMove_ = run(sequence(wait(kSlideSeconds), finish));
            break;
        case Motion::None:
            setVisible(false);
            break;
    }
}

void SlidePanel::finishHiding() {
    const Ref<SlidePanel> kept = this;
    setVisible(false);
    if (box_) box_->setY(height());
    hidden();
}
