/*
 * Formats log lines and sends them to the device log and, depending on level and settings, to a
 * file in the writable folder. writeLog() passes its arguments to WriteLog(), which formats the
 * line once for both targets. The file is opened anew for each line, under the name that
 * getLogFileName() yields at that moment. The mutex guards this name, not the writing. The Java
 * class QbLog is told about the file setting and can ask for the file name and the time.
 */
#include "platform/log.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <string_view>

#include "engine/device/device_clock.h"
#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "java/java_call.h"
#include "java/java_values.h"
#include "java/native_guard.h"
#include "talk/thread.h"

namespace quobi {
namespace {

constexpr std::size_t kMaxLineLength = 65535;
constexpr char kDefaultTag[] = "\t";

engine::LogPriority toDevicePriority(Log::LOGLEVEL level) {
    switch (level) {
        case Log::Warning:
            return engine::LogPriority::Warning;
        case Log::Debug:
        case Log::DeviceOnly:
            return engine::LogPriority::Debug;
        case Log::Info:
        case Log::Notice:
            return engine::LogPriority::Info;
        default:
            return engine::LogPriority::Error;
    }
}

void logThreadMessage(int level, const char* tag, const char* text) {
    // The text is passed as an argument, not as the format, because it may contain percent signs.
    Log::getInstance()->writeLog(level, tag, "%s", text);
}

// Logs the exceptions that are thrown by message handlers. The hook is set when the library is loaded, before the game
// starts its threads.
[[maybe_unused]] const bool kIsLogHookSet = (talk_base::Thread::SetExceptionLogHook(logThreadMessage), true);

}  // namespace

// Never destroyed, because other threads may write to the log until the process ends.
Log* Log::getInstance() {
    static auto* log = new Log;
    return log;
}

// The log stays usable afterwards: errors are still written, and go to the daily file because the
// file name is now empty.
void Log::Destruct() {
    Log& log = *getInstance();
    log.logMask_ = Error;
    log.isFileLogEnabled_ = false;
    const std::lock_guard lock(log.mutex_);
    log.logFileName_.clear();
}

void Log::writeLog(LOGLEVEL level, const char* tag, const char* format, ...) {
    // The null check must come before the call of WriteLog(), which turns the format into a
    // std::string.
    if (!format || !(logMask_ & level)) return;
    std::va_list arguments;
    va_start(arguments, format);
    WriteLog(level, tag, format, arguments);
    va_end(arguments);
}

void Log::WriteLog(LOGLEVEL level, const char* tag, const std::string& format, std::va_list arguments) {
    if (!(logMask_ & level)) return;
    // If the format is just a tab, the tag takes its place: the tag "count %d" with the argument 5
    // gives the line "count 5", logged under kDefaultTag.
    const bool tagIsFormat = format == "\t";
    std::array<char, kMaxLineLength + 1> buffer;
    const int neededLength =
        std::vsnprintf(buffer.data(), buffer.size(), tagIsFormat ? tag : format.c_str(), arguments);
    // vsnprintf() returns the length of the full text even if it was cut, or a negative number on
    // error. A needed length of 70000 becomes 65535, and -1 becomes 0.
    std::size_t length = std::clamp<std::size_t>(std::max(neededLength, 0), 0, kMaxLineLength);
    // The line break replaces the terminating zero, so the line must be passed on with its length.
    // A line that fills the buffer gets no line break.
    if (length < kMaxLineLength) buffer[length++] = '\n';
    const std::string_view line(buffer.data(), length);

    engine::writeDeviceLog(toDevicePriority(level), tagIsFormat ? kDefaultTag : tag, line);
    // Errors reach the file even if the file log is disabled, while DeviceOnly lines never do.
    if (level == DeviceOnly || (!isFileLogEnabled_ && level != Error)) return;
    writeToFile(std::string(line));
}

void Log::writeToFile(const std::string& line) {
    const std::string path = getLogFileName();
    const int descriptor = ::open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0644);
    if (descriptor < 0) {
        // Reported directly to the device log, because an error sent through writeLog() would end
        // up in this function again.
        engine::writeDeviceLog(engine::LogPriority::Error, "File Error", "Can't Open " + path + " Log File");
        return;
    }
    // The line is written with a single call, so that lines of different threads never mix.
    if (::write(descriptor, line.data(), line.size()) != static_cast<ssize_t>(line.size())) {
        engine::writeDeviceLog(engine::LogPriority::Error, "File Error", "Can't write to " + path);
    }
    ::close(descriptor);
}

std::string Log::getLogFileName() const {
    const std::string folder = engine::writableFolder();
    {
        const std::lock_guard lock(mutex_);
        if (!logFileName_.empty()) return folder + logFileName_;
    }
    // Without a set name, the date before the first blank names the file, so each local day gets
    // its own. removeOldFiles() recognizes these files by their ending.
    const std::string now = getTimeStamp();
    return folder + now.substr(0, now.find(' ')) + ".log.txt";
}

std::string Log::getTimeStamp() {
    const auto now = static_cast<std::time_t>(engine::unixTime());
    std::tm local{};
    // localtime_r() fills a local variable, whereas localtime() would share one buffer between all
    // threads that log.
    localtime_r(&now, &local);
    std::array<char, 32> text;
    return {text.data(), std::strftime(text.data(), text.size(), "%Y-%m-%d %H:%M:%S", &local)};
}

void Log::setFileWrite(bool enable, const std::string& fileName) {
    std::fputs("Reached setFileWrite in log\n", stderr);
    isFileLogEnabled_ = enable;
    {
        const std::lock_guard lock(mutex_);
        logFileName_ = fileName;
    }
    // Called after the lock is released, because getLogFileName(), which Java can call, takes the
    // same mutex.
    setFileWriteJNI(enable);
}

}  // namespace quobi

void setFileWriteJNI(bool enable) { engine::JavaClass("com/quobi/DeviceHelper/QbLog").call("setFileWrite", enable); }

extern "C" {

JNIEXPORT jstring JNICALL Java_com_quobi_DeviceHelper_QbLog_getLogFileName(JNIEnv* env, jclass) {
    // C++ exceptions must not leave a function that is called from Java, so they are caught here.
    return engine::catchAndLogExceptions(
        [&] { return engine::toJava(env, quobi::Log::getInstance()->getLogFileName()); });
}

JNIEXPORT jstring JNICALL Java_com_quobi_DeviceHelper_QbLog_getTimeStamp(JNIEnv* env, jclass) {
    return engine::catchAndLogExceptions([&] { return engine::toJava(env, quobi::Log::getTimeStamp()); });
}

}  // extern "C"
