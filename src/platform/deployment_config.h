#pragma once

#include <mutex>
#include <string>
#include <string_view>

#include "platform/files/ini_reader.h"

namespace quobi {

// The hosts, domains, ports and keys of this installation, for example quobi::deploymentConfig().text("server",
// "host"). They are read once, at first use, from assets/deployment.ini. An environment variable can name a second file
// that replaces single values. All functions can be called from any thread.
class DeploymentConfig {
public:
    static constexpr char kFileEnvironmentVariable[] = "QUIZ_DEPLOYMENT";

    DeploymentConfig();

    // Returns "" if the value is missing or empty. Some services, such as the analytics, are disabled in this case.
    std::string text(std::string_view section, std::string_view name) const;
    // Returns a value of [domains], or the domain of the game server if that value is missing or empty.
    std::string serviceDomain(std::string_view name) const;
    // Returns the fallback if the value is missing or is not a whole number.
    int number(std::string_view section, std::string_view name, int fallback) const;

    // Replaces a value.
    void set(std::string_view section, std::string_view name, std::string_view value);

private:
    // Adds the values of the file. A relative path in `extra_roots` begins in the folder of this file, and is stored as
    // an absolute path.
    void readFile(const std::string& path);

    mutable std::mutex mutex_;
    IniReader iniReader_;
};

DeploymentConfig& deploymentConfig();

}  // namespace quobi
