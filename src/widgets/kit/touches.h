#pragma once

#include <functional>

#include "engine/widgets/menu.h"

// Functions that add touch and key listeners to nodes. Each listener is removed together with its node.
//
//     auto menu = put(*this, create<Menu>(play, party));
//     acceptTouchesOnMenu(*menu);
//     addBackKeyListener(*this, [this] { askToQuit(); });

// The scales of a menu item during and after a touch. After a touch, the item always has the scale `normal`, even if it
// had another scale before.
struct ButtonScales {
    float normal = 1;
    float pressed = 0.95f;
    float dragged = pressed;  // while the finger moves on the item
};

// Replaces the menu's own touch handling. An item shrinks while a finger presses it. When the finger is lifted over the
// item, the item is activated in the next frame, unless it has left the stage or the scene is about to change.
void acceptTouchesOnMenu(engine::Menu& menu, ButtonScales scales = {});
void acceptTouchesOnMenu(engine::Menu& menu, std::function<ButtonScales(const engine::MenuItem&)> scalesOf);

// While the node is visible, no new touch reaches the nodes behind it. The node's children still receive touches.
engine::Ref<engine::TouchListener> swallowTouches(engine::Node& node);

// `Stop` prevents the nodes behind the listening node from receiving any key.
enum class KeyPropagation { Continue, Stop };
engine::Ref<engine::KeyListener> addBackKeyListener(engine::Node& node, std::function<void()> onBackKey,
                                                    KeyPropagation propagation = KeyPropagation::Continue);
void swallowKeys(engine::Node& node);
