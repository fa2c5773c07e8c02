#pragma once

// Functions that the first scene calls to prepare the game.

// Reports to the controller whether the network is available, now and after every change. The first report starts the
// first login.
void startReportingNetworkState();

// `loadGameSpriteSheets` loads all sprite sheets that the splash screen does not need.
void loadSplashSpriteSheets();
void loadGameSpriteSheets();

void preloadSounds();
