/*
 * Creates the application object, a GameController that receives its screen makers from
 * makeScreenFactory and belongs to the caller.
 */
#include "app/screens.h"
#include "controller/game_controller.h"
#include "engine/device/device_log.h"
#include "java/entry_point.h"

std::unique_ptr<engine::Application> startGame() {
    engine::writeDeviceLog(engine::LogPriority::Debug, "main", "startGame");
    return std::make_unique<GameController>(makeScreenFactory());
}
