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

constexpr int kAvatars = 20;  // the files avtar_1.png to avtar_20.png

}  // namespace

GuestNamePopUp::GuestNamePopUp() : PopUpDialogOf(DialogSlot::EditGuestName) {
    Node& panel = replacePanel("popopbg.png", {0.8f * visibleSize().width, 0.5f * visibleSize().height});
    addAvatarChooser(panel);

    put(panel, makeLabel("SET YOUR NAME", fonts::kBold, 35, {133, 58, 11}), panel.at(0.5f, 0.68f));
    guestNameBox_ = putTextField(panel,
                                 {.mark = "yq_ui_guest_editbtn.png",
                                  .box = "yq_ui_guest_editbox.png",
                                  .width = 0.65f * panel.width(),
                                  .placeholder = "ENTER NEW NAME",
                                  .placeholderColor = colors::white,
                                  .maxLength = 25},
                                 panel.at(0.5f, 0.48f));

    const auto go = makeButton(makeNineSlice("yq_ui_guest_gobtn.png", {panel.width() / 2, 0}),
                               [this] { editGuestNameGoButtonSelector(); });
    putInMiddle(*go, makeLabel("LET'S PLAY ", fonts::kBold, 24));
    putButton(panel, go, panel.at(0.5f, 0.21f));
}

void GuestNamePopUp::addAvatarChooser(Node& panel) {
    const Vec2 top = panel.at(0.5f, 1);
    const auto bar = put(panel, makeNineSlice("yq_ui_guest_arrowbg.png", {0.75f * panel.width(), 0}), top);
    // The upper half of the bar is outside the panel, where a touch closes the dialog. So the bar swallows the touches
    // that miss its arrows.
    swallowTouches(*bar)->began = [](Touch& touch) { return touch.target().covers(touch.location()); };
    for (const int step : {-1, 1}) {
        const auto arrow = makeButton("yq_ui_guest_arrowbtn.png", [this, step] { changeAvatarButtonSelector(step); });
        arrow->setRotation(step < 0 ? 180 : 0);
        putButton(*bar, arrow, bar->at(step < 0 ? 0.1f : 0.9f, 0.5f));
    }

    put(panel, makeSprite("yq_ui_guest_profile_border.png"), top);
    const auto ring = put(panel, makeSprite("yq_ui_guest_profile_mask.png"), top);
    picture_ = putInMiddle(*ring, create<RoundPicture>(kPortraitRadius, kPortraitBox));
    refreshPlayerAvatar();
}

void GuestNamePopUp::refreshPlayerAvatar() {
    if (selectedAvatarPath_.empty()) picture_->showPlayer(controller().me().myJid());
}

void GuestNamePopUp::changeAvatarButtonSelector(int step) {
    avatarIndex_ = (avatarIndex_ - 1 + step + kAvatars) % kAvatars + 1;
    const std::string name = "avtar_" + std::to_string(avatarIndex_) + ".png";
    picture_->show(makeSprite(name));
    selectedAvatarPath_ = fullPath(name);
}

bool GuestNamePopUp::hasName() const {
    return !GameHelper::getInstance()->checkIfStringEmptyOrWithOnlyWhiteSpace(guestNameBox_->string());
}

void GuestNamePopUp::editGuestNameGoButtonSelector() {
    if (hasName()) {
        handOver();
    } else {
        controller().dialogs().showMessageDialogWithTimeout(POPUP_TYPE::ShortNotice, "Enter a valid user name", 2);
    }
}

bool GuestNamePopUp::handOver() {
    const bool hasNews = hasName() || !selectedAvatarPath_.empty();
    if (hasNews && !controller().navigation().requireOnline()) return false;
    const Ref<GuestNamePopUp> kept = this;
    controller().dialogs().removeEditGuestNameDialog(guestNameBox_->string(), selectedAvatarPath_);
    return true;
}
