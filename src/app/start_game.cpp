#include "app/screens.h"
#include "controller/game_controller.h"
#include "engine/device/device_log.h"
#include "java/entry_point.h"

// The controller is never taken down: the process ends with it, when Java may be gone already.
void startGame() {
    engine::writeDeviceLog(engine::LogPriority::Debug, "main", "startGame");
    [[maybe_unused]] static const auto* const game = new GameController(gameScreens());
}
