#pragma once

#include "engine/widgets/edit_box.h"

// Describes a text field with an icon to the left of it.
struct TextFieldStyle {
    const char* iconFrameName;
    const char* boxFrameName;
    float boxWidth;
    const char* placeholderText;
    engine::Color placeholderColor;
    int maxLength;
};

// Adds the text field and its icon to `parent`. `position` is the center of both together.
engine::Ref<engine::EditBox> putTextField(engine::Node& parent, const TextFieldStyle& style, engine::Vec2 position);
