/*
 * Collects the names of missing files in a list shared by all threads, without duplicates and in
 * the order of their first report. After clearMissingFiles(), a name is logged again when it is
 * next reported.
 */
#include "engine/device/missing_files.h"

#include <algorithm>
#include <mutex>

#include "engine/device/device_log.h"

namespace engine {
namespace {

std::mutex mutex;
std::vector<std::string> missing;

}  // namespace

void reportMissingFile(std::string_view name) {
    {
        const std::lock_guard lock(mutex);
        if (std::find(missing.begin(), missing.end(), name) != missing.end()) return;
        missing.emplace_back(name);
    }
    // Logs after the mutex is released, so that other threads do not wait for the log.
    writeDeviceLog(LogPriority::Error, "engine", "missing file: " + std::string(name));
}

std::vector<std::string> missingFiles() {
    const std::lock_guard lock(mutex);
    return missing;
}

void clearMissingFiles() {
    const std::lock_guard lock(mutex);
    missing.clear();
}

}  // namespace engine
