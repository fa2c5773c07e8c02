/*
 * Passes the result of a sign-in action from the Java thread to the listener on the main thread.
 */
#include "java/sign_in_plugin.h"

#include "java/native_guard.h"
#include "java/plugin_results.h"

using namespace engine;

extern "C" JNIEXPORT void JNICALL Java_engine_plugin_UserWrapper_nativeOnActionResult(JNIEnv* env, jclass,
                                                                                      jstring plugin, jint code,
                                                                                      jstring message) {
    catchAndLogExceptions([&] {
        postResultToPlugin<SignInPlugin>({SignInPlugin::kTag, "nativeOnActionResult"}, toText(env, plugin),
                                         [code, message = toText(env, message)](SignInPlugin& user) {
                                             // The listener also expects the plug-in itself, which
                                             // postResultToListener() would not hand over. So this
                                             // posts to the plug-in and does the check for a
                                             // missing listener here.
                                             if (user.listener())
                                                 user.listener()->onActionResult(&user, code, message.c_str());
                                         });
    });
}
