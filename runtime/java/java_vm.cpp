/*
 * Keeps the VM pointer in an atomic, so that one thread can set it while others look up the JNI
 * environment that belongs to them.
 */
#include "java/java_vm.h"

#include <atomic>

namespace engine {
namespace {

std::atomic<JavaVM*> java_vm;

}  // namespace

void setJavaVm(JavaVM* vm) { java_vm = vm; }

JNIEnv* javaEnvironment() {
    JavaVM* vm = java_vm;
    void* env = nullptr;
    return vm && vm->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

bool catchJavaException(JNIEnv* env) {
    if (!env->ExceptionCheck()) return false;
    env->ExceptionClear();
    return true;
}

}  // namespace engine
