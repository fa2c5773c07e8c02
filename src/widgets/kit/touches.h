#pragma once

#include <functional>

#include "engine/widgets/menu.h"

// The ways in which screens hear touches and keys. Each listener ends with its node.
//
//     auto menu = put(*this, create<Menu>(play, party));
//     acceptTouchesOnMenu(*menu);
//     onBackKey(*this, [this] { askToQuit(); });

// Absolute: an item that has been touched once rests at `resting`, whatever its scale was.
struct PressScales {
    float resting = 1;
    float pressed = 0.95f;
    float moved = pressed;  // while the finger moves on it
};

// Replaces the menu's own handling. The first item under the finger shrinks, and is activated in the frame after the
// finger is lifted over it, if it is still on the stage then.
void acceptTouchesOnMenu(engine::Menu& menu, PressScales scales = {});
void acceptTouchesOnMenu(engine::Menu& menu, std::function<PressScales(const engine::MenuItem&)> scalesOf);

// No touch reaches what lies behind the node while it is shown; its children still hear theirs.
engine::Ref<engine::TouchListener> swallowTouches(engine::Node& node);

// Kept: what lies behind the node hears no key at all.
enum class Keys { PassedOn, Kept };
engine::Ref<engine::KeyListener> onBackKey(engine::Node& node, std::function<void()> handler,
                                           Keys keys = Keys::PassedOn);
void swallowKeys(engine::Node& node);
