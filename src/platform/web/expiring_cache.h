#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "platform/log.h"
#include "platform/threads/main_thread_dispatcher.h"
#include "platform/threads/worker.h"
#include "platform/web/lru_body_cache.h"
#include "platform/web/qb_request.h"

namespace quobi {

// Caches downloaded bodies until they expire. They are kept in memory and as files in the writable folder. An index
// file lists the cached files, so that they can be found after a restart. Main thread only. Files are written on a
// worker thread, so that the main thread does not wait for the disk.
class ExpiringCache {
public:
    using Body = LruBodyCache::Body;

    static constexpr std::size_t kMaxMemoryBytes = 32 << 20;

    // The log tag and the beginnings of the log lines. A path or URL follows in each line.
    struct LogMessages {
        const char* tag;
        const char* readFailed;
        const char* fileRead;
        const char* fileWritten;
        const char* fileInvalid;
        const char* fileExpired;
    };

    struct CachedBody {
        Body body;
        MEDIUM medium;
    };

    // Reads the index file and removes all expired files.
    ExpiringCache(std::string recordsFileName, const LogMessages& logMessages);

    std::optional<CachedBody> find(const std::string& key);

    // Writes the body to a file, adds the body to the cache, and then calls `done` with the path of the file. If the
    // file could not be written or has already been removed again, the path is only its folder. `expiry` is in seconds
    // since 1970.
    void store(const std::string& key, Body body, std::uint64_t expiry,
               std::function<void(const std::string& path)> done);
    // Moves a file into the cache. It replaces the body that is already cached under this key.
    void addFile(const std::string& key, const std::string& path, std::uint64_t expiry);
    void remove(const std::string& key);
    // Deletes the file with this name from the folder. If it contains a cached body, also removes the body from the
    // cache.
    void removeFile(const std::string& name);
    // Calls quobi::removeOldFiles() on the worker thread, and keeps the files of this cache.
    void removeOldFiles();

    static std::string encodeFilename(std::string_view key);
    const std::string& folder() const { return folder_; }

private:
    void readDiskCacheRecords();
    void sanitizeDiskFiles();
    void scheduleIndexWrite();
    void writeDiskCacheRecords();  // called on the worker thread
    std::string formatRecords();   // called on the worker thread

    // The following two functions return the body, or null if it is missing or has expired.
    Body isStoredInMemoryCache(const std::string& key);
    Body isStoredInDiskCache(const std::string& key);

    std::string addToCaches(const std::string& key, Body body, std::uint64_t expiry, bool isFileWritten);
    void storeInMemoryCache(const std::string& key, Body body, std::uint64_t expiry);
    void storeInDiskCache(const std::string& key, std::uint64_t expiry);  // The file must already exist.
    void removeFromCaches(const std::string& key);
    void removeRecord(const std::string& key);

    Body readFile(const std::string& key) const;
    bool writeFile(const std::string& key, const std::string& bytes) const;  // called on the worker thread
    void deleteFile(const std::string& name) const;
    void log(Log::LOGLEVEL level, const char* text, const std::string& detail) const;

    const std::string folder_, recordsFileName_;
    const LogMessages logMessages_;
    LruBodyCache memoryCache_{kMaxMemoryBytes};
    // The expiry time of each cached file. Only the main thread changes it. The worker thread reads it for the index.
    std::map<std::string, std::uint64_t> diskCacheExpiryTimes_;
    std::mutex expiryTimesMutex_;  // locked for each change, and while the worker thread reads
    std::atomic<bool> isIndexWriteScheduled_ = false;
    const MainThreadDispatcher mainThread_;
    Worker worker_;
};

}  // namespace quobi
