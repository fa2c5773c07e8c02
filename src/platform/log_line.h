#pragma once

#include "platform/log.h"

namespace quobi {

// A text without values, on the level that reaches the day's file.
inline void logLine(const char* tag, const char* text) { Log::getInstance()->writeLog(Log::Error, tag, "%s", text); }

}  // namespace quobi
