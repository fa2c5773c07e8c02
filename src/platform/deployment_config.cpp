/*
 * Collects the settings from one or two files, answers questions about them by section and name,
 * and tells the engine which file holds the CA certificates. The constructor checks that file only
 * after both reads, because the second one may name another. Every access after loading goes
 * through text() or set(), which lock the mutex for themselves.
 */
#include "platform/deployment_config.h"

#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <sstream>

#include "engine/device/files.h"
#include "engine/device/http_transfer.h"
#include "platform/log.h"

namespace quobi {

DeploymentConfig::DeploymentConfig() {
    readFile("deployment.ini");
    // An empty variable counts as unset. A relative name begins in the working directory.
    if (const char* file = std::getenv(kFileEnvironmentVariable); file && *file)
        readFile(std::filesystem::absolute(file));
    const std::string certificates = text("server", "extra_roots");
    // All downloads fail if this file is missing, or if it contains no certificate in the PEM format.
    if (!certificates.empty() && engine::readFile(certificates).find("CERTIFICATE-----") == std::string::npos) {
        // This is only a report. The path is still passed to the engine below.
        Log::getInstance()->writeLog(Log::Error, "Deployment", "Could NOT read the CA certificates in %s",
                                     certificates.c_str());
    }
    engine::setCaCertificatesFile(certificates);
}

// Lines that begin with "#" are comments. The text of an invalid line is not logged, because it may contain a key.
void DeploymentConfig::readFile(const std::string& path) {
    // The caller must not hold mutex_, because text() and set() lock it further down.
    std::istringstream lines(engine::readFile(path));
    if (lines.str().empty()) Log::getInstance()->writeLog(Log::Error, "Deployment", "Could NOT read %s", path.c_str());
    std::string line, values;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.find_first_not_of(" \t\r") == std::string::npos || line.front() == '#') continue;
        if (line.front() == '[' || line.find('=') != std::string::npos) {
            values += line + '\n';
        } else {
            Log::getInstance()->writeLog(Log::Error, "Deployment", "%s: line %d has no value", path.c_str(), number);
        }
    }
    iniReader_.parseText(values, "", "=");

    // This is done after each file, so that a path from the first file is not resolved in the
    // folder of the second. If the file is /data/app/deployment.ini, "roots.pem" becomes
    // /data/app/roots.pem.
    const std::filesystem::path certificates = text("server", "extra_roots");
    if (!certificates.empty() && certificates.is_relative()) {
        set("server", "extra_roots",
            (std::filesystem::path(engine::fullPath(path)).parent_path() / certificates).string());
    }
}

std::string DeploymentConfig::text(std::string_view section, std::string_view name) const {
    const std::lock_guard lock(mutex_);
    return iniReader_.get_value(section, name, "");
}

std::string DeploymentConfig::serviceDomain(std::string_view name) const {
    const std::string domain = text("domains", name);
    // The result is still "" if the game domain is missing, too.
    return domain.empty() ? text("domains", "game") : domain;
}

int DeploymentConfig::number(std::string_view section, std::string_view name, int fallback) const {
    const std::string digits = text(section, name);
    int value = fallback;
    // The end must be reached as well, because from_chars stops at the first character that does
    // not fit: "80x" would otherwise count as 80.
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return error == std::errc() && end == digits.data() + digits.size() ? value : fallback;
}

void DeploymentConfig::set(std::string_view section, std::string_view name, std::string_view value) {
    const std::lock_guard lock(mutex_);
    iniReader_.parseText("[" + std::string(section) + "]\n" + std::string(name) + "=" + std::string(value), "", "=");
    // Repeated after a change of any value. It reads iniReader_ directly, because text() would
    // wait for the mutex that is held here.
    engine::setCaCertificatesFile(iniReader_.get_value("server", "extra_roots", ""));
}

DeploymentConfig& deploymentConfig() {
    static auto* config = new DeploymentConfig;
    return *config;
}

}  // namespace quobi
