/*
 * Looks a key up in memory first, then in a map of expiry times, whose keys lead to files named
 * after their hashes. A stored body goes to the worker thread, which writes the file, and from
 * there to the main thread, which enters it in the caches, so a record is added only after its
 * file was written. Later changes of the map are made under expiryTimesMutex_ and request a
 * rewrite of the index. worker_ is the last member and is therefore destroyed first, while the
 * members that its waiting functions use still exist.
 */
#include "platform/web/expiring_cache.h"

#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <set>
#include <sstream>
#include <utility>
#include <vector>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/text/md5.h"

namespace quobi {
namespace {

std::uint64_t now() { return static_cast<std::uint64_t>(engine::unixTime()); }

// Reads a line in the form "KEY EXPIRY". The key may contain spaces. An invalid expiry time is read as 0, so that the
// file counts as expired.
std::optional<std::pair<std::string, std::uint64_t>> readRecord(const std::string& line) {
    // The last space separates the two parts: "a b 1700" gives the key "a b" and the expiry 1700.
    // A line that starts with its only space has no key and is rejected.
    const std::size_t blank = line.rfind(' ');
    if (blank == std::string::npos || blank == 0) return std::nullopt;
    std::uint64_t expiry = 0;
    const char* end = line.data() + line.size();
    // "12x" stops before the end and counts as 0. A missing or overflowing number does reach the
    // end, but from_chars() then leaves `expiry` at its initial 0.
    const bool isNumber = std::from_chars(line.data() + blank + 1, end, expiry).ptr == end;
    return std::pair(line.substr(0, blank), isNumber ? expiry : 0);
}

// A key with a line break cannot be saved, because the index file has one line for each key.
bool canBeSaved(const std::string& key) { return key.find('\n') == std::string::npos; }

}  // namespace

ExpiringCache::ExpiringCache(std::string recordsFileName, const LogMessages& logMessages)
    : folder_(engine::writableFolder()), recordsFileName_(std::move(recordsFileName)), logMessages_(logMessages) {
    // The records must be read first, because sanitizeDiskFiles() finds expired files only through
    // them.
    readDiskCacheRecords();
    sanitizeDiskFiles();
}

void ExpiringCache::readDiskCacheRecords() {
    const std::string path = folder_ + recordsFileName_;
    if (!engine::fileExists(path)) {
        log(Log::Error, "Error in opening records file for syncing", "");
        log(Log::Error, "Error in opening disk cache file", "");
        return;
    }
    std::istringstream lines(engine::readFile(path));
    // Held for the whole loop. A rewrite scheduled below may start on the worker thread at once,
    // and formatRecords() must wait until the map is complete, or the new index would lose the
    // lines not yet read.
    const std::lock_guard lock(expiryTimesMutex_);
    for (std::string line; std::getline(lines, line);) {
        const auto record = readRecord(line);
        // insert() keeps the first of two lines with the same key. Unreadable and duplicate lines
        // disappear from the file with the rewrite.
        if (!record || !diskCacheExpiryTimes_.insert(*record).second) scheduleIndexWrite();
    }
    log(Log::Debug, "Read disk cache records from disk", "");
}

void ExpiringCache::sanitizeDiskFiles() {
    log(Log::Debug, "syncdisk called with filePath as ", folder_ + recordsFileName_);
    std::vector<std::string> expired;
    for (const auto& [key, expiry] : diskCacheExpiryTimes_) {
        // A file whose expiry is exactly now survives this check, but isStoredInDiskCache()
        // already treats it as expired.
        if (expiry >= now()) continue;
        log(Log::Debug, "syncdisk delete file as ttl is expired url is ", key + " " + std::to_string(expiry));
        expired.push_back(key);
    }
    // Done in a second loop, because remove() erases from the map and would invalidate the
    // iterator of the first one.
    for (const std::string& key : expired) remove(key);
}

// The worker thread writes the index after all files that are waiting now. So it does not write the index again for
// each of them.
void ExpiringCache::scheduleIndexWrite() {
    if (!isIndexWriteScheduled_.exchange(true)) worker_.post([this] { writeDiskCacheRecords(); });
}

void ExpiringCache::writeDiskCacheRecords() {
    // Reset before the records are formatted. A change made during the write then schedules
    // another one; with a later reset, that change could stay out of the index.
    isIndexWriteScheduled_ = false;
    // After a failure nothing is retried until the next change of the records schedules a write.
    if (replaceFile(folder_ + recordsFileName_, formatRecords())) {
        log(Log::Debug, "Flushed disk cache records to disk", "");
    } else {
        log(Log::Error, "Could NOT write file : ", folder_ + recordsFileName_);
    }
}

// Builds the whole text under the lock, so that the main thread never has to wait for the slower
// disk write that follows.
std::string ExpiringCache::formatRecords() {
    const std::lock_guard lock(expiryTimesMutex_);
    std::string lines;
    for (const auto& [key, expiry] : diskCacheExpiryTimes_) {
        lines.append(key).append(" ").append(std::to_string(expiry)).append("\n");
    }
    return lines;
}

std::optional<ExpiringCache::CachedBody> ExpiringCache::find(const std::string& key) {
    if (const Body body = isStoredInMemoryCache(key)) return CachedBody{body, MEDIUM::Memory};
    if (const Body body = isStoredInDiskCache(key)) return CachedBody{body, MEDIUM::Disk};
    return std::nullopt;
}

ExpiringCache::Body ExpiringCache::isStoredInMemoryCache(const std::string& key) {
    const Body body = memoryCache_.find(key, now());
    if (body) Log::getInstance()->writeLog(Log::Debug, logMessages_.tag, "Retrieved %s from memory cache", key.c_str());
    return body;
}

// A hit is also added to the memory cache, so that later calls need not read the file. In the
// other cases the record is dropped: an expired file is deleted as well, while a fresh record
// whose file cannot be read is only logged as an error.
ExpiringCache::Body ExpiringCache::isStoredInDiskCache(const std::string& key) {
    const auto record = diskCacheExpiryTimes_.find(key);
    if (record == diskCacheExpiryTimes_.end()) return nullptr;
    const std::uint64_t expiry = record->second;
    const bool fresh = now() < expiry;
    if (const Body body = fresh ? readFile(key) : nullptr) {
        Log::getInstance()->writeLog(Log::Debug, logMessages_.tag, "Retrieved %s from disk cache", key.c_str());
        memoryCache_.add(key, body, expiry);
        return body;
    }
    if (fresh) {
        log(Log::Error, logMessages_.fileInvalid, key);
    } else {
        log(Log::Debug, logMessages_.fileExpired, key);
        deleteFile(encodeFilename(key));
    }
    removeRecord(key);
    return nullptr;
}

// `body` must not be null and `done` must not be empty, because both are used unchecked. Until the
// second function has run on the main thread, find() does not see the new body.
void ExpiringCache::store(const std::string& key, Body body, std::uint64_t expiry,
                          std::function<void(const std::string&)> done) {
    worker_.post([this, key, body = std::move(body), expiry, done = std::move(done)]() mutable {
        const bool written = writeFile(key, *body);
        mainThread_.post([=, this, done = std::move(done)] { done(addToCaches(key, body, expiry, written)); });
    });
}

// Called after store() has tried to write the file. If this failed, adds the body only to the memory cache. That cache
// keeps an earlier body with the same key instead, even an expired one. Returns the path for the callback of store().
std::string ExpiringCache::addToCaches(const std::string& key, Body body, std::uint64_t expiry, bool isFileWritten) {
    const std::string path = folder_ + encodeFilename(key);
    // remove() may run on the main thread between the write and this call. Without this check, the
    // removed body would come back into both caches.
    if (isFileWritten && access(path.c_str(), F_OK) != 0) return folder_;  // The file has already been removed again.
    storeInMemoryCache(key, std::move(body), expiry);
    if (!isFileWritten) return folder_;
    storeInDiskCache(key, expiry);
    return path;
}

void ExpiringCache::storeInMemoryCache(const std::string& key, Body body, std::uint64_t expiry) {
    memoryCache_.add(key, std::move(body), expiry);
    log(Log::Debug, "Added to memory cache : ", key);
}

void ExpiringCache::storeInDiskCache(const std::string& key, std::uint64_t expiry) {
    {
        // The worker thread may be formatting the index at this moment. The block ends the lock
        // before the write is scheduled.
        const std::lock_guard lock(expiryTimesMutex_);
        diskCacheExpiryTimes_[key] = expiry;
    }
    scheduleIndexWrite();
    log(Log::Debug, "Added to disk cache : ", key);
}

void ExpiringCache::addFile(const std::string& key, const std::string& path, std::uint64_t expiry) {
    // rename() replaces an existing file in one step, but works only within one file system. If it
    // fails, the file stays at `path` and the cache is unchanged.
    if (!canBeSaved(key) || std::rename(path.c_str(), (folder_ + encodeFilename(key)).c_str()) != 0) return;
    // The old body must go, because find() asks the memory cache first and would keep returning
    // it.
    memoryCache_.remove(key);
    storeInDiskCache(key, expiry);
}

void ExpiringCache::remove(const std::string& key) {
    deleteFile(encodeFilename(key));
    removeFromCaches(key);
}

void ExpiringCache::removeFile(const std::string& name) {
    deleteFile(name);
    if (!isReservedFileName(name)) return;
    const auto record =
        std::ranges::find(diskCacheExpiryTimes_, name, [](const auto& each) { return encodeFilename(each.first); });
    // The key is copied, because the record that holds it is destroyed during the call.
    if (record != diskCacheExpiryTimes_.end()) removeFromCaches(std::string(record->first));
}

void ExpiringCache::removeOldFiles() {
    std::set<std::string> cachedFiles;
    // The names are collected here, so that the worker thread gets its own set and does not read
    // the map. The qualified name below is needed, because the method hides the free function.
    for (const auto& [key, expiry] : diskCacheExpiryTimes_) cachedFiles.insert(encodeFilename(key));
    worker_.post([cachedFiles = std::move(cachedFiles)] { quobi::removeOldFiles(cachedFiles); });
}

void ExpiringCache::removeFromCaches(const std::string& key) {
    memoryCache_.remove(key);
    removeRecord(key);
}

void ExpiringCache::removeRecord(const std::string& key) {
    const std::lock_guard lock(expiryTimesMutex_);
    // Scheduling under the lock cannot block: the worker thread takes the mutex only in
    // formatRecords(), and waits there until this method returns.
    if (diskCacheExpiryTimes_.erase(key) > 0) scheduleIndexWrite();
}

ExpiringCache::Body ExpiringCache::readFile(const std::string& key) const {
    const std::string path = folder_ + encodeFilename(key);
    auto bytes = engine::tryReadFile(path);
    if (!bytes) {
        log(Log::Error, logMessages_.readFailed, path);
        return nullptr;
    }
    log(Log::Debug, logMessages_.fileRead, path);
    return std::make_shared<const std::string>(std::move(*bytes));
}

bool ExpiringCache::writeFile(const std::string& key, const std::string& bytes) const {
    const std::string path = folder_ + encodeFilename(key);
    if (!canBeSaved(key) || !replaceFile(path, bytes)) {
        log(Log::Error, "Could NOT write file : ", path);
        return false;
    }
    log(Log::Debug, logMessages_.fileWritten, path);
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

// The name depends only on the key, so the index does not have to store it.
std::string ExpiringCache::encodeFilename(std::string_view key) { return md5(key) + ".qbimg"; }

void ExpiringCache::log(Log::LOGLEVEL level, const char* text, const std::string& detail) const {
    // The texts are passed as arguments and not as the format, so a percent sign in a URL is
    // printed unchanged.
    Log::getInstance()->writeLog(level, logMessages_.tag, "%s%s", text, detail.c_str());
}

}  // namespace quobi
