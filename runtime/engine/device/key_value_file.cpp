/*
 * Keeps a map of texts in memory and mirrors it in a file of URL-encoded key=value lines. Reads
 * and changes touch only the map, under stateMutex_. A change sets hasUnsavedChanges_, and save()
 * later turns the map into text and replaces the file. save() takes saveMutex_ before stateMutex_,
 * and other code must keep this order. load() fills the map when the object is created and when
 * open() switches files.
 */
#include "engine/device/key_value_file.h"

#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "talk/url_encode.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <utility>

namespace engine {
namespace {

// Reverses the URL encoding: "a+b%3D" becomes "a b=". The two characters after a '%' are skipped
// in any case. If they do not start with a hex digit, from_chars() leaves `byte` unchanged, so the
// '%' itself is kept.
std::string decodeText(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = text[i] == '+' ? ' ' : text[i];
        if (byte == '%' && i + 2 < text.size()) {
            std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16);
            i += 2;
        }
        result += static_cast<char>(byte);
    }
    return result;
}

// write() may accept only a part of the bytes, or be interrupted by a signal, so this loop
// continues with the rest.
bool writeAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const auto written = ::write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(written);
    }
    return true;
}

// Writes a temporary file first and then renames it, so that a failure does not damage the old file.
bool replaceFile(const std::string& path, std::string_view bytes) {
    const auto temporaryPath = path + ".new";
    ::unlink(temporaryPath.c_str());
    // O_EXCL fails if the name exists, so the mode 0600 applies to a new file. That is why a file
    // left by an earlier failed save is unlinked first.
    const int descriptor = ::open(temporaryPath.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (descriptor < 0) return false;
    // The data must reach the disk before the rename, or a crash could leave an empty file under
    // the final name.
    const bool written = writeAll(descriptor, bytes) && ::fdatasync(descriptor) == 0;
    return ::close(descriptor) == 0 && written && std::rename(temporaryPath.c_str(), path.c_str()) == 0;
}

}  // namespace

KeyValueFile::KeyValueFile(std::string path) : path_(std::move(path)) { load(); }

std::optional<std::string> KeyValueFile::get(std::string_view key) const {
    const std::lock_guard lock(stateMutex_);
    const auto found = entries_.find(key);
    if (found == entries_.end()) return std::nullopt;
    return found->second;
}

void KeyValueFile::set(std::string_view key, std::string_view value) {
    const std::lock_guard lock(stateMutex_);
    const auto [entry, added] = entries_.try_emplace(std::string(key), value);
    if (!added && entry->second == value) return;
    entry->second = value;
    hasUnsavedChanges_ = true;
}

void KeyValueFile::remove(std::string_view key) {
    const std::lock_guard lock(stateMutex_);
    const auto found = entries_.find(key);
    if (found == entries_.end()) return;
    entries_.erase(found);
    hasUnsavedChanges_ = true;
}

void KeyValueFile::removeIf(bool (*shouldRemove)(std::string_view key, std::string_view text)) {
    const std::lock_guard lock(stateMutex_);
    hasUnsavedChanges_ |=
        std::erase_if(entries_, [&](const auto& entry) { return shouldRemove(entry.first, entry.second); }) > 0;
}

bool KeyValueFile::save() {
    const std::lock_guard saving(saveMutex_);
    std::string path;
    std::string lines;
    {
        const std::lock_guard lock(stateMutex_);
        // Clears the flag in the same lock that copies the map, so that a set() during the slow
        // write below marks a new change.
        if (!std::exchange(hasUnsavedChanges_, false) || isUnreadable_) return !isUnreadable_;
        path = path_;
        for (const auto& [key, value] : entries_) {
            lines += talk_base::UrlEncodeString(key) + '=' + talk_base::UrlEncodeString(value) + '\n';
        }
    }
    const bool failed = !replaceFile(path, lines);
    if (failed && !hasFailedToSave_) {
        writeDeviceLog(LogPriority::Error, "files", "cannot write " + path + ": " + std::strerror(errno));
    }
    hasFailedToSave_ = failed;
    const std::lock_guard lock(stateMutex_);
    // Uses |= because another thread may have set the flag during the write, and a success must
    // not clear it.
    hasUnsavedChanges_ |= failed;
    return !failed;
}

void KeyValueFile::open(std::string path) {
    // Must run before the lock, because save() locks stateMutex_ itself and would deadlock.
    save();
    const std::lock_guard lock(stateMutex_);
    path_ = std::move(path);
    load();
}

// Does not lock: open() already holds stateMutex_, and during construction no other thread knows
// the object.
void KeyValueFile::load() {
    entries_.clear();
    hasUnsavedChanges_ = false;
    const auto read = tryReadFile(path_);
    // A file that does not exist is no error and gives an empty map.
    isUnreadable_ = !read && fileExists(path_);
    if (isUnreadable_) writeDeviceLog(LogPriority::Error, "files", "cannot read " + path_);
    auto lines = read.value_or("");
    // save() ends each line with a line break. A last line without one is incomplete, and a part of an ID would be the
    // ID of another account, so this line is removed.
    const auto completeSize = lines.rfind('\n') + 1;  // 0 if there is no line break
    if (completeSize < lines.size()) {
        writeDeviceLog(LogPriority::Error, "files", "ignored the incomplete last line of " + path_);
        lines.resize(completeSize);
    }
    for (std::size_t start = 0, end; start < lines.size(); start = end + 1) {
        end = lines.find('\n', start);
        const auto line = std::string_view(lines).substr(start, end - start);
        const auto equals = line.find('=');
        if (equals == line.npos) continue;
        entries_.insert_or_assign(decodeText(line.substr(0, equals)), decodeText(line.substr(equals + 1)));
    }
}

}  // namespace engine
