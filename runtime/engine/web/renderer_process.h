#pragma once

#include <span>

// Starts the program "page_renderer", which runs the web pages of all views. Opening a page starts the program if it is
// not running. It continues for half a minute after the last page was closed, so that the next page opens faster. It
// also ends when the game ends, even if the game crashes. Main thread only.
namespace engine {

// Opens a page in the renderer. `descriptors` contains the connection of the page, the file for its picture and, for
// the video player, the video (see page_protocol.h). The caller must still close them. If the renderer cannot be
// started, the connection closes as soon as the caller has closed them.
void openPageInRenderer(std::span<const int> descriptors);

// Starts the renderer before the first page is needed. A page that is opened within the next half minute then opens
// faster. If no page is opened in this time, the renderer ends. Has no effect if the renderer was started before, even
// if it has ended since then.
void startPageRenderer();

// Tells the renderer whether the player can see the pages. While the game is in the background, their videos pause and
// the pages are muted.
void setPagesVisible(bool areVisible);

}  // namespace engine
