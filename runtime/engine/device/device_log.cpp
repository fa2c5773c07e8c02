/*
 * Prints log lines to standard error, or collects them in memory while a LogRecorder exists. Debug
 * lines are formatted first and then take the same path through writeDeviceLog(), whose mutex
 * guards the recording and keeps lines of different threads apart.
 */
#include "engine/device/device_log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <optional>

namespace engine {
namespace {

constexpr std::size_t kMaxTextLength = 65535;

struct Recording {
    std::mutex mutex;
    // Has a value only while a recorder exists; an empty list therefore already means recording.
    std::optional<std::vector<LogLine>> lines;
};

Recording& recording() {
    static auto* recording = new Recording;
    return *recording;
}

char priorityLetter(LogPriority priority) {
    // The letters follow the order of the enum: Warning gives 5 - 3 = 2, hence 'W'.
    return "DIWE"[static_cast<int>(priority) - static_cast<int>(LogPriority::Debug)];
}

}  // namespace

void writeDeviceLog(LogPriority priority, std::string_view tag, std::string_view text) {
    text = text.substr(0, kMaxTextLength);
    const std::lock_guard lock(recording().mutex);
    if (recording().lines) {
        recording().lines->push_back({priority, std::string(tag), std::string(text)});
        return;
    }
    const char* ending = text.ends_with('\n') ? "" : "\n";
    std::fprintf(stderr, "%c %.*s: %.*s%s", priorityLetter(priority), static_cast<int>(tag.size()), tag.data(),
                 static_cast<int>(text.size()), text.data(), ending);
}

void writeDebugLog(const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    std::va_list measured;
    // Measuring uses up an argument list, so it gets a copy and the original remains for the
    // formatting below.
    va_copy(measured, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    std::string text(length > 0 ? length : 0, '\0');
    // The size includes the terminating null: for "hello", 6 bytes are allowed, and the last one
    // falls on the string's own terminator.
    std::vsnprintf(text.data(), text.size() + 1, format, arguments);
    va_end(arguments);
    writeDeviceLog(LogPriority::Debug, "debug", text);
}

LogRecorder::LogRecorder() {
    const std::lock_guard lock(recording().mutex);
    recording().lines.emplace();
}

LogRecorder::~LogRecorder() {
    const std::lock_guard lock(recording().mutex);
    recording().lines.reset();
}

std::vector<LogLine> LogRecorder::lines() const {
    const std::lock_guard lock(recording().mutex);
    return recording().lines.value_or(std::vector<LogLine>{});
}

bool LogRecorder::contains(std::string_view text) const {
    // Searches a copy, so the lock is not held during the search.
    const auto kept = lines();
    return std::any_of(kept.begin(), kept.end(),
                       [&](const LogLine& line) { return line.text.find(text) != std::string::npos; });
}

}  // namespace engine
