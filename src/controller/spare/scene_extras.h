#pragma once

#include <string>

class YarvelPageView;

namespace roles {

class CurrentScreen;

// Of the play scene: 0 and null when it does not run.
int getCurrentMenuOfGamePlay();
YarvelPageView* getYarvelPageViewInstance();

// Tells the scene that is registered.
void settingsStatusChangedFor(const CurrentScreen& screen, const std::string& row);

}  // namespace roles
