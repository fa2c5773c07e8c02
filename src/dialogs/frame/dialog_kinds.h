#pragma once

#include "engine/core/geometry.h"
#include "session/popup_type.h"

// How each kind of dialog looks before a content has its say.
struct DialogKind {
    enum class MessagePlace { Middle, WithButtons, High };

    const char* icon = "toastyarvel.png";
    engine::Vec2 share{0.47f, 0.27f};  // of the screen, for the panel
    MessagePlace messagePlace = MessagePlace::Middle;
    bool spins = false;  // a message comes with the spinner
    int fontSize = 30;
};

// The plain kind for a number that is none.
const DialogKind& kindOf(POPUP_TYPE type);
engine::Size panelSizeOf(POPUP_TYPE type);
inline const char* getFrameNameForType(POPUP_TYPE type) { return kindOf(type).icon; }
