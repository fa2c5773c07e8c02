#include "java/entry_point.h"

#include <utility>

#include "engine/device/device_log.h"
#include "java/java_vm.h"
#include "java/native_guard.h"

namespace {

// Owns the game object until runGame takes it. If runGame is never called, the game object is never destroyed. Its
// destructor could call the Java VM, which may no longer exist when the process ends.
std::unique_ptr<engine::Application>& loadedGame() {
    static auto* game = new std::unique_ptr<engine::Application>;
    return *game;
}

}  // namespace

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    return engine::catchAndLogExceptions([&] {
        if (startGame) loadedGame() = startGame();
        engine::setJavaVm(vm);
        return JNI_VERSION_1_6;
    });
}

bool engine::runGame() {
    const auto game = std::exchange(loadedGame(), nullptr);
    if (!game) writeDeviceLog(LogPriority::Error, "Java", "The library holds no game to run");
    return game && game->run();
}
