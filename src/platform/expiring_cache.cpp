#include "platform/expiring_cache.h"

#include <charconv>
#include <cstdio>
#include <sstream>

#include "engine/device/device_clock.h"
#include "engine/device/files.h"
#include "platform/log.h"
#include "platform/md5.h"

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

bool replaceFile(const std::string& path, std::string_view bytes) {
    const std::string fresh = path + ".new";
    if (engine::writeFile(fresh, bytes) && std::rename(fresh.c_str(), path.c_str()) == 0) return true;
    std::remove(fresh.c_str());
    return false;
}

ExpiringCache::ExpiringCache(std::string recordsFileName, const LogTexts& texts)
    : folder_(engine::writableFolder()), recordsFileName_(std::move(recordsFileName)), texts_(texts) {
    readRecords();
}

void ExpiringCache::readRecords() {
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
        deleteFile(record->key);
    }
    log(4, "Read disk cache records from disk", "");
    recordsOnDisk_ = diskCacheRecords_;
    if (dropped) worker_.post([this] { writeRecordsSoon(); });
}

std::optional<ExpiringCache::Hit> ExpiringCache::find(const std::string& key) {
    const auto kept = memoryCache_.find(key);
    if (kept != memoryCache_.end() && now() < kept->second.expiry) {
        Log::getInstance()->writeLog(4, texts_.tag, "Retrieved %s from memory cache", key.c_str());
        return Hit{kept->second.body, MEDIUM::Memory};
    }
    const auto record = diskCacheRecords_.find(key);
    if (record == diskCacheRecords_.end()) return std::nullopt;
    if (now() >= record->second) {
        log(4, texts_.notFresh, key);
        dropRecord(record);
        deleteFile(key);
        return std::nullopt;
    }
    const Body body = readFile(key);
    if (!body) {
        log(1, texts_.invalid, key);
        dropRecord(record);
        return std::nullopt;
    }
    Log::getInstance()->writeLog(4, texts_.tag, "Retrieved %s from disk cache", key.c_str());
    memoryCache_.try_emplace(key, Entry{body, record->second});
    return Hit{body, MEDIUM::Disk};
}

void ExpiringCache::store(const std::string& key, Body body, std::uint64_t expiry, bool replace,
                          std::function<void(const std::string&)> done) {
    if (replace) memoryCache_.erase(key);
    memoryCache_.try_emplace(key, Entry{body, expiry});
    log(4, "Added to memory cache : ", key);

    worker_.post([this, key, body, expiry, replace, done = std::move(done)]() mutable {
        const std::string path = folder_ + encodeFilename(key);
        // The records hold one address a line.
        const bool written = key.find('\n') == std::string::npos && replaceFile(path, *body);
        written ? log(4, texts_.wrote, path) : log(1, "Could NOT write file : ", path);
        if (written) {
            if (replace) recordsOnDisk_.erase(key);
            recordsOnDisk_.emplace(key, expiry);
            writeRecordsSoon();
        }
        main_thread_.post([this, key, expiry, replace, written, path, done = std::move(done)] {
            if (written) {
                if (replace) diskCacheRecords_.erase(key);
                diskCacheRecords_.emplace(key, expiry);
                log(4, "Added to disk cache : ", key);
            }
            if (done) done(written ? path : folder_);
        });
    });
}

void ExpiringCache::remove(const std::string& key) {
    deleteFile(key);
    memoryCache_.erase(key);
    if (const auto record = diskCacheRecords_.find(key); record != diskCacheRecords_.end()) dropRecord(record);
}

void ExpiringCache::dropRecord(Records::iterator record) {
    worker_.post([this, key = record->first] {
        recordsOnDisk_.erase(key);
        writeRecordsSoon();
    });
    diskCacheRecords_.erase(record);
}

// After a row of changes the file is written once.
void ExpiringCache::writeRecordsSoon() {
    if (std::exchange(writingRecords_, true)) return;
    worker_.post([this] {
        writingRecords_ = false;
        std::string lines;
        for (const auto& [key, expiry] : recordsOnDisk_) lines += key + ' ' + std::to_string(expiry) + '\n';
        if (replaceFile(folder_ + recordsFileName_, lines)) {
            log(4, "Flushed disk cache records to disk", "");
        } else {
            log(1, "Could NOT write file : ", folder_ + recordsFileName_);
        }
    });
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

void ExpiringCache::deleteFile(const std::string& key) const {
    const std::string path = folder_ + encodeFilename(key);
    if (std::remove(path.c_str()) == 0) {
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
