#include "dialogs/pop_up_dialog.h"

#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "widgets/kit.h"
#include "widgets/kit/lid.h"
#include "widgets/kit/touch_log.h"

using namespace engine;

PopUpDialog::PopUpDialog(DialogSlot slot, const char* breadcrumb) : pendingDownloads_(breadcrumb), slot_(slot) {
    dimLayer_ = put(*this, create<ColorLayer>(palette::kDim));
    dimLayer_->setOpacity(0);
    dimLayer_->run(fadeTo(0.1f, palette::kDim.a));
    acceptTouchesOnPopUp();
    firstMoments_ = run(wait(kFirstMoments));
    Lid::putOn(*this, [this] { return firstMoments_.isRunning(); });
    if (closersOf(slot).backKey) {
        onBackKey(
            *this, [this] { dismiss(); }, Keys::Kept);
    }
}

NineSlice& PopUpDialog::replacePanel(std::string_view picture, Size size) {
    if (background_) background_->removeFromParent();
    background_ = putInMiddle(*this, makeNineSlice(picture, size));
    return *background_;
}

void PopUpDialog::acceptTouchesOnPopUp() {
    swallowTouches(*this)->began = [this](Touch& touch) {
        touch.stop();
        logTouchOn(*background_, touch);
        const Ref<PopUpDialog> kept = this;
        if (!background_->covers(touch.location()) && closersOf(slot_).touchOutside && touchedOutside()) dismiss();
        return true;
    };
}

void PopUpDialog::dismiss() {
    if (!firstMoments_.isRunning()) controller().dialogs().dismissDialog(slot_);
}

void PopUpDialog::goAway() {
    const float seconds = closing();
    if (seconds == 0) return removeFromParent();
    dimLayer_->stopActions();
    dimLayer_->run(fadeOut(seconds));
    scheduleOnce("gone", seconds, [this] { removeFromParent(); });
}
