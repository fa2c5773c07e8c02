#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// A message, and the buttons under it. A press only tells the answer: whoever asked removes the dialog.
class MessagePopUp : public PopUpDialogOf<MessageDialog> {
public:
    explicit MessagePopUp(DialogSlot slot) : PopUpDialogOf(slot) {}

    void setMessage(POPUP_TYPE type, const std::string& text) override;
    POPUP_TYPE getPopUpType() const override { return popUpType_; }
    void setMessageLabel(const std::string& text) override;

    // Once, after the message; without a caption there is no negative button.
    void showPositiveNegativeButtons(Answer onAnswer, const std::string& positive,
                                     const std::string& negative) override;
    // The frame is a picture with its own caption; empty for "OK".
    void showOneButtonPopup(Answer onPress, const std::string& buttonFrame) override;

private:
    void addRetryingLine(engine::MenuItem& inPlaceOf);
    void closePanelOver(const engine::MenuItem& button);

    POPUP_TYPE popUpType_ = POPUP_TYPE::Message;
    engine::Ref<QuobiLabel> messageLabel_;
};
