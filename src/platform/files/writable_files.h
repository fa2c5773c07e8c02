#pragma once

#include <set>
#include <string>
#include <string_view>

// Functions for the writable folder, which contains downloaded files and the game's own data. They can be called on any
// thread.
namespace quobi {

// The path of a temporary file. When its content is complete, renameTo() replaces another file with it. Until then, the
// other file stays unchanged. The destructor deletes the temporary file if it was not renamed.
class TemporaryFile {
public:
    explicit TemporaryFile(std::string path) : path_(std::move(path)) {}
    ~TemporaryFile();
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;

    const std::string& path() const { return path_; }  // Write the new content to this path.
    [[nodiscard]] bool renameTo(const std::string& targetPath);

private:
    std::string path_;
};

// Writes the bytes to a temporary file, which then replaces the old file. The old file stays unchanged on failure.
[[nodiscard]] bool replaceFile(const std::string& path, std::string_view bytes);

// Removes daily logs, the pictures of players, the sounds of questions and the files of the download cache if they have
// not changed for 30 days. Keeps `cachedFiles`, which the download cache removes when they expire.
void removeOldFiles(const std::set<std::string>& cachedFiles);

// Returns true if the name belongs to one of the game's databases, cache indexes or logs, or to one of their temporary
// files.
bool isDatabaseOrLogFileName(std::string_view name);
// Returns true if isDatabaseOrLogFileName() does, or if the name belongs to a file of the download cache. Other files,
// such as those from an archive, must not be saved under such a name.
bool isReservedFileName(std::string_view name);

}  // namespace quobi
