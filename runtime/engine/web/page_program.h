#pragma once

#include <span>

// The program "page_renderer", which hosts the pages of all views. It starts with the first page, stays warm for the
// next one, and ends half a minute after the last, or with the game, however that ends. Main thread only.
namespace engine {

// Hands it a page's line, the file for its picture, and a video if it plays one (page_talk.h). They remain the caller's
// own. When there is no program to be had, the line closes at once.
void openInPageProgram(std::span<const int> files);

// Ahead of the first page, if the player must not wait for that one.
void startPageProgram();

// The pages' films and sounds wait while the phone is put away.
void setPagesSeen(bool seen);

}  // namespace engine
