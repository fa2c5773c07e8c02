#pragma once

#include <jni.h>

// The Java VM that has loaded this library.
namespace engine {

void setJavaVm(JavaVM* vm);

// Returns the JNI environment of the calling thread, or null if there is no VM or the thread is not attached to it. The
// game never attaches a thread itself.
JNIEnv* javaEnvironment();

// Clears the pending Java exception. Returns false if there was none.
bool catchJavaException(JNIEnv* env);

}  // namespace engine
