#pragma once

#include <exception>
#include <source_location>
#include <string>

#include "engine/device/device_log.h"

namespace engine {

// Runs the body of a native method that Java calls. An exception must not leave this method, because it would end the
// program. So the exception is logged, and Java receives false, 0 or null.
template <class Body>
auto guarded(Body body, std::source_location native = std::source_location::current()) noexcept -> decltype(body()) {
    const auto report = [&native](const char* what) {
        writeDeviceLog(LogPriority::Error, "Java", std::string(native.function_name()) + " has failed: " + what);
    };
    try {
        return body();
    } catch (const std::exception& failure) {
        report(failure.what());
    } catch (...) {
        report("unknown exception");
    }
    return decltype(body())();
}

}  // namespace engine
