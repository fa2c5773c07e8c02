#pragma once

#include <string>

#include "dialogs/pop_up_dialog.h"

// Shows a downloaded picture. Tapping the picture opens its link, if it has one. The panel is empty until the picture
// has been downloaded.
class PromotionPopUp : public PopUpDialogOf<PromotionDialog> {
public:
    PromotionPopUp() : PopUpDialogOf(DialogSlot::Promotions) {}

    void showPromotionDialog(const std::string& pictureUrl, const std::string& link) override;

private:
    void showPicture(engine::Ref<engine::Texture> texture, const std::string& link);
};
