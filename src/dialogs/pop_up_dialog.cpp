/*
 * Gives dialogs their dimmed background, touch blocking, back key handling and removal. dismiss()
 * just asks the controller, and animateOutAndRemove() does the actual removal. A derived class
 * must call replacePanel() before the first touch, because the touch handler uses the panel
 * without a check.
 */
#include "dialogs/pop_up_dialog.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "widgets/kit.h"
#include "widgets/kit/touch_blocker.h"
#include "widgets/kit/touch_log.h"

using namespace engine;

PopUpDialog::PopUpDialog(DialogSlot slot, const char* crashLogMessage)
    : pendingDownloads_(crashLogMessage), dialogSlot_(slot) {
    dimLayer_ = put(*this, create<ColorLayer>(palette::kDimOverlay));
    dimLayer_->setOpacity(0);
    dimLayer_->run(fadeTo(0.1f, palette::kDimOverlay.a));
    acceptTouchesOnPopUp();
    ignoreTapsTimer_ = TouchBlocker::blockFirstTaps(*this);
    const BackKeyEffect backKeyEffect = behaviorOf(slot).backKeyEffect;
    if (backKeyEffect == BackKeyEffect::None) swallowKeys(*this);
    if (backKeyEffect == BackKeyEffect::ClosesDialog) {
        addBackKeyListener(
            *this, [this] { dismiss(); }, KeyPropagation::Stop);
    }
}

NineSlice& PopUpDialog::replacePanel(std::string_view frameName, Size size) {
    if (background_) background_->removeFromParent();
    background_ = putInCenter(*this, makeNineSlice(frameName, size));
    return *background_;
}

void PopUpDialog::acceptTouchesOnPopUp() {
    swallowTouches(*this)->began = [this](Touch& touch) {
        touch.stop();
        logTouchOn(*background_, touch);
        // Saving the player's input or dismissing the dialog can lead to its removal, so this
        // reference keeps it alive until the handler ends.
        const Ref<PopUpDialog> kept = this;
        if (!background_->containsPoint(touch.location()) && behaviorOf(dialogSlot_).closesOnTouchOutside &&
            prepareToCloseOnTouchOutside())
            dismiss();
        return true;
    };
}

void PopUpDialog::dismiss() {
    if (!ignoreTapsTimer_.isRunning()) controller().dialogs().dismissDialog(dialogSlot_);
}

void PopUpDialog::animateOutAndRemove() {
    const float seconds = startClosingAnimation();
    if (seconds == 0) return removeFromParent();
    // The opening fade may still be running, and would compete with the closing fade for the
    // opacity.
    dimLayer_->stopActions();
    dimLayer_->run(fadeOut(seconds));
    scheduleOnce("gone", seconds, [this] { removeFromParent(); });
}
