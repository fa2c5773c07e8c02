#pragma once

#include "engine/device/settings.h"
#include "platform/log.h"
#include "platform/settings_keys.h"

// Saves the flag that tells the next launch whether this run crashed or ended cleanly. Writes the settings file at
// once, because the program may end before the next frame.
inline void saveCleanExitFlag(bool isCleanExit, const char* logLine) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "track crash", "%s", logLine);
    engine::settings().setBool(keys::kCleanExit, isCleanExit);
    engine::settings().flush();
}
