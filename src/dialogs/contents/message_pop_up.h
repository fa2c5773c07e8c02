#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"
#include "engine/widgets/menu_item.h"
#include "widgets/kit/quobi_label.h"

// Shows a message, with or without buttons. Pressing a button only calls the handler, which must remove the dialog.
class MessagePopUp : public PopUpDialogOf<MessageDialog> {
public:
    explicit MessagePopUp(DialogSlot slot) : PopUpDialogOf(slot) {}

    void setMessage(POPUP_TYPE type, const std::string& text) override;
    POPUP_TYPE getPopUpType() const override { return popUpType_; }
    void setMessageLabel(const std::string& text) override;

    // Adds the buttons. Call this function once, after setMessage() has created the panel. If `negative` is empty,
    // there is no negative button.
    void showPositiveNegativeButtons(AnswerHandler onAnswer, const std::string& positive,
                                     const std::string& negative) override;
    // Adds a single button. `buttonFrame` is a picture that includes the caption. If it is empty, the caption is "OK".
    void showOneButtonPopup(AnswerHandler onPress, const std::string& buttonFrame) override;

private:
    void showRetryingNotice(engine::MenuItem& replacedButton);
    void placeMessageAbove(const engine::MenuItem& button);

    POPUP_TYPE popUpType_ = POPUP_TYPE::Message;
    engine::Ref<QuobiLabel> messageLabel_;
};
