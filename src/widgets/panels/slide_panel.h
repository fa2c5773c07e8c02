#pragma once

#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"

// A panel that consists of a box over a dimmed screen. While it is open, the nodes behind it receive no new touches and
// no keys. The panel appears when it enters the stage, and hides after the back key or a touch. It then stays in the
// scene graph, invisible, until the controller shows it again or removes it.
//
//     class AlertLayer : public SlidePanelOf<AlertsPanel> {  // AlertsPanel is the controller's interface for the panel
//         AlertLayer() : SlidePanelOf({.closeTrigger = CloseTrigger::TouchOutside}) {
//             auto box = addBoxBelowTitle(560, palette::kOrangePanel, safeAreaTopInset());
//             put(*this, create<TitleBar>("ALERTS"), TitleBar::positionAtTopOfScreen());
//         }
//         void onHide() override { downloads_.cancelAll(); }
class SlidePanel : public engine::Layer {
public:
    enum class Motion {
        Drop,   // the whole layer slides down from above the screen, then the box slides to its final position
        Slide,  // only the box slides, within 0.1 s
        None,
    };
    enum class CloseTrigger {
        UnhandledTouch,  // closes the panel at the end of a touch that no button or list has handled
        TouchOutside,    // closes the panel at the beginning of a touch outside the box
    };
    struct Options {
        Motion motion = Motion::Drop;
        CloseTrigger closeTrigger = CloseTrigger::UnhandledTouch;
        // Applies only when a hidden panel is shown again. For a new panel, the controller decides whether a sound is
        // played.
        bool playsShowSound = true;
        bool playsHideSound = true;
        int dimOpacity = 160;
    };

    // Shows or hides the panel. Hiding a panel that is not open does nothing.
    virtual void animateToShow(bool show);
    // Returns false as soon as the panel begins to hide.
    bool isOpen() const { return isOpen_; }
    // Plays the tap sound and hides the panel, as the back key does.
    void backButton();

    // A derived panel that creates its content in `onEnterStage` must do so before it calls this function.
    void onEnterStage() override;

protected:
    explicit SlidePanel(Options options);

    // Sets the box. Whenever the panel appears, the box slides from its current position to the y position `restingY`.
    // When the panel has been hidden, the box is moved to the top edge of the screen, and then onHidden() is called.
    // With Motion::None, the box never moves.
    void setBox(engine::Ref<engine::Node> box, float restingY);
    // Creates the usual box and passes it to `setBox`. The box fills the height between the lobby's road and a TitleBar
    // that is `topMargin` below the top of the screen. The box's anchor is its lower left corner.
    engine::Ref<engine::NineSlice> addBoxBelowTitle(float boxWidth, engine::Color tint, float topMargin);

    // Ignores taps and the back key for the given time. Call this when new buttons appear under the finger: the second
    // tap of a double tap was meant for the previous buttons.
    void ignoreTaps(float seconds) { ignoreTapsTimer_ = run(engine::wait(seconds)); }

    // Derived panels can override the following three functions, and may remove the panel in them. onShow() is called
    // when the panel begins to appear. `isReopened` is false if the panel has just entered the stage, and true after
    // `animateToShow(true)`.
    virtual void onShow(bool /*isReopened*/) {}
    virtual void onHide() {}    // called when the panel begins to hide
    virtual void onHidden() {}  // called when the panel has become invisible

private:
    void acceptTouchesOnPopUp();
    void addKeyListener();
    void slideIn();
    void slideOut();
    void finishHiding();

    Options options_;
    engine::Ref<engine::ColorLayer> dimLayer_;
    engine::Ref<engine::Node> panelBox_;
    float restingY_ = 0;
    engine::ActionHandle layerMoveAction_;
    engine::ActionHandle boxMoveAction_;
    engine::ActionHandle ignoreTapsTimer_;
    bool isOpen_ = false;
};

// A SlidePanel that the controller can use. `Interface` is the controller's class `Panel`, or a class derived from it.
template <typename Interface>
class SlidePanelOf : public SlidePanel, public Interface {
public:
    void animateToShow(bool show) override { SlidePanel::animateToShow(show); }
    bool isOpen() const override { return SlidePanel::isOpen(); }

protected:
    explicit SlidePanelOf(Options options) : SlidePanel(options) {}
};
