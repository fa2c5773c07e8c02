#pragma once

#include <jni.h>

// The Java VM that loaded this library.
namespace engine {

void setJavaVm(JavaVM* vm);

// What this thread calls Java with; null without a VM and on threads that the VM does not know. Nothing
// here ever makes a thread known to it.
JNIEnv* javaEnvironment();

// Clears what a lookup or a call has thrown; false when nothing was.
bool clearJavaException(JNIEnv* env);

}  // namespace engine
