/*
 * Builds an edit box with its icon, taking the box's height from the icon so that the two match.
 */
#include "dialogs/contents/text_field.h"

#include "widgets/kit.h"

using namespace engine;

Ref<EditBox> putTextField(Node& parent, const TextFieldStyle& style, Vec2 position) {
    constexpr float kFontSize = 24;
    constexpr float kOverlap = 2;

    const auto icon = makeSprite(style.iconFrameName);
    auto box = create<EditBox>(Size{style.boxWidth, icon->height()}, makeNineSlice(style.boxFrameName));
    box->setFont(fonts::kMedium, kFontSize);
    box->setTextColor(palette::kTypedText);
    box->setPlaceholder(style.placeholderText);
    box->setPlaceholderFont(fonts::kMedium, kFontSize);
    box->setPlaceholderColor(style.placeholderColor);
    box->setMaxLength(style.maxLength);
    box->setReturnKey(EditBox::ReturnKey::Send);
    box->setInitialCapitals(true);
    // With an icon 40 wide and a box 200 wide, the box moves right by 20 and spans -80 to 120
    // around `position`; the icon spans -118 to -78.
    put(parent, box, position + Vec2{icon->width() / 2, 0});
    putBeside(*box, icon, Side::Left, -kOverlap);
    return box;
}
