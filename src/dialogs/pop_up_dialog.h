#pragma once

#include "controller/screens/dialog.h"
#include "engine/pictures/nine_slice.h"
#include "engine/scene/color_layer.h"
#include "widgets/pictures/picture_downloads.h"

// The base of all modal dialogs. It dims the screen, blocks touches on everything behind it, and shows a panel in the
// center. The controller creates each dialog, adds it to the main layer and removes it.
//
// A call of the controller can remove the dialog. An event handler that uses the dialog after such a call must hold a
// reference to it. Main thread only.
//
//     class PartyPopUp : public PopUpDialogOf<PartyDialog> {  // implements the controller's interface
//         PartyPopUp() : PopUpDialogOf(DialogSlot::Party) {
//             Node& panel = replacePanel("party_overlay.png", {570, 677});
class PopUpDialog : public engine::Layer {
protected:
    explicit PopUpDialog(DialogSlot slot, const char* crashLogMessage = "");

    // Removes the current panel with its content, and adds an empty panel in the center of the screen.
    engine::NineSlice& replacePanel(std::string_view frameName, engine::Size size);
    engine::NineSlice& getBackground() const { return *background_; }
    // Asks the controller to remove the dialog. Does nothing in the first moments after the dialog has opened, because
    // the player may have pressed the back key for the previous screen.
    void dismiss();
    void animateOutAndRemove();

    // Called before a touch outside the panel closes the dialog, so that the dialog can save what the player has
    // entered. Returns false to keep the dialog open.
    virtual bool prepareToCloseOnTouchOutside() { return true; }
    // Starts the closing animation and returns its duration in seconds. Returns 0 if there is no animation.
    virtual float startClosingAnimation() { return 0; }

    PictureDownloads pendingDownloads_;

private:
    void acceptTouchesOnPopUp();

    const DialogSlot dialogSlot_;
    engine::ActionHandle ignoreTapsTimer_;
    engine::Ref<engine::ColorLayer> dimLayer_;
    engine::Ref<engine::NineSlice> background_;
};

// The base class for a dialog that implements the controller's interface `Interface`, which is Dialog or derived from
// Dialog.
template <typename Interface>
class PopUpDialogOf : public PopUpDialog, public Interface {
public:
    void removeDialogWithAnimation() override { animateOutAndRemove(); }

protected:
    using PopUpDialog::PopUpDialog;
};
