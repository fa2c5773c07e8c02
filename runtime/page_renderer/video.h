#pragma once

#include <webkit2/webkit2.h>

// The video player's own page, and the one file that it can read. The game gives a view that file when it opens it; in
// all other views both addresses lead nowhere.
namespace engine {

void serveVideos(WebKitWebContext* context);
void giveVideo(WebKitWebView* view, int file);

}  // namespace engine
