#pragma once

#include <webkit2/webkit2.h>

#include <functional>
#include <string>

// Text that the game sends goes into the page's field, as an input method would put it there.
namespace engine {

// Hears when a field takes text, and when none does any more.
WebKitInputMethodContext* newTyping(std::function<void(bool begins)> heard);

}  // namespace engine
