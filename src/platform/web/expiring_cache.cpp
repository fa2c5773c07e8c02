#include "platform/web/expiring_cache.h"

#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <sstream>
#include <utility>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/text/md5.h"

namespace quobi {
namespace {

std::uint64_t now() { return static_cast<std::uint64_t>(engine::currentTime()); }

// A record is "ADDRESS EXPIRY"; the address may hold blanks itself.
struct Record {
    std::string key;
    std::optional<std::uint64_t> expiry;
};

std::optional<Record> readRecord(const std::string& line) {
    const std::size_t blank = line.rfind(' ');
    if (blank == std::string::npos || blank == 0) return std::nullopt;
    Record record{line.substr(0, blank), std::nullopt};
    std::uint64_t expiry;
    const char* end = line.data() + line.size();
    const auto [stop, error] = std::from_chars(line.data() + blank + 1, end, expiry);
    if (error == std::errc() && stop == end) record.expiry = expiry;
    return record;
}

}  // namespace

ExpiringCache::ExpiringCache(std::string recordsFileName, const LogTexts& texts)
    : folder_(engine::writableFolder()), recordsFileName_(std::move(recordsFileName)), texts_(texts) {
    readDiskCacheRecords();
}

void ExpiringCache::readDiskCacheRecords() {
    const std::string path = folder_ + recordsFileName_;
    log(4, "syncdisk called with filePath as ", path);
    if (!engine::fileExists(path)) {
        log(1, "Error in opening records file for syncing", "");
        log(1, "Error in opening disk cache file", "");
        return;
    }
    bool dropped = false;
    std::istringstream lines(engine::readFile(path));
    for (std::string line; std::getline(lines, line);) {
        const auto record = readRecord(line);
        if (record && record->expiry && *record->expiry >= now()) {
            diskCacheRecords_.emplace(record->key, *record->expiry);
            continue;
        }
        dropped = true;
        if (!record) continue;
        if (record->expiry) log(4, "syncdisk delete file as ttl is expired url is ", line);
        deleteFile(encodeFilename(record->key));
    }
    log(4, "Read disk cache records from disk", "");
    if (dropped) noteChangedRecords();
}

// After the changes of one frame the file is written once.
void ExpiringCache::noteChangedRecords() {
    if (!std::exchange(recordsChanged_, true)) main_thread_.post([this] { writeDiskCacheRecords(); });
}

void ExpiringCache::writeDiskCacheRecords() {
    if (!std::exchange(recordsChanged_, false)) return;
    std::string lines;
    for (const auto& [key, expiry] : diskCacheRecords_) {
        lines.append(key).append(" ").append(std::to_string(expiry)).append("\n");
    }
    worker_.post([this, lines = std::move(lines)] {
        if (replaceFile(folder_ + recordsFileName_, lines)) {
            log(4, "Flushed disk cache records to disk", "");
        } else {
            log(1, "Could NOT write file : ", folder_ + recordsFileName_);
        }
    });
}

std::optional<ExpiringCache::Hit> ExpiringCache::find(const std::string& key) {
    if (const Body body = memoryCache_.find(key, now())) {
        Log::getInstance()->writeLog(4, texts_.tag, "Retrieved %s from memory cache", key.c_str());
        return Hit{body, MEDIUM::Memory};
    }
    const auto record = diskCacheRecords_.find(key);
    if (record == diskCacheRecords_.end()) return std::nullopt;
    const std::uint64_t expiry = record->second;
    const bool fresh = now() < expiry;
    if (const Body body = fresh ? readFile(key) : nullptr) {
        Log::getInstance()->writeLog(4, texts_.tag, "Retrieved %s from disk cache", key.c_str());
        memoryCache_.add(key, body, expiry);
        return Hit{body, MEDIUM::Disk};
    }
    if (fresh) {
        log(1, texts_.invalid, key);
    } else {
        log(4, texts_.notFresh, key);
        deleteFile(encodeFilename(key));
    }
    diskCacheRecords_.erase(record);
    noteChangedRecords();
    return std::nullopt;
}

void ExpiringCache::store(const std::string& key, Body body, std::uint64_t expiry,
                          std::function<void(const std::string&)> done) {
    worker_.post([this, key, body = std::move(body), expiry, done = std::move(done)]() mutable {
        const std::string path = folder_ + encodeFilename(key);
        // The records hold one address a line.
        const bool written = key.find('\n') == std::string::npos && replaceFile(path, *body);
        written ? log(4, texts_.wrote, path) : log(1, "Could NOT write file : ", path);
        main_thread_.post([=, this, done = std::move(done)] { done(enter(key, body, expiry, written)); });
    });
}

// A body becomes known only after its write, so no removal of it can overtake that. Gives what `done` is told.
std::string ExpiringCache::enter(const std::string& key, Body body, std::uint64_t expiry, bool written) {
    const std::string path = folder_ + encodeFilename(key);
    if (written && access(path.c_str(), F_OK) != 0) return folder_;  // removed since
    memoryCache_.add(key, std::move(body), expiry);
    log(4, "Added to memory cache : ", key);
    if (!written) return folder_;
    diskCacheRecords_[key] = expiry;
    noteChangedRecords();
    log(4, "Added to disk cache : ", key);
    return path;
}

void ExpiringCache::remove(const std::string& key) {
    deleteFile(encodeFilename(key));
    forget(key);
}

void ExpiringCache::removeFile(const std::string& name) {
    deleteFile(name);
    if (!isOwnFile(name)) return;
    const auto record =
        std::ranges::find(diskCacheRecords_, name, [](const auto& each) { return encodeFilename(each.first); });
    if (record != diskCacheRecords_.end()) forget(std::string(record->first));
}

void ExpiringCache::forget(const std::string& key) {
    memoryCache_.remove(key);
    if (diskCacheRecords_.erase(key) > 0) noteChangedRecords();
}

ExpiringCache::Body ExpiringCache::readFile(const std::string& key) const {
    const std::string path = folder_ + encodeFilename(key);
    auto bytes = engine::tryReadFile(path);
    if (!bytes) {
        log(1, texts_.couldNotRead, path);
        return nullptr;
    }
    log(4, texts_.read, path);
    return std::make_shared<const std::string>(std::move(*bytes));
}

void ExpiringCache::deleteFile(const std::string& name) const {
    const std::string path = folder_ + name;
    if (unlink(path.c_str()) == 0) {
        log(4, "Removed file : ", path);
    } else {
        log(1, "Error removing file : ", path);
    }
}

std::string ExpiringCache::encodeFilename(std::string_view key) { return md5(key) + ".qbimg"; }

void ExpiringCache::log(int level, const char* text, const std::string& what) const {
    Log::getInstance()->writeLog(level, texts_.tag, "%s%s", text, what.c_str());
}

}  // namespace quobi
