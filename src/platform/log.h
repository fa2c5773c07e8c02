#pragma once

#include <atomic>
#include <cstdarg>
#include <cstdint>
#include <mutex>
#include <string>

namespace quobi {

// Writes lines to the device's log. Errors are also written to the daily log file in the writable folder. Can be called
// on any thread.
//
//     quobi::Log::getInstance()->writeLog(quobi::Log::Debug, "Lobby", "joined table %s", table.c_str());
class Log {
public:
    using LOGLEVEL = std::uint32_t;
    // Each log level is a bit of the log mask. By default, only Error is enabled. Lines of this level are also written
    // to the log file. So important lines use this level even if they report no error.
    enum : LOGLEVEL {
        Error = 1,
        Warning = 2,
        Debug = 4,
        Info = 8,
        Notice = 16,      // appears as Info in the device's log
        DeviceOnly = 32,  // debug lines that are never written to the log file
    };

    static Log* getInstance();
    static void Destruct();  // restores the default settings

    // The compiler checks the format string. Pass external text only as a value for "%s". If `format` is "\t", then
    // `tag` is the format string, and the line has the default tag. The compiler does not check `tag`, so it must be a
    // literal.
    [[gnu::format(printf, 4, 5)]] void writeLog(LOGLEVEL level, const char* tag, const char* format, ...);
    void WriteLog(LOGLEVEL level, const char* tag, const std::string& format, std::va_list arguments);
    void writeToFile(const std::string& line);

    std::string getLogFileName() const;  // full path
    static std::string getTimeStamp();   // local time, such as "2024-03-05 17:08:09"

private:
    Log() = default;

    std::atomic<std::uint32_t> logMask_ = Error;
    std::atomic<bool> isFileLogEnabled_ = false;
    mutable std::mutex mutex_;  // guards logFileName_
    std::string logFileName_;

public:  // The rest of this class is unused so far, but kept for later features.
    // Enables or disables the log file for the levels other than Error and DeviceOnly, and the log file of the Java
    // side. With an empty name, a new log file begins each day.
    void setFileWrite(bool enable, const std::string& fileName);
    void setLogMask(std::uint32_t mask) { logMask_ = mask; }
    std::uint32_t getLogMask() const { return logMask_; }
};

}  // namespace quobi

// Enables or disables the log file of the Java side only.
extern "C" void setFileWriteJNI(bool enable);
