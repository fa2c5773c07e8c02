#include "dialogs/pop_up_dialog.h"

#include <algorithm>

#include "controller/base/own_player.h"
#include "controller/game_controller.h"
#include "controller/overlays/dialogs.h"
#include "dialogs/contents/buttons_content.h"
#include "dialogs/contents/guest_name_content.h"
#include "dialogs/contents/join_party_content.h"
#include "dialogs/contents/login_content.h"
#include "dialogs/contents/party_info_content.h"
#include "dialogs/contents/promotion_content.h"
#include "dialogs/energy/energy_invite_content.h"
#include "dialogs/frame/dialog_kinds.h"
#include "dialogs/profile/profile_content.h"
#include "platform/device/game_helper.h"
#include "platform/log.h"
#include "widgets/kit.h"
#include "widgets/kit/touch_log.h"

using namespace engine;

namespace {

constexpr int kPanelZ = 2;
constexpr int kIconZ = 3;
constexpr int kMessageZ = 100;
constexpr int kCancelZ = 101;

constexpr int kLongestMessage = 100;
constexpr float kHighestMessage = 0.5f;  // of the screen: the buttons need the rest
constexpr float kPanelPerMessage = 1.1f;
constexpr float kRim = 16;  // of the panel's picture
constexpr float posNegButtonOffset = 115;

}  // namespace

PopUpDialog::PopUpDialog(DialogSlot slot, POPUP_TYPE type) : slot_(slot), popUpType_(type) {
    dimLayer_ = put(*this, create<ColorLayer>(palette::kDim));
    dimLayer_->setOpacity(0);
    dimLayer_->run(fadeTo(0.1f, palette::kDim.a));
    acceptTouchesOnPopUp();
    createAndShowPopUp();
    if (closersOf(slot).backKey || type == POPUP_TYPE::RateUs) {
        onBackKey(
            *this, [this] { dismiss(); }, Keys::Kept);
    }
}

void PopUpDialog::createAndShowPopUp() {
    replacePanel("popopbg.png", panelSizeOf(popUpType_));
    iconSprite_ = put(*dimLayer_, makeSprite(getFrameNameForType(popUpType_)), {}, kIconZ);
    iconSprite_->setVisible(false);
}

NineSlice& PopUpDialog::replacePanel(std::string_view picture, Size size) {
    if (background_) background_->removeFromParent();
    messageLabel_ = nullptr;
    cancelButton_ = nullptr;
    background_ = putInMiddle(*dimLayer_, makeNineSlice(picture, size), kPanelZ);
    return *background_;
}

QuobiLabel& PopUpDialog::getMessageLabel() {
    if (!messageLabel_) {
        const auto fontSize = static_cast<float>(kindOf(popUpType_).fontSize);
        messageLabel_ = makeParagraph("", fonts::kBold, fontSize, colors::black, 0.7f * width());
        messageLabel_->setLineBreakWithoutSpace(true);
        putInMiddle(*background_, messageLabel_, kMessageZ);
    }
    return *messageLabel_;
}

void PopUpDialog::setMessage(POPUP_TYPE type, const std::string& text) {
    if (!dimLayer_->parent()) return;
    resetData();
    popUpType_ = type;
    QuobiLabel& message = getMessageLabel();
    message.setString(GameHelper::getInstance()->getTrimmedStringWithRange(text, kLongestMessage));
    shrinkToHeight(message, kHighestMessage * height());
    const Rect needed = message.bounds();
    background_->setContentSize({std::max(background_->width(), kPanelPerMessage * needed.width + 2 * kRim),
                                 std::max(background_->height(), kPanelPerMessage * needed.height + 2 * kRim)});
    message.setPosition(placeOfMessage());
    showIconOfMessage();
}

Vec2 PopUpDialog::placeOfMessage() const {
    using enum DialogKind::MessagePlace;
    const auto place = kindOf(popUpType_).messagePlace;
    if (place == WithButtons) return background_->at(0.5f, 0.5f) - Vec2{0, posNegButtonOffset / 2};
    return background_->at(0.5f, place == High ? 0.75f : 0.5f);
}

void PopUpDialog::showIconOfMessage() {
    const DialogKind& kind = kindOf(popUpType_);
    iconSprite_->removeFromParent();
    iconSprite_ = kind.spins ? makeSpinner() : makeSprite(kind.icon);
    iconSprite_->setVisible(kind.spins);
    const float top = background_->bounds().top() - 2 * kRim;
    put(*dimLayer_, iconSprite_, {background_->x(), top - iconSprite_->height() / 2}, kIconZ);
}

void PopUpDialog::setMessageLabel(const std::string& text) {
    if (messageLabel_) messageLabel_->setString(text);
}

void PopUpDialog::resetData() {
    if (auto* buttons = as<ButtonsContent>(content_)) buttons->forgetCallback();
}

