#pragma once

#include <string>
#include <string_view>
#include <vector>

// The system log of the device. On Linux it is standard error. Callable from every thread.
namespace engine {

enum class LogPriority { Debug = 3, Info = 4, Warning = 5, Error = 6 };

// Truncates the text to 65,535 bytes.
void writeDeviceLog(LogPriority priority, std::string_view tag, std::string_view text);

// Writes a formatted line with debug priority. Pass external text only as an argument, never as the format.
[[gnu::format(printf, 1, 2)]] void writeDebugLog(const char* format, ...);

struct LogLine {
    LogPriority priority;
    std::string tag;
    std::string text;
};

// For tests: records the log lines instead of printing them, as long as the recorder exists. Only one may exist at a
// time.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    std::vector<LogLine> lines() const;
    bool contains(std::string_view text) const;
};

}  // namespace engine
