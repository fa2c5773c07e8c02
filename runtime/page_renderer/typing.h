#pragma once

#include <webkit2/webkit2.h>

#include <functional>
#include <string>

// The input method through which the game enters text into the focused field of a page.
namespace engine {

// The input method calls `onFocusChanged` with true when a text field receives the focus, and with false when it loses
// the focus.
WebKitInputMethodContext* createInputMethodContext(std::function<void(bool hasFocus)> onFocusChanged);

}  // namespace engine
