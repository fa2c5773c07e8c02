#pragma once

#include <webkit2/webkit2.h>

// Provides the page of the video player, and the video file that this page can read. The game passes the file when it
// opens the view. In all other views, the URLs of the page and of the file do not work.
namespace engine {

void registerVideoScheme(WebKitWebContext* context);
void setVideoFile(WebKitWebView* view, int descriptor);

}  // namespace engine
