/*
 * Builds a panel with an avatar chooser on its upper edge, a name field and a submit button, and
 * hands the choices to the dialogs controller. The arrows change the picture and record its path;
 * the name stays in the edit box until it is submitted. The button and a touch outside both end in
 * trySubmitNameAndAvatar, but the button first insists on a name. An empty selectedAvatarPath_
 * means that no avatar has been chosen, and several methods depend on that.
 */
#include "dialogs/contents/guest_name_pop_up.h"

#include "controller/base/own_player.h"
#include "controller/flow/navigation.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "dialogs/contents/text_field.h"
#include "platform/device/game_helper.h"
#include "widgets/kit.h"

using namespace engine;

namespace {

constexpr int kAvatarCount = 20;  // the files avtar_1.png to avtar_20.png

}  // namespace

GuestNamePopUp::GuestNamePopUp() : PopUpDialogOf(DialogSlot::EditGuestName) {
    Node& panel = replacePanel("popopbg.png", {0.8f * visibleSize().width, 0.5f * visibleSize().height});
    addAvatarChooser(panel);

    put(panel, makeLabel("SET YOUR NAME", fonts::kBold, 35, {133, 58, 11}), panel.at(0.5f, 0.68f));
    guestNameBox_ = putTextField(panel,
                                 {.iconFrameName = "yq_ui_guest_editbtn.png",
                                  .boxFrameName = "yq_ui_guest_editbox.png",
                                  .boxWidth = 0.65f * panel.width(),
                                  .placeholderText = "ENTER NEW NAME",
                                  .placeholderColor = colors::white,
                                  .maxLength = 25},
                                 panel.at(0.5f, 0.48f));

    const auto go = makeButton(makeNineSlice("yq_ui_guest_gobtn.png", {panel.width() / 2, 0}),
                               [this] { editGuestNameGoButtonSelector(); });
    putInCenter(*go, makeLabel("LET'S PLAY ", fonts::kBold, 24));
    putButton(panel, go, panel.at(0.5f, 0.21f));
}

void GuestNamePopUp::addAvatarChooser(Node& panel) {
    // The bar, the border and the ring share this centre, so half of each stands above the panel.
    const Vec2 top = panel.at(0.5f, 1);
    const auto bar = put(panel, makeNineSlice("yq_ui_guest_arrowbg.png", {0.75f * panel.width(), 0}), top);
    for (const int step : {-1, 1}) {
        const auto arrow = makeButton("yq_ui_guest_arrowbtn.png", [this, step] { changeAvatarButtonSelector(step); });
        arrow->setRotation(step < 0 ? 180 : 0);
        putButton(*bar, arrow, bar->at(step < 0 ? 0.1f : 0.9f, 0.5f));
    }

    const auto border = put(panel, makeSprite("yq_ui_guest_profile_border.png"), top);
    // The upper halves of the bar and of the picture are outside the panel, where a touch closes the dialog. So both
    // swallow the touches that miss the arrows.
    for (Node* node : std::initializer_list<Node*>{bar.get(), border.get()}) {
        swallowTouches(*node)->began = [](Touch& touch) { return touch.target().containsPoint(touch.location()); };
    }
    const auto ring = put(panel, makeSprite("yq_ui_guest_profile_mask.png"), top);
    avatarPicture_ = putInCenter(*ring, create<RoundPicture>(kPortraitRadius, kPortraitSize));
    // This needs avatarPicture_ to exist. No avatar has been chosen yet, so the player's own
    // picture appears first.
    refreshPlayerAvatar();
}

void GuestNamePopUp::refreshPlayerAvatar() {
    if (selectedAvatarPath_.empty()) avatarPicture_->showPlayer(controller().me().myJid());
}

void GuestNamePopUp::changeAvatarButtonSelector(int step) {
    // The index runs from 1 to 20 and wraps at both ends. Adding the count keeps the left side of
    // % from going negative: from 1, a step of -1 gives (0 - 1 + 20) % 20 + 1 = 20, and from 20, a
    // step of 1 gives 40 % 20 + 1 = 1.
    avatarIndex_ = (avatarIndex_ - 1 + step + kAvatarCount) % kAvatarCount + 1;
    const std::string name = "avtar_" + std::to_string(avatarIndex_) + ".png";
    avatarPicture_->show(makeSprite(name));
    // From now on refreshPlayerAvatar() leaves the picture alone, and the choice counts as a
    // change to submit.
    selectedAvatarPath_ = fullPath(name);
}

bool GuestNamePopUp::hasEnteredName() const {
    return !GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(guestNameBox_->string());
}

void GuestNamePopUp::editGuestNameGoButtonSelector() {
    if (hasEnteredName()) {
        trySubmitNameAndAvatar();
    } else {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Enter a valid user name", 2);
    }
}

bool GuestNamePopUp::trySubmitNameAndAvatar() {
    // An avatar alone is a change too, so a touch outside can submit it with a blank name. With no
    // changes the dialog closes without a connection check.
    const bool hasChanges = hasEnteredName() || !selectedAvatarPath_.empty();
    if (hasChanges && !controller().navigation().checkOnlineOrShowRetryDialog()) return false;
    // Removing the dialog may drop the other references to it. This one keeps the object, and the
    // path passed from it, alive until the function returns.
    const Ref<GuestNamePopUp> self = this;
    controller().dialogs().removeEditGuestNameDialog(guestNameBox_->string(), selectedAvatarPath_);
    return true;
}
