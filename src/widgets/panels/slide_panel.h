#pragma once

#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"

// A box over a dimmed screen that keeps touches and keys from what lies behind. It comes in when it enters the stage,
// goes with the back key or a touch, and then stays hidden in the tree until the controller shows it again.
//
//     class AlertLayer : public SlidePanelOf<AlertsPanel> {  // the controller's interface for it
//         AlertLayer() : SlidePanelOf({.closing = Closing::TouchOutside}) {
//             auto box = putBoxUnderTitle(560, palette::kOrangePanel, safeAreaTop());
//             put(*this, create<TitleBar>("ALERTS"), TitleBar::topOfScreen());
//         }
//         void hiding() override { loads_.cancelAll(); }
class SlidePanel : public engine::Layer {
public:
    enum class Motion {
        Drop,   // all of it comes down from above the screen, then the box drops to its rest
        Slide,  // only the box moves, in 0.1 s
        None,
    };
    enum class Closing {
        UntakenTouch,  // the end of any touch that no button or list has taken
        TouchOutside,  // the beginning of a touch outside the box
    };
    struct Manner {
        Motion motion = Motion::Drop;
        Closing closing = Closing::UntakenTouch;
        bool soundsOnShow = true;  // only when shown again: the first time, the controller makes the sound
        bool soundsOnHide = true;
        int dimming = 160;
    };

    // Hiding what is hidden, or on its way out, does nothing.
    virtual void animateToShow(bool show);
    // False from the moment it begins to hide.
    bool isOpen() const { return open_; }
    // What the back key does: the tap sound, then it hides.
    void backButton();

    // A panel that builds itself only on entering does so before it calls this.
    void enter() override;

protected:
    explicit SlidePanel(Manner manner);

    // The box is somewhere in the panel, at the place from which it first comes in; later it comes from above the
    // screen.
    void setBox(engine::Ref<engine::Node> box, float restingY);
    // Makes and sets the usual one, placed by its lower left corner: it fills the height between the lobby's road and a
    // TitleBar that lies `headroom` below the top of the screen.
    engine::Ref<engine::NineSlice> putBoxUnderTitle(float boxWidth, engine::Color tint, float headroom);

    // For a change that puts other buttons under the finger: the second tap of two was meant for what was there before,
    // and so was the back key.
    void ignoreTaps(float seconds) { pause_ = run(engine::wait(seconds)); }

    // Each may remove the panel.
    virtual void showing(bool /*again*/) {}  // as it begins to come in
    virtual void hiding() {}                 // as it begins to go
    virtual void hidden() {}                 // when it has become invisible

private:
    void acceptTouchesOnPopUp();
    void acceptKeys();
    void comeIn();
    void goOut();
    void finishHiding();

    Manner manner_;
    engine::Ref<engine::ColorLayer> dim_;
    engine::Ref<engine::Node> box_;
    float restingY_ = 0;
    engine::ActionRun layerMove_;
    engine::ActionRun boxMove_;
    engine::ActionRun pause_;
    bool open_ = false;
};

// A SlidePanel as the controller knows it: `Interface` is its Panel, or one derived from that.
template <typename Interface>
class SlidePanelOf : public SlidePanel, public Interface {
public:
    void animateToShow(bool show) override { SlidePanel::animateToShow(show); }
    bool isOpen() const override { return SlidePanel::isOpen(); }

protected:
    explicit SlidePanelOf(Manner manner) : SlidePanel(manner) {}
};