void PopUpDialog::dismissDialogIn(int seconds) {
    scheduleOnce(&PopUpDialog::schedulerCallBack, static_cast<float>(seconds));
}

void PopUpDialog::schedulerCallBack() { controller().dialogs().removeMessageDialogWithTimeout(); }

// The downloads of the content before end first; its nodes go with the panel, which the new one replaces.
template <typename Content, typename... Arguments>
void PopUpDialog::show(Arguments&&... arguments) {
    cancelDownloads();
    content_ = create<Content>(static_cast<DialogFrame&>(*this), std::forward<Arguments>(arguments)...);
}

void PopUpDialog::showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                              const std::string& negative) {
    const bool retrying = popUpType_ == POPUP_TYPE::NetworkRetry && !controller().me().isOnline();
    show<ButtonsContent>(std::move(onAnswer), ButtonsContent::Question{positive, negative, retrying});
}

void PopUpDialog::showOneButtonPopup(Answer onPress, const std::string& buttonFrame) {
    show<ButtonsContent>(std::move(onPress), ButtonsContent::Notice{buttonFrame});
}

void PopUpDialog::showLoginPopupButtons(const LoginDetailsStruct* details, bool onlyTells, const std::string& text) {
    show<LoginContent>(details, onlyTells, text);
}

void PopUpDialog::editGuestNameDialog() { show<GuestNameContent>(); }

void PopUpDialog::showPromotionDialog(const std::string& pictureUrl, const std::string& link) {
    show<PromotionContent>(pictureUrl, link);
}

void PopUpDialog::joinPartyDialog() { show<JoinPartyContent>(); }

void PopUpDialog::partyInfoDialog() { show<PartyInfoContent>(); }

// The card shows whichever player comes next.
void PopUpDialog::showProfileInfo(const std::string&) { show<ProfileContent>(); }

void PopUpDialog::getEnergyByInvite() { show<EnergyInviteContent>(); }

void PopUpDialog::refreshPlayerAvatar() {
    if (auto* guest = as<GuestNameContent>(content_)) guest->refreshPlayerAvatar();
}

void PopUpDialog::enableNearbySearch(bool enabled) {
    if (auto* party = as<JoinPartyContent>(content_)) party->enableNearbySearch(enabled);
}

void PopUpDialog::setNearbyCheckBox(bool ticked) {
    if (auto* party = as<PartyInfoContent>(content_)) party->setNearbyCheckBox(ticked);
}

void PopUpDialog::updateProfileInfo(const YarvelPlayerStruct& player) {
    if (auto* profile = as<ProfileContent>(content_)) profile->updateProfileInfo(player);
}

void PopUpDialog::updateProfileScrollView() {
    if (auto* profile = as<ProfileContent>(content_)) profile->updateProfileScrollView();
}

void PopUpDialog::showOrHideLoadingIcon(bool show) {
    if (auto* invite = as<EnergyInviteContent>(content_)) invite->showOrHideLoadingIcon(show);
}

void PopUpDialog::cancelDownloads() {
    if (content_) content_->cancelDownloads();
}

void PopUpDialog::leave() {
    cancelDownloads();
    Layer::leave();
}

void PopUpDialog::removeDialogWithAnimation() {
    const float seconds = content_ ? content_->closing() : 0;
    if (seconds == 0) return removeDialog();
    dimLayer_->stopActions();
    dimLayer_->run(fadeOut(seconds));
    scheduleOnce(&PopUpDialog::removeDialog, seconds);
}

void PopUpDialog::removeDialog() {
    quobi::Log::getInstance()->writeLog(quobi::Log::Error, "PopUpDialog", "SETTING NULL ON REMOVE DIALOG");
    const Ref<PopUpDialog> kept = this;
    removeFromParent();
    dimLayer_->removeFromParent();
}

void PopUpDialog::acceptTouchesOnPopUp() {
    swallowTouches(*dimLayer_)->began = [this](Touch& touch) {
        touch.stop();
        logTouchOn(*background_, touch);
        if (!background_->covers(touch.location())) touchedOutside();
        return true;
    };
}

void PopUpDialog::touchedOutside() {
    if (!closersOf(slot_).touchOutside) return;
    const Ref<PopUpDialog> kept = this;
    if (!content_ || content_->touchedOutside()) dismiss();
}

void PopUpDialog::dismiss() { controller().dialogs().dismissDialog(slot_); }

void PopUpDialog::showCancelButton() {
    if (cancelButton_) return;
    cancelButton_ = makeButton("cross_btn.png", [this] { dismiss(); });
    const Vec2 inset = popUpType_ == POPUP_TYPE::Login ? Vec2{cancelButton_->width() / 2 + 5, 10} : Vec2{};
    putButton(*background_, cancelButton_, background_->at(1, 1) - inset, kCancelZ);
}
