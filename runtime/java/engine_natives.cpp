/*
 * Turns calls from Java into engine calls, with nearly every body wrapped in catchAndLogExceptions
 * so that C++ exceptions do not reach Java. Work on the director, the view, links and videos goes
 * through performOnMainThread, and its strings are converted before they are handed over. Running
 * and closing the game, reading files, finding the data folder and logging happen directly on the
 * calling thread.
 */
#include <charconv>
#include <cstdlib>
#include <iterator>

#include "engine/core/main_thread.h"
#include "engine/device/data_folder.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/links.h"
#include "engine/scene/application.h"
#include "engine/scene/director.h"
#include "engine/web/renderer_process.h"
#include "engine/web/video_player.h"
#include "java/entry_point.h"
#include "java/java_values.h"
#include "java/native_guard.h"
#include "java/plugin_results.h"

// The native methods of engine.desktop.Engine, through which Java calls the engine.

using namespace engine;

namespace {

// The decimal separator is a point in every locale.
std::string formatWithOneDecimal(float number) {
    // The largest float has 39 digits before the point. With a sign, the point and one decimal
    // this makes 42 characters.
    char text[48];  // long enough for every float
    const auto [end, error] = std::to_chars(text, std::end(text), number, std::chars_format::fixed, 1);
    // to_chars writes no terminating zero, so the end of the text comes from its result. For
    // example, 12.34 gives "12.3".
    return std::string(text, end);
}

}  // namespace

extern "C" {

JNIEXPORT jboolean JNICALL Java_engine_desktop_Engine_run(JNIEnv*, jclass) {
    // Returns only when the game has ended, so the calling Java thread is occupied for the whole
    // game.
    return catchAndLogExceptions([&] { return runGame(); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_close(JNIEnv*, jclass) {
    catchAndLogExceptions([&] { Application::close(); });
}

// Ends the process at once with a failure code. No destructors of static objects and no exit
// handlers run, so this also works when an orderly end is no longer possible.
JNIEXPORT void JNICALL Java_engine_desktop_Engine_abandon(JNIEnv*, jclass) { std::_Exit(EXIT_FAILURE); }

JNIEXPORT void JNICALL Java_engine_desktop_Engine_end(JNIEnv*, jclass) {
    catchAndLogExceptions([&] { performOnMainThread([] { director().closeApplication(); }); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_copyToClipboard(JNIEnv* env, jclass, jstring text) {
    catchAndLogExceptions([&] {
        // The capture converts the text now, on the calling thread. The function may run after
        // this method has returned, when the jstring is no longer valid.
        performOnMainThread([text = toText(env, text)] {
            // Without a view there is no clipboard to write to, and the text is dropped.
            if (View* view = director().view()) view->copyToClipboard(text);
        });
    });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_openLink(JNIEnv* env, jclass, jstring address) {
    catchAndLogExceptions([&] { performOnMainThread([address = toText(env, address)] { openLink(address); }); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_prepareVideo(JNIEnv*, jclass) {
    catchAndLogExceptions([&] { performOnMainThread([] { startPageRenderer(); }); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_playVideo(JNIEnv* env, jclass, jstring plugin, jstring path) {
    catchAndLogExceptions([&] {
        performOnMainThread([plugin = toText(env, plugin), path = toText(env, path)] {
            // The callback keeps the plug-in's class name rather than the plug-in, and looks it up
            // when the video ends. If none is found by then, the result is dropped. Java receives
            // the number as text, such as "12.3", or an empty text if there is no number.
            VideoPlayer::play(path, [plugin](std::optional<float> watched) {
                const Ref<Plugin> player = findPluginByClass(plugin);
                if (player) player->call("videoEnded", watched ? formatWithOneDecimal(*watched) : "");
            });
        });
    });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_stopVideo(JNIEnv*, jclass) {
    catchAndLogExceptions([&] { performOnMainThread([] { VideoPlayer::stop(); }); });
}

JNIEXPORT jstring JNICALL Java_engine_desktop_Engine_readShippedFile(JNIEnv* env, jclass, jstring name) {
    // The content is converted to a Java string, so this method is meant for text and not for
    // binary data.
    return catchAndLogExceptions([&] { return toJava(env, readFile(toText(env, name))); });
}

JNIEXPORT jstring JNICALL Java_engine_desktop_Engine_dataFolder(JNIEnv* env, jclass) {
    return catchAndLogExceptions([&] { return toJava(env, dataFolder()); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_log(JNIEnv* env, jclass, jstring line) {
    catchAndLogExceptions([&] { writeDeviceLog(LogPriority::Warning, "Java", toText(env, line)); });
}

}  // extern "C"
