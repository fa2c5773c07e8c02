/*
 * Holds a map of texts in memory and mirrors it in a file with one `key=value` line per entry,
 * both halves URL-encoded. Changes only touch the map and set `changed_`; `save` turns the map
 * into lines and replaces the file. Where both locks are needed, `saving_` is taken before
 * `mutex_`. The disk is written under `saving_` alone, so readers and writers of the map need not
 * wait for it.
 */
#include "engine/device/text_table.h"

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

// Turns `+` into a space and `%41` into `A`. A `%` with fewer than two characters after it stays
// as it is.
std::string decoded(std::string_view text) {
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

bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        // A write may take only part of the bytes, so the loop goes on with the rest. An
        // interrupted call is repeated.
        const auto written = ::write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(written);
    }
    return true;
}

// Writes a temporary file first and then renames it, so that a failure does not damage the old file.
bool replaceFile(const std::string& path, std::string_view bytes) {
    const auto fresh = path + ".new";
    ::unlink(fresh.c_str());
    // With O_EXCL the file must be new, so the mode 0600 surely applies to it. That is why a
    // leftover from an interrupted save is unlinked first.
    const int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // The data must reach the disk before the rename, or a power cut could leave the new name on
    // incomplete contents.
    const bool written = writeAll(file, bytes) && ::fdatasync(file) == 0;
    // The close comes first in the condition, so the descriptor is released even if writing
    // failed.
    return ::close(file) == 0 && written && std::rename(fresh.c_str(), path.c_str()) == 0;
}

}  // namespace

TextTable::TextTable(std::string path) : path_(std::move(path)) { load(); }

std::optional<std::string> TextTable::get(std::string_view key) const {
    const std::lock_guard lock(mutex_);
    const auto found = texts_.find(key);
    if (found == texts_.end()) return std::nullopt;
    return found->second;
}

void TextTable::set(std::string_view key, std::string_view value) {
    const std::lock_guard lock(mutex_);
    const auto [entry, added] = texts_.try_emplace(std::string(key), value);
    // Setting the same value again does not cause a write.
    if (!added && entry->second == value) return;
    entry->second = value;
    changed_ = true;
}

void TextTable::remove(std::string_view key) {
    const std::lock_guard lock(mutex_);
    const auto found = texts_.find(key);
    if (found == texts_.end()) return;
    texts_.erase(found);
    changed_ = true;
}

void TextTable::removeIf(bool (*isOver)(std::string_view key, std::string_view text)) {
    const std::lock_guard lock(mutex_);
    changed_ |= std::erase_if(texts_, [&](const auto& entry) { return isOver(entry.first, entry.second); }) > 0;
}

bool TextTable::save() {
    const std::lock_guard saving(saving_);
    std::string path;
    std::string lines;
    {
        const std::lock_guard lock(mutex_);
        // The flag is cleared before the slow write, so a change made meanwhile sets it again and
        // is saved by the next call.
        if (!std::exchange(changed_, false) || unread_) return !unread_;
        path = path_;
        for (const auto& [key, value] : texts_) {
            lines += talk_base::UrlEncodeString(key) + '=' + talk_base::UrlEncodeString(value) + '\n';
        }
    }
    const bool failed = !replaceFile(path, lines);
    if (failed && !failing_) {
        writeDeviceLog(LogPriority::Error, "files", "cannot write " + path + ": " + std::strerror(errno));
    }
    failing_ = failed;
    const std::lock_guard lock(mutex_);
    changed_ |= failed;
    return !failed;
}

void TextTable::open(std::string path) {
    // `save` locks both mutexes itself, so it must run before `mutex_` is taken here.
    save();
    const std::lock_guard lock(mutex_);
    path_ = std::move(path);
    load();
}

// Except in the constructor, the caller must hold `mutex_`.
void TextTable::load() {
    texts_.clear();
    changed_ = false;
    const auto read = tryReadFile(path_);
    // A missing file is simply an empty table.
    unread_ = !read && fileExists(path_);
    if (unread_) writeDeviceLog(LogPriority::Error, "files", "cannot read " + path_);
    const auto lines = read.value_or("");
    for (std::size_t start = 0, end; start < lines.size(); start = end + 1) {
        end = std::min(lines.find('\n', start), lines.size());
        const auto line = std::string_view(lines).substr(start, end - start);
        const auto equals = line.find('=');
        if (equals == line.npos) continue;
        // If a key occurs twice, the later line wins.
        texts_.insert_or_assign(decoded(line.substr(0, equals)), decoded(line.substr(equals + 1)));
    }
}

}  // namespace engine
