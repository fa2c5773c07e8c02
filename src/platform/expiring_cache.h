#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/main_thread_link.h"
#include "platform/qb_request.h"
#include "platform/worker.h"

namespace quobi {

// Writes the file beside its old self, which it then replaces. On failure the old one stays.
bool replaceFile(const std::string& path, std::string_view bytes);

// Downloaded bodies by address, each until its time: in memory, and as files in the writable folder. A file of
// records tells after a restart which there are. For the main thread, which never waits for a write.
class ExpiringCache {
public:
    using Body = std::shared_ptr<const std::string>;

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

    // Reads the records, and removes what has expired.
    ExpiringCache(std::string recordsFileName, const LogTexts& texts);

    std::optional<Hit> find(const std::string& key);

    // `expiry` is in seconds since 1970. Unless `replace` is set, what is known of the key stays as it is.
    // `done` gets the path of the file, or only its folder when it could not be written.
    void store(const std::string& key, Body body, std::uint64_t expiry, bool replace,
               std::function<void(const std::string& path)> done);
    void remove(const std::string& key);

    static std::string encodeFilename(std::string_view key);
    const std::string& folder() const { return folder_; }

private:
    struct Entry {
        Body body;
        std::uint64_t expiry;
    };
    using Records = std::map<std::string, std::uint64_t>;

    void readRecords();
    Body readFile(const std::string& key) const;
    void deleteFile(const std::string& key) const;
    void dropRecord(Records::iterator record);
    void log(int level, const char* text, const std::string& what) const;

    void writeRecordsSoon();  // on the worker

    const std::string folder_, recordsFileName_;
    const LogTexts texts_;
    std::map<std::string, Entry> memoryCache_;
    Records diskCacheRecords_;
    const MainThreadLink main_thread_;  // for what the worker posts back

    Records recordsOnDisk_;  // this and the next belong to the worker
    bool writingRecords_ = false;
    Worker worker_;
};

}  // namespace quobi
