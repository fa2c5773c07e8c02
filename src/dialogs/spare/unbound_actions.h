#pragma once

#include <string>
#include <vector>

#include "engine/pictures/sprite.h"

class FriendSelection;

// Unused functions of the dialogs and of the alerts panel, kept for later features. Main thread only.
namespace dialogs {

// Saves a blurred copy of a screenshot, which can be the background of a dialog.
void afterCaptured(const engine::Texture& screen);
// Opens a web page with the title "ALERTS" in the header. If `url` is empty, opens the game's website.
void showWebView(const std::string& url);
// Returns the ids of the selected friends who have no chat account.
std::vector<std::string> selectedLocalIds(const FriendSelection& selection);

}  // namespace dialogs
