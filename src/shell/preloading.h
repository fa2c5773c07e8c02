#pragma once

// What a first scene does for all that come after it.

// Tells the controller how the network is now, which starts the first login, and of every change from now on.
void watchNetwork();

// Those with the splash's own pictures, and then all others.
void loadFirstSheets();
void loadGameSheets();

void preloadSounds();
