#pragma once

#include <exception>
#include <source_location>
#include <string>

#include "engine/device/device_log.h"

namespace engine {

// Runs the body of a native method that Java calls. An exception must not leave this method, because it would end the
// program. So the exception is logged, and Java receives false, 0 or null.
template <class Body>
auto catchAndLogExceptions(Body body, std::source_location caller = std::source_location::current()) noexcept
    -> decltype(body()) {
    const auto logFailure = [&caller](const char* message) {
        writeDeviceLog(LogPriority::Error, "Java", std::string(caller.function_name()) + " has failed: " + message);
    };
    try {
        return body();
    } catch (const std::exception& failure) {
        logFailure(failure.what());
    } catch (...) {
        logFailure("unknown exception");
    }
    return decltype(body())();
}

}  // namespace engine
