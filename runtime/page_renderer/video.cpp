/*
 * Answers requests for the video scheme from a file descriptor that is attached to the requesting
 * view. A view first loads the player page, whose script then fetches the file through the same
 * handler. The scheme must be registered on the web context for this, and the descriptor must be
 * attached to the view before its requests arrive.
 */
#include "video.h"

#include <gio/gunixinputstream.h>
#include <unistd.h>

#include <string>

#include "engine/web/page_protocol.h"

namespace engine {
namespace {

constexpr char kVideoDescriptorKey[] = "video";

// The page reports the state of the video by navigating to a URL. It loads the video by script, because the browser
// engine plays no video directly from a URL with a custom scheme.
constexpr char kVideoPlayerPage[] = R"(<!DOCTYPE html>
<style>
html, body { height: 100%; margin: 0; background: #000; }
/* hidden until it plays, because the first picture would have the wrong shape */
video { width: 100%; height: 100%; visibility: hidden; }
a { position: fixed; top: 16px; right: 16px; width: 40px; border-radius: 20px; background: #214444; color: #fff;
    font: bold 22px/40px sans-serif; text-align: center; text-decoration: none; }
</style>
<video></video>
<a href="video:closed">&#10005;</a>
<script>
const video = document.querySelector("video");
video.muted = location.hash === "#silent";
const reportState = state => location.href = "video:" + state;
video.addEventListener("playing", () => {
    video.style.visibility = "visible";
    reportState("began");
}, { once: true });
video.onended = () => reportState("ended");
video.onerror = () => reportState("failed");
fetch("video:file").then(file => file.blob()).then(file => {
    video.src = URL.createObjectURL(file);
    // A phone that goes to the background interrupts play(). That is not a failure.
    video.play();
}).catch(() => reportState("failed"));
</script>
)";

void onVideoRequest(WebKitURISchemeRequest* request, gpointer) {
    WebKitWebView* view = webkit_uri_scheme_request_get_web_view(request);
    // A request without a view, and a view without an attached descriptor, both give 0 and end in
    // the error below. Descriptor 0 therefore cannot stand for a video.
    const int file = view ? GPOINTER_TO_INT(g_object_get_data(G_OBJECT(view), kVideoDescriptorKey)) : 0;
    if (file == 0) {
        g_autoptr(GError) error = g_error_new_literal(G_IO_ERROR, G_IO_ERROR_NOT_FOUND, "no video");
        return webkit_uri_scheme_request_finish_error(request, error);
    }
    // Start at the beginning, because a page that has crashed may have read a part of the file.
    lseek(file, 0, SEEK_SET);
    // Only the exact file URL yields the video. Other URLs of the scheme yield the player page.
    const bool isFile = webkit_uri_scheme_request_get_uri(request) == std::string(kVideoScheme) + ":file";
    // The stream closes its duplicate when it is done, so the descriptor of the view stays open
    // for a later request. The page is sent without its terminating zero.
    g_autoptr(GInputStream) stream =
        isFile ? g_unix_input_stream_new(dup(file), true)
               : g_memory_input_stream_new_from_data(kVideoPlayerPage, sizeof kVideoPlayerPage - 1, nullptr);
    // The length -1 tells WebKit that the size is unknown.
    webkit_uri_scheme_request_finish(request, stream, -1, isFile ? "application/octet-stream" : "text/html");
}

}  // namespace

void registerVideoScheme(WebKitWebContext* context) {
    webkit_web_context_register_uri_scheme(context, kVideoScheme, onVideoRequest, nullptr, nullptr);
    // Lets the script of the player page fetch the file by its URL.
    webkit_security_manager_register_uri_scheme_as_cors_enabled(webkit_web_context_get_security_manager(context),
                                                                kVideoScheme);
}

// The view takes ownership of the descriptor, and closes it when another one replaces it or when
// the view is destroyed.
void setVideoFile(WebKitWebView* view, int descriptor) {
    g_object_set_data_full(G_OBJECT(view), kVideoDescriptorKey, GINT_TO_POINTER(descriptor),
                           [](gpointer descriptor) { close(GPOINTER_TO_INT(descriptor)); });
}

}  // namespace engine
