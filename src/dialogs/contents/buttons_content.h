#pragma once

#include <string>

#include "controller/screens/dialog.h"
#include "dialogs/frame/dialog_content.h"
#include "engine/widgets/menu.h"

// The buttons under a message that is already set. A press only tells the answer: whoever asked removes the dialog.
class ButtonsContent : public DialogContent {
public:
    struct Question {
        std::string positive;
        std::string negative;   // empty: no such button
        bool retrying = false;  // the line is down, so there is nothing to agree to
    };
    struct Notice {
        std::string buttonFrame;  // a picture with its own caption; empty for "OK"
    };

    ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Question& question);
    ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback, const Notice& notice);
    ~ButtonsContent() override;

    void forgetCallback() { resultCallback_ = nullptr; }

private:
    ButtonsContent(DialogFrame& frame, Dialog::Answer resultCallback);

    engine::Ref<engine::MenuItem> makeAnswer(const std::string& picture, float width, const std::string& caption,
                                             bool positive);
    void addRetryingLine(engine::Vec2 position);
    void positiveNegativePressed(bool positive);

    Dialog::Answer resultCallback_;
    engine::Ref<engine::Menu> menu_;
};
