#include "engine/core/main_thread.h"
#include "engine/device/data_folder.h"
#include "engine/device/device_log.h"
#include "engine/scene/application.h"
#include "engine/scene/director.h"
#include "java/java_values.h"

// What the Java program and its stand-ins reach the engine by.

using namespace engine;

extern "C" {

JNIEXPORT void JNICALL Java_engine_desktop_Engine_run(JNIEnv*, jclass) {
    if (Application* game = Application::instance()) {
        game->run();
    } else {
        writeDeviceLog(LogPriority::Error, "Java", "The library holds no game to run");
    }
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_end(JNIEnv*, jclass) {
    performOnMainThread([] { director().end(); });
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_copyToClipboard(JNIEnv* env, jclass, jstring text) {
    performOnMainThread([text = toText(env, text)] {
        if (View* view = director().view()) view->copyToClipboard(text);
    });
}

JNIEXPORT jstring JNICALL Java_engine_desktop_Engine_dataFolder(JNIEnv* env, jclass) {
    return toJava(env, dataFolder());
}

JNIEXPORT void JNICALL Java_engine_desktop_Engine_log(JNIEnv* env, jclass, jstring line) {
    writeDeviceLog(LogPriority::Warning, "Java", toText(env, line));
}

}  // extern "C"
