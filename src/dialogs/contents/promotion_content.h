#pragma once

#include <string>

#include "dialogs/frame/dialog_content.h"

// A downloaded picture that leads to a link. Until it has come, the panel is empty.
class PromotionContent : public DialogContent {
public:
    PromotionContent(DialogFrame& frame, const std::string& pictureUrl, std::string link);

private:
    void showPicture(engine::Ref<engine::Texture> texture);

    engine::Ref<engine::NineSlice> panel_;
    std::string promotionLink_;
};
