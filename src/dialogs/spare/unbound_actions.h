#pragma once

#include <string>
#include <vector>

#include "engine/pictures/sprite.h"

class FriendSelection;

// Spare actions of the dialogs and of the alerts panel that nothing calls. Main thread only.
namespace dialogs {

// Saves a blurred copy of a screenshot, which can be the background of a dialog.
void afterCaptured(const engine::Texture& screen);
// Opens the web page with the title "ALERTS". Opens the game's website if `url` is empty.
void showWebView(const std::string& url);
// Returns the ids of the selected friends who have no chat account.
std::vector<std::string> selectedLocalIds(const FriendSelection& selection);

}  // namespace dialogs
