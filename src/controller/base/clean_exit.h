#pragma once

#include "engine/device/settings.h"
#include "platform/log.h"
#include "platform/settings_keys.h"

// Sets the marker by which the next launch tells a crash from a clean end, and saves it: no further frame may come.
inline void noteLeftCleanly(bool cleanly, const char* logLine) {
    quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "track crash", "%s", logLine);
    engine::settings().setBool(keys::kLeftCleanly, cleanly);
    engine::settings().flush();
}
