#include "dialogs/contents/text_field.h"

#include "widgets/kit.h"

using namespace engine;

Ref<EditBox> putTextField(Node& parent, const TextFieldLook& look, Vec2 position) {
    constexpr float kFontSize = 24;
    constexpr float kOverlap = 2;

    const auto mark = makeSprite(look.mark);
    auto box = create<EditBox>(Size{look.width, mark->height()}, makeNineSlice(look.box));
    box->setFont(fonts::kMedium, kFontSize);
    box->setTextColor(palette::kTypedText);
    box->setPlaceholder(look.placeholder);
    box->setPlaceholderFont(fonts::kMedium, kFontSize);
    box->setPlaceholderColor(look.placeholderColor);
    box->setMaxLength(look.maxLength);
    box->setReturnKey(EditBox::ReturnKey::Send);
    box->setInitialCapitals(true);
    put(parent, box, position + Vec2{mark->width() / 2, 0});
    putBeside(*box, mark, Side::Left, -kOverlap);
    return box;
}
