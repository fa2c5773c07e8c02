#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

// Stores texts by key in a file that only the user may read. Any text can be a key or a value. The settings and the
// protected store are built on this class. Callable from every thread.
namespace engine {

class KeyValueFile {
public:
    explicit KeyValueFile(std::string path);

    std::optional<std::string> get(std::string_view key) const;
    void set(std::string_view key, std::string_view value);
    void remove(std::string_view key);
    void removeIf(bool (*shouldRemove)(std::string_view key, std::string_view text));

    // Writes the file if anything has changed since the last call. If writing fails, returns false, and the next call
    // tries again. Only the first of several failures in a row is logged. A file that exists but could not be read is
    // never overwritten, because its content would be lost.
    bool save();

    // Saves the changes, then loads another file and uses it from now on.
    void open(std::string path);

private:
    void load();

    std::mutex saveMutex_;  // locked while writing, so that older content never replaces newer content
    mutable std::mutex stateMutex_;
    std::string path_;
    std::map<std::string, std::string, std::less<>> entries_;
    bool hasUnsavedChanges_ = false;
    bool hasFailedToSave_ = false;
    bool isUnreadable_ = false;
};

}  // namespace engine
