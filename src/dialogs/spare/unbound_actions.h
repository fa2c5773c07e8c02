#pragma once

#include <string>
#include <vector>

#include "engine/pictures/sprite.h"

class FriendSelection;

// What the dialogs and the inbox can do that nothing asks of them at present. Main thread only.
namespace dialogs {

// Blurs a captured screen into a file, to lie behind a dialog.
void afterCaptured(const engine::Texture& screen);
// Under the inbox's title; the game's own site for an empty address.
void showWebView(const std::string& url);
// Of the selected friends, those without a chat account.
std::vector<std::string> selectedLocalIds(const FriendSelection& selection);

}  // namespace dialogs
