#pragma once

#include "controller/screens/dialog.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"
#include "widgets/pictures/picture_loads.h"

// The frame of every modal dialog: it dims the screen, keeps touches from it, and has a panel in its middle. The
// controller makes each, puts it on the main layer and removes it. Nearly any call of the controller can end a dialog,
// so a handler makes that call last. Main thread only.
//
//     class PartyPopUp : public PopUpDialogOf<PartyDialog> {  // the controller's interface for it
//         PartyPopUp() : PopUpDialogOf(DialogSlot::Party) {
//             Node& panel = replacePanel("party_overlay.png", {570, 677});
class PopUpDialog : public engine::Layer {
protected:
    explicit PopUpDialog(DialogSlot slot, const char* breadcrumb = "");

    // An empty panel in the middle of the screen, in place of the one before and all that was on it.
    engine::NineSlice& replacePanel(std::string_view picture, engine::Size size);
    engine::NineSlice& getBackground() const { return *background_; }
    void dismiss();  // by the controller; not in the first moments, when a key was meant for what had been there
    void goAway();

    // Where that closes the dialog: a last chance to save what was entered. False keeps the dialog.
    virtual bool touchedOutside() { return true; }
    // Begins to go, and says how many seconds that takes.
    virtual float closing() { return 0; }

    PictureLoads pendingDownloads_;

private:
    void acceptTouchesOnPopUp();

    const DialogSlot slot_;
    engine::ActionRun firstMoments_;
    engine::Ref<engine::ColorLayer> dimLayer_;
    engine::Ref<engine::NineSlice> background_;
};

// A PopUpDialog as the controller knows it: `Interface` is its Dialog, or one derived from that.
template <typename Interface>
class PopUpDialogOf : public PopUpDialog, public Interface {
public:
    void removeDialogWithAnimation() override { goAway(); }

protected:
    using PopUpDialog::PopUpDialog;
};
