/*
 * Joins the parts of a download, which lie in the writable folder under the names that
 * ExpiringCache derives from their URLs. The parts are collected in memory in the order of the
 * list and then written as one file. The part files themselves are left in place.
 */
#include "platform/files/join_splitted_file.h"

#include <algorithm>

#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/web/expiring_cache.h"

namespace quobi {
namespace {

constexpr char kTag[] = "JoinSplittedFile";

}  // namespace

JoinSplittedFile* JoinSplittedFile::getInstance() {
    static JoinSplittedFile instance;
    return &instance;
}

void JoinSplittedFile::joinWebPages(const std::vector<std::string>& partUrls, const std::string& targetUrl,
                                    const std::function<void(bool, const std::string&)>& callback) {
    std::string joined;
    // Stops at the first part that cannot be read. The bytes joined so far are then discarded,
    // because writeFile() is not called if `whole` is false.
    const bool whole = std::ranges::all_of(partUrls, [&](const std::string& url) {
        const auto part = readFile(ExpiringCache::encodeFilename(url));
        if (part) joined += *part;
        return part.has_value();
    });
    const std::string name = ExpiringCache::encodeFilename(targetUrl);
    const bool success = whole && writeFile(name, joined);
    if (callback) callback(success, success ? engine::writableFolder() + name : "");
}

std::optional<std::string> JoinSplittedFile::readFile(const std::string& name) {
    const std::string path = engine::writableFolder() + name;
    auto bytes = engine::tryReadFile(path);
    if (bytes) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "Read WebPage file : %s ", path.c_str());
    } else {
        Log::getInstance()->writeLog(Log::Error, kTag, "Could NOT read WebPage file : %s", path.c_str());
    }
    return bytes;
}

bool JoinSplittedFile::writeFile(const std::string& name, const std::string& bytes) {
    const std::string path = engine::writableFolder() + name;
    // Empty content counts as a failure. An empty list of parts therefore fails too: all_of()
    // returns true for it, but the joined text is empty.
    const bool written = !bytes.empty() && replaceFile(path, bytes);
    if (written) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "Wrote WebPage file : %s", path.c_str());
    } else {
        Log::getInstance()->writeLog(Log::Error, kTag, "Could NOT write file : %s", path.c_str());
    }
    return written;
}

}  // namespace quobi
