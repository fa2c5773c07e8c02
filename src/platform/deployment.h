#pragma once

#include <mutex>
#include <string>
#include <string_view>

#include "platform/files/ini_reader.h"

namespace quobi {

// The hosts, domains, ports and keys of this installation: quobi::deployment().text("server", "host").
// They stand in assets/deployment.ini; a file of the same form named by the environment variable below
// replaces single values. Read once, at first use. Callable from every thread.
class Deployment {
public:
    static constexpr char kFileVariable[] = "QUIZ_DEPLOYMENT";

    Deployment();

    // "" when the value is missing or empty: what it belongs to is then off.
    std::string text(std::string_view section, std::string_view name) const;
    // The fallback also answers for what is not a whole number.
    int number(std::string_view section, std::string_view name, int fallback) const;

    // For tests that start their own server. Later questions get the new value.
    void set(std::string_view section, std::string_view name, std::string_view value);

private:
    void read(const std::string& file);

    mutable std::mutex mutex_;
    IniReader values_;
};

Deployment& deployment();

}  // namespace quobi
