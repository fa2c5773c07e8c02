/*
 * Replaces files by way of a draft, deletes old downloads and logs, and decides which file names
 * are reserved. TemporaryFile owns the draft until it is renamed, so each early return in
 * replaceFile() also removes it. The name checks look only at the name, not at the disk.
 */
#include "platform/files/writable_files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <system_error>
#include <vector>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"

namespace quobi {
namespace {

// Collects all names before the caller deletes files, so that the folder does not change during
// the iteration. An error ends the list early, and a missing folder yields an empty one.
std::vector<std::string> listFiles(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (std::filesystem::directory_iterator file(folder, error), end; !error && file != end; file.increment(error)) {
        names.push_back(file->path().filename());
    }
    return names;
}

}  // namespace

TemporaryFile::~TemporaryFile() {
    if (!path_.empty()) unlink(path_.c_str());
}

bool TemporaryFile::renameTo(const std::string& targetPath) {
    if (std::rename(path_.c_str(), targetPath.c_str()) != 0) return false;
    // An empty path tells the destructor that there is nothing left to delete.
    path_.clear();
    return true;
}

bool replaceFile(const std::string& path, std::string_view bytes) {
    // The draft lies in the same folder as the target, because rename() cannot move a file to
    // another file system.
    TemporaryFile draft(path + ".new");
    return engine::writeFile(draft.path(), bytes) && draft.renameTo(path);
}

void removeOldFiles(const std::set<std::string>& cachedFiles) {
    constexpr double kMaxAgeSeconds = 30 * 24 * 3600;
    const std::string folder = engine::writableFolder();
    for (const std::string& name : listFiles(folder)) {
        struct stat file {};
        const bool isRemovable = name.ends_with(".log.txt") || name.ends_with(".jpg") ||
                                 name.starts_with("questionaudio") ||
                                 (name.ends_with(".qbimg") && !cachedFiles.contains(name));
        // `cachedFiles` protects only names with ".qbimg". The other kinds are judged by their age
        // alone.
        if (!isRemovable || stat((folder + name).c_str(), &file) != 0) continue;
        if (static_cast<double>(file.st_mtime) < engine::unixTime() - kMaxAgeSeconds) unlink((folder + name).c_str());
    }
}

bool isDatabaseOrLogFileName(std::string_view name) {
    constexpr std::string_view records[] = {"webcache.data", "imagecache.data", "PurchaseDb", "chat_bd_test.sqlite"};
    // Comparing only the start also covers derived names, such as "webcache.data.new" from
    // replaceFile() or "PurchaseDb.damaged" from a repair.
    return std::ranges::any_of(records, [&](auto record) { return name.starts_with(record); }) ||
           name.ends_with(".log.txt");
}

bool isReservedFileName(std::string_view name) { return isDatabaseOrLogFileName(name) || name.ends_with(".qbimg"); }

}  // namespace quobi
