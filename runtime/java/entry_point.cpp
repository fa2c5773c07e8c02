#include "java/entry_point.h"

#include "java/java_vm.h"

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    if (startGame) startGame();
    engine::setJavaVm(vm);
    return JNI_VERSION_1_6;
}
