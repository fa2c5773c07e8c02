#include "platform/files/join_splitted_file.h"

#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/expiring_cache.h"

namespace quobi {
namespace {

constexpr char kTag[] = "JoinSplittedFile";

std::string pathOf(const std::string& url) { return engine::writableFolder() + ExpiringCache::encodeFilename(url); }

bool readParts(const std::vector<std::string>& partUrls, std::string& joined) {
    for (const auto& url : partUrls) {
        const std::string path = pathOf(url);
        const auto part = engine::tryReadFile(path);
        if (!part) {
            Log::getInstance()->writeLog(1, kTag, "Could NOT read WebPage file : %s", path.c_str());
            return false;
        }
        joined += *part;
        Log::getInstance()->writeLog(4, kTag, "Read WebPage file : %s ", path.c_str());
    }
    return true;
}

bool writeJoined(const std::string& path, const std::string& joined) {
    const bool written = !joined.empty() && replaceFile(path, joined);
    if (written) {
        Log::getInstance()->writeLog(4, kTag, "Wrote WebPage file : %s", path.c_str());
    } else {
        Log::getInstance()->writeLog(1, kTag, "Could NOT write file : %s", path.c_str());
    }
    return written;
}

}  // namespace

JoinSplittedFile* JoinSplittedFile::getInstance() {
    static JoinSplittedFile instance;
    return &instance;
}

void JoinSplittedFile::joinWebPages(const std::vector<std::string>& partUrls, const std::string& targetUrl,
                                    const std::function<void(bool, const std::string&)>& callback) {
    const std::string path = pathOf(targetUrl);
    std::string joined;
    const bool success = readParts(partUrls, joined) && writeJoined(path, joined);
    if (callback) callback(success, success ? path : "");
}

}  // namespace quobi
