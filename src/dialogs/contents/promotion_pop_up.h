#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"

// A downloaded picture that leads to a link. Until it has come, the panel is empty.
class PromotionPopUp : public PopUpDialogOf<PromotionDialog> {
public:
    PromotionPopUp() : PopUpDialogOf(DialogSlot::Promotions) {}

    void showPromotionDialog(const std::string& pictureUrl, const std::string& link) override;

private:
    void showPicture(engine::Ref<engine::Texture> texture, const std::string& link);
};
