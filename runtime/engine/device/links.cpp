/*
 * Checks the scheme of a URL and hands the URL to xdg-open in a child process. openLink() first
 * refuses some schemes, then either records the URL, if a LinkRecorder exists, or starts the
 * program. The recorder has no data of its own: it switches the shared recordedLinks on and off.
 */
#include "engine/device/links.h"

#include "engine/device/device_log.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <optional>
#include <thread>

namespace engine {
namespace {

std::optional<std::vector<std::string>> recordedLinks;

// Returns true once the program has started, which does not mean that a page was opened. `address`
// is a copy because the argument list needs writable characters.
bool start(std::string address) {
    char program[] = "xdg-open";
    char* arguments[] = {program, address.data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // Closes all descriptors above stderr in the child, so that it does not inherit open files or
    // sockets.
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t child = 0;
    const int error = posix_spawnp(&child, program, &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) return false;
    // Waits on another thread, because xdg-open may run until the browser is closed.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace

std::string schemeOf(std::string_view url) {
    std::string scheme;
    for (const char c : url) {
        if (c == ':') return scheme;
        const char lower = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
        const bool letter = lower >= 'a' && lower <= 'z';
        const bool later = !scheme.empty() && ((c >= '0' && c <= '9') || c == '+' || c == '-' || c == '.');
        if (!letter && !later) break;
        scheme += lower;
    }
    return "";
}

bool isWebUrl(std::string_view url) {
    const std::string scheme = schemeOf(url);
    return (scheme == "http" || scheme == "https") && url.substr(scheme.size()).starts_with("://");
}

bool openLink(std::string_view url) {
    static constexpr std::string_view kRefused[] = {"", "file", "data", "javascript"};
    const auto scheme = schemeOf(url);
    if (std::ranges::find(kRefused, scheme) != std::end(kRefused)) {
        // Logs the scheme but not the URL, which may contain tokens.
        writeDeviceLog(LogPriority::Warning, "links",
                       scheme.empty() ? "not opened: an address without a scheme" : "not opened: scheme " + scheme);
        return false;
    }
    // Comes after the scheme check, so that tests see the same refusals as the real program.
    if (recordedLinks) {
        recordedLinks->emplace_back(url);
        return true;
    }
    if (start(std::string(url))) return true;
    writeDeviceLog(LogPriority::Error, "links", "no program to open addresses with");
    return false;
}

LinkRecorder::LinkRecorder() { recordedLinks.emplace(); }
LinkRecorder::~LinkRecorder() { recordedLinks.reset(); }
// The reference is valid only while the recorder exists.
const std::vector<std::string>& LinkRecorder::openedLinks() const { return *recordedLinks; }

}  // namespace engine
