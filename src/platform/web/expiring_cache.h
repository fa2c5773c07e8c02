#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/log.h"
#include "platform/threads/main_thread_link.h"
#include "platform/threads/worker.h"
#include "platform/web/qb_request.h"
#include "platform/web/recent_bodies.h"

namespace quobi {

// Downloaded bodies by address, each until its time: in memory, and as files in the writable folder. A file of
// records tells after a restart which there are. For the main thread, which owns all that is known; the worker only
// writes files, so that nobody waits for the disk.
class ExpiringCache {
public:
    using Body = RecentBodies::Body;

    static constexpr std::size_t kMemoryBudget = 32 << 20;

    // How the owner's log lines begin.
    struct LogTexts {
        const char* tag;
        const char* couldNotRead;
        const char* read;
        const char* wrote;
        const char* invalid;
        const char* notFresh;
    };

    struct Hit {
        Body body;
        MEDIUM medium;
    };

    // Reads the records, and removes what has expired. Logs and the like have no record, and go after a month.
    ExpiringCache(std::string recordsFileName, const LogTexts& texts);
    ~ExpiringCache() { writeDiskCacheRecords(); }

    std::optional<Hit> find(const std::string& key);

    // `expiry` is in seconds since 1970. The body can be found from the moment in which `done` runs, which gets the
    // path of the file, or only its folder when it could not be written.
    void store(const std::string& key, Body body, std::uint64_t expiry,
               std::function<void(const std::string& path)> done);
    void remove(const std::string& key);
    // Any file of the folder; when it holds a body, that is forgotten too.
    void removeFile(const std::string& name);

    static std::string encodeFilename(std::string_view key);
    const std::string& folder() const { return folder_; }

private:
    void readDiskCacheRecords();
    void sanitizeDiskFiles();
    void noteChangedRecords();
    void writeDiskCacheRecords();

    // The body, or null when it is not there or no longer good.
    Body isStoredInMemoryCache(const std::string& key);
    Body isStoredInDiskCache(const std::string& key);

    std::string enter(const std::string& key, Body body, std::uint64_t expiry, bool written);
    void storeInMemoryCache(const std::string& key, Body body, std::uint64_t expiry);
    void storeInDiskCache(const std::string& key, std::uint64_t expiry);  // of a file that has been written
    void forget(const std::string& key);

    Body readFile(const std::string& key) const;
    bool writeFile(const std::string& key, const std::string& bytes) const;  // on the worker
    void deleteFile(const std::string& name) const;
    void log(Log::LOGLEVEL level, const char* text, const std::string& what) const;

    const std::string folder_, recordsFileName_;
    const LogTexts texts_;
    RecentBodies memoryCache_{kMemoryBudget};
    std::map<std::string, std::uint64_t> diskCacheRecords_;  // the expiry of each file
    bool recordsChanged_ = false;
    const MainThreadLink main_thread_;
    Worker worker_;
};

}  // namespace quobi
