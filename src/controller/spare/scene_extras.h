#pragma once

#include <string>

class YarvelPageView;

namespace roles {

class CurrentScreen;

// These return 0 or null if the play scene is not running.
int getCurrentMenuOfGamePlay();
YarvelPageView* getYarvelPageViewInstance();

// Notifies the current scene that a setting has changed.
void settingsStatusChangedFor(const CurrentScreen& screen, const std::string& row);

}  // namespace roles
