#pragma once

// The game defines this function; the library calls it while it is being loaded, when there is no window
// yet and calls into Java find nothing.
[[gnu::weak]] void startGame();
