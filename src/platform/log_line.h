#pragma once

#include "platform/log.h"

namespace quobi {

// Writes a text to the log. The level Error ensures that it also appears in the log file.
inline void logLine(const char* tag, const char* text) { Log::getInstance()->writeLog(Log::Error, tag, "%s", text); }

}  // namespace quobi
