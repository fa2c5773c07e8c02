#pragma once

#include <webkit2/webkit2.h>

#include <functional>
#include <string>

// Enters text from the game into the focused field of a page, as an input method does.
namespace engine {

// Calls `onFocusChanged` with true when a text field receives the focus, and with false when it loses the focus.
WebKitInputMethodContext* createInputMethodContext(std::function<void(bool hasFocus)> onFocusChanged);

}  // namespace engine
