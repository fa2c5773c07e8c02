#pragma once

#include <span>

// Starts the program "page_renderer", which runs the web pages of all views. It starts when the first page is opened,
// and continues for half a minute after the last page was closed, so that the next page opens faster. It also ends when
// the game ends, even if the game crashes. Main thread only.
namespace engine {

// Opens a page in the renderer. `descriptors` contains the connection of the page, the file for its picture and, for
// the video player, the video (see page_protocol.h). The caller must still close them. If the renderer cannot be
// started, the connection closes immediately.
void openPageInRenderer(std::span<const int> descriptors);

// Starts the renderer before the first page is needed, so that this page opens faster.
void startPageRenderer();

// Tells the renderer whether the player can see the pages. Their videos and sounds pause while the phone is in the
// background.
void setPagesVisible(bool areVisible);

}  // namespace engine
