#pragma once

#include "controller/screens/dialog.h"
#include "dialogs/frame/dialog_content.h"
#include "engine/scene/color_layer.h"
#include "engine/widgets/menu_item.h"

// The frame of every modal dialog: it dims the screen, keeps touches from it, and holds a panel with a message or one
// content. The controller makes it, puts it on the main layer and removes it. Main thread only.
class PopUpDialog : public engine::Layer, public Dialog, private DialogFrame {
public:
    PopUpDialog(DialogSlot slot, POPUP_TYPE type);

    void setPopUpType(POPUP_TYPE type) override { popUpType_ = type; }
    POPUP_TYPE getPopUpType() const override { return popUpType_; }
    void setMessage(POPUP_TYPE type, const std::string& text) override;
    void setMessageLabel(const std::string& text) override;
    void dismissDialogIn(int seconds) override;

    // Each of these replaces the content.
    void showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                     const std::string& negative) override;
    void showOneButtonPopup(Answer onPress, const std::string& buttonFrame) override;
    void showLoginPopupButtons(const LoginDetailsStruct* details, bool onlyTells, const std::string& text) override;
    void editGuestNameDialog() override;
    void showPromotionDialog(const std::string& pictureUrl, const std::string& link) override;
    void joinPartyDialog() override;
    void partyInfoDialog() override;
    void showProfileInfo(const std::string& playerId) override;
    void getEnergyByInvite() override;

    // Each of these is for one content, and does nothing under another.
    void refreshPlayerAvatar() override;
    void enableNearbySearch(bool enabled) override;
    void setNearbyCheckBox(bool ticked) override;
    void updateProfileInfo(const YarvelPlayerStruct& player) override;
    void updateProfileScrollView() override;
    void showOrHideLoadingIcon(bool show) override;

    void cancelDownloads() override;
    void removeDialog() override;
    void removeDialogWithAnimation() override;

    void setTag(int tag) override { dimLayer_->setTag(tag); }
    void leave() override;

private:
    engine::NineSlice& getBackground() const override { return *background_; }
    engine::NineSlice& replacePanel(std::string_view picture, engine::Size size) override;
    QuobiLabel& getMessageLabel() override;
    engine::Sprite& icon() const override { return *iconSprite_; }
    void showCancelButton() override;
    void setDepth(int z) override { setZ(z); }

    template <typename Content, typename... Arguments>
    void show(Arguments&&... arguments);
    void createAndShowPopUp();
    void showIconOfMessage();
    engine::Vec2 placeOfMessage() const;
    void resetData();

    void acceptTouchesOnPopUp();
    void touchedOutside();
    void dismiss();
    void schedulerCallBack();

    const DialogSlot slot_;
    POPUP_TYPE popUpType_;
    engine::Ref<engine::ColorLayer> dimLayer_;
    engine::Ref<engine::NineSlice> background_;
    engine::Ref<engine::Sprite> iconSprite_;
    engine::Ref<QuobiLabel> messageLabel_;
    engine::Ref<engine::MenuItem> cancelButton_;
    engine::Ref<DialogContent> content_;
};
