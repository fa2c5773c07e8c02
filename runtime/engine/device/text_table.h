#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

// Texts by key, kept in one file that only its user may read. Any text is a key and a value. What the
// settings and the protected store stand on; callable from every thread.
namespace engine {

class TextTable {
public:
    explicit TextTable(std::string path);

    std::optional<std::string> get(std::string_view key) const;
    void set(std::string_view key, std::string_view value);
    void remove(std::string_view key);
    void removeIf(bool (*isOver)(std::string_view key, std::string_view text));

    // Writes the file if anything has changed since it was last written. False when something is not on the disk: a
    // failure is logged once, and the next call tries again. A file that is there but could not be read is left alone:
    // a guest's account hangs on it.
    bool save();

    // Saves, forgets everything and reads another file.
    void open(std::string path);

private:
    void load();

    std::mutex saving_;  // held while the file is written, so that an older state never replaces a newer
    mutable std::mutex mutex_;
    std::string path_;
    std::map<std::string, std::string, std::less<>> texts_;
    bool changed_ = false;
    bool failing_ = false;
    bool unread_ = false;
};

}  // namespace engine
