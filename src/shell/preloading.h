#pragma once

// Functions that the first scene calls to prepare the game.

// Reports to the controller whether the network is available, now and after every change. The first report starts the
// first login.
void watchNetwork();

// The first function loads the sprite sheets for the splash screen. The second one loads all others.
void loadFirstSheets();
void loadGameSheets();

void preloadSounds();
