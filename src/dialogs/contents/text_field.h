#pragma once

#include "engine/widgets/edit_box.h"

// A box to type into, with a mark at its left. The two together are centred on `position`.
struct TextFieldLook {
    const char* mark;
    const char* box;
    float width;  // of the box
    const char* placeholder;
    engine::Color placeholderColor;
    int maxLength;
};

engine::Ref<engine::EditBox> putTextField(engine::Node& parent, const TextFieldLook& look, engine::Vec2 position);
