/*
 * Loads the settings of the installation into values_ and answers questions about them. The
 * constructor reads deployment.ini first and the optional second file after it, and then hands the
 * HTTP roots to the engine. text(), number() and set() share one mutex; read() takes none, because
 * only the constructor calls it.
 */
#include "platform/deployment.h"

#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <sstream>

#include "engine/device/files.h"
#include "engine/device/safe_transfer.h"
#include "platform/log.h"

namespace quobi {

Deployment::Deployment() {
    read("deployment.ini");
    if (const char* file = std::getenv(kFileVariable); file && *file) read(std::filesystem::absolute(file));
    engine::setHttpRoots(values_.get_value("server", "extra_roots", ""));
}

// Lines that begin with "#" are comments. The text of an invalid line is not logged, because it may contain a key.
void Deployment::read(const std::string& file) {
    std::istringstream lines(engine::readFile(file));
    if (lines.str().empty()) Log::getInstance()->writeLog(Log::Error, "Deployment", "Could NOT read %s", file.c_str());
    std::string line, values;
    for (int number = 1; std::getline(lines, line); ++number) {
        // A "#" counts only in the first column. The test for blanks comes first, so front() is
        // not called on an empty line.
        if (line.find_first_not_of(" \t\r") == std::string::npos || line.front() == '#') continue;
        if (line.front() == '[' || line.find('=') != std::string::npos) {
            values += line + '\n';
        } else {
            Log::getInstance()->writeLog(Log::Error, "Deployment", "%s: line %d has no value", file.c_str(), number);
        }
    }
    values_.readText(values, "", "=");
}

std::string Deployment::text(std::string_view section, std::string_view name) const {
    const std::lock_guard lock(mutex_);
    return values_.get_value(section, name, "");
}

int Deployment::number(std::string_view section, std::string_view name, int fallback) const {
    const std::string digits = text(section, name);
    int value = fallback;
    // The whole text must be a number that fits into an int: "8080" gives 8080, while "80x", ""
    // and "99999999999" give the fallback.
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return error == std::errc() && end == digits.data() + digits.size() ? value : fallback;
}

void Deployment::set(std::string_view section, std::string_view name, std::string_view value) {
    const std::lock_guard lock(mutex_);
    values_.readText("[" + std::string(section) + "]\n" + std::string(name) + "=" + std::string(value), "", "=");
    // Reads values_ directly, because text() would lock the same mutex again.
    engine::setHttpRoots(values_.get_value("server", "extra_roots", ""));
}

Deployment& deployment() {
    // Never destroyed, so threads can still ask while the process ends.
    static auto* deployment = new Deployment;
    return *deployment;
}

}  // namespace quobi
