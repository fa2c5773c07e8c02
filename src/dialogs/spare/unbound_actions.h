#pragma once

#include <string>

#include "engine/pictures/sprite.h"

// What the dialogs and the inbox can do that nothing asks of them at present. Main thread only.
namespace dialogs {

// Blurs a captured screen into a file, to lie behind a dialog.
void afterCaptured(const engine::Texture& screen);
// Under the inbox's title; the game's own site for an empty address.
void showWebView(const std::string& url);

}  // namespace dialogs
