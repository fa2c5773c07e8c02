#pragma once

// Functions that the first scene calls to prepare the game.

// Reports to the controller whether the network is available, now and after every change. The first login starts when
// the network is available.
void startReportingNetworkState();

// `loadGameSpriteSheets` loads the sprite sheets that the splash screen does not need.
void loadSplashSpriteSheets();
void loadGameSpriteSheets();

void preloadSounds();
