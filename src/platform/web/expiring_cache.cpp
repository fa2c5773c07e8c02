#include "platform/web/expiring_cache.h"

#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/text/md5.h"

namespace quobi {
namespace {

std::uint64_t now() { return static_cast<std::uint64_t>(engine::currentTime()); }

// Reads a line in the form "URL EXPIRY". The URL may contain spaces. An invalid expiry time is read as 0, so that the
// file counts as expired.
std::optional<std::pair<std::string, std::uint64_t>> readRecord(const std::string& line) {
    const std::size_t blank = line.rfind(' ');
    if (blank == std::string::npos || blank == 0) return std::nullopt;
    std::uint64_t expiry = 0;
    const char* end = line.data() + line.size();
    const bool isNumber = std::from_chars(line.data() + blank + 1, end, expiry).ptr == end;
    return std::pair(line.substr(0, blank), isNumber ? expiry : 0);
}

}  // namespace

ExpiringCache::ExpiringCache(std::string recordsFileName, const LogTexts& texts)
    : folder_(engine::writableFolder()), recordsFileName_(std::move(recordsFileName)), texts_(texts) {
    readDiskCacheRecords();
    sanitizeDiskFiles();
    worker_.post(removeOldFiles);
}

void ExpiringCache::readDiskCacheRecords() {
    const std::string path = folder_ + recordsFileName_;
    if (!engine::fileExists(path)) {
        log(Log::Error, "Error in opening records file for syncing", "");
        log(Log::Error, "Error in opening disk cache file", "");
        return;
    }
    std::istringstream lines(engine::readFile(path));
    for (std::string line; std::getline(lines, line);) {
        const auto record = readRecord(line);
        if (!record || !diskCacheRecords_.insert(*record).second) noteChangedRecords();
    }
    log(Log::Debug, "Read disk cache records from disk", "");
}

void ExpiringCache::sanitizeDiskFiles() {
    log(Log::Debug, "syncdisk called with filePath as ", folder_ + recordsFileName_);
    std::vector<std::string> expired;
    for (const auto& [key, expiry] : diskCacheRecords_) {
        if (expiry >= now()) continue;
        log(Log::Debug, "syncdisk delete file as ttl is expired url is ", key + " " + std::to_string(expiry));
        expired.push_back(key);
    }
    for (const std::string& key : expired) remove(key);
}

// Writes the index file in the next frame, so that several changes in one frame need only one write.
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
            log(Log::Debug, "Flushed disk cache records to disk", "");
        } else {
            log(Log::Error, "Could NOT write file : ", folder_ + recordsFileName_);
        }
    });
}

std::optional<ExpiringCache::Hit> ExpiringCache::find(const std::string& key) {
    if (const Body body = isStoredInMemoryCache(key)) return Hit{body, MEDIUM::Memory};
    if (const Body body = isStoredInDiskCache(key)) return Hit{body, MEDIUM::Disk};
    return std::nullopt;
}

ExpiringCache::Body ExpiringCache::isStoredInMemoryCache(const std::string& key) {
    const Body body = memoryCache_.find(key, now());
    if (body) Log::getInstance()->writeLog(Log::Debug, texts_.tag, "Retrieved %s from memory cache", key.c_str());
    return body;
}

ExpiringCache::Body ExpiringCache::isStoredInDiskCache(const std::string& key) {
    const auto record = diskCacheRecords_.find(key);
    if (record == diskCacheRecords_.end()) return nullptr;
    const std::uint64_t expiry = record->second;
    const bool fresh = now() < expiry;
    if (const Body body = fresh ? readFile(key) : nullptr) {
        Log::getInstance()->writeLog(Log::Debug, texts_.tag, "Retrieved %s from disk cache", key.c_str());
        memoryCache_.add(key, body, expiry);
        return body;
    }
    if (fresh) {
        log(Log::Error, texts_.invalid, key);
    } else {
        log(Log::Debug, texts_.notFresh, key);
        deleteFile(encodeFilename(key));
    }
    diskCacheRecords_.erase(record);
    noteChangedRecords();
    return nullptr;
}

void ExpiringCache::store(const std::string& key, Body body, std::uint64_t expiry,
                          std::function<void(const std::string&)> done) {
    worker_.post([this, key, body = std::move(body), expiry, done = std::move(done)]() mutable {
        const bool written = writeFile(key, *body);
        main_thread_.post([=, this, done = std::move(done)] { done(enter(key, body, expiry, written)); });
    });
}

// Called after store() has tried to write the file. Adds the body to the memory cache and, if the file was written, to
// the disk cache. Returns the path for the callback of store().
std::string ExpiringCache::enter(const std::string& key, Body body, std::uint64_t expiry, bool written) {
    const std::string path = folder_ + encodeFilename(key);
    if (written && access(path.c_str(), F_OK) != 0) return folder_;  // The file has already been removed again.
    storeInMemoryCache(key, std::move(body), expiry);
    if (!written) return folder_;
    storeInDiskCache(key, expiry);
    return path;
}

void ExpiringCache::storeInMemoryCache(const std::string& key, Body body, std::uint64_t expiry) {
    memoryCache_.add(key, std::move(body), expiry);
    log(Log::Debug, "Added to memory cache : ", key);
}

void ExpiringCache::storeInDiskCache(const std::string& key, std::uint64_t expiry) {
    diskCacheRecords_[key] = expiry;
    noteChangedRecords();
    log(Log::Debug, "Added to disk cache : ", key);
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
        log(Log::Error, texts_.couldNotRead, path);
        return nullptr;
    }
    log(Log::Debug, texts_.read, path);
    return std::make_shared<const std::string>(std::move(*bytes));
}

bool ExpiringCache::writeFile(const std::string& key, const std::string& bytes) const {
    const std::string path = folder_ + encodeFilename(key);
    // A key with a line break cannot be saved, because the index file has one line for each key.
    if (key.find('\n') != std::string::npos || !replaceFile(path, bytes)) {
        log(Log::Error, "Could NOT write file : ", path);
        return false;
    }
    log(Log::Debug, texts_.wrote, path);
    return true;
}

void ExpiringCache::deleteFile(const std::string& name) const {
    const std::string path = folder_ + name;
    if (unlink(path.c_str()) == 0) {
        log(Log::Debug, "Removed file : ", path);
    } else {
        log(Log::Error, "Error removing file : ", path);
    }
}

std::string ExpiringCache::encodeFilename(std::string_view key) { return md5(key) + ".qbimg"; }

void ExpiringCache::log(Log::LOGLEVEL level, const char* text, const std::string& what) const {
    Log::getInstance()->writeLog(level, texts_.tag, "%s%s", text, what.c_str());
}

}  // namespace quobi
