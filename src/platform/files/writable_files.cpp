#include "platform/files/writable_files.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "engine/device/files.h"

namespace quobi {

FileDraft::~FileDraft() {
    if (!path_.empty()) unlink(path_.c_str());
}

bool FileDraft::putInPlaceOf(const std::string& target) {
    if (std::rename(path_.c_str(), target.c_str()) != 0) return false;
    path_.clear();
    return true;
}

bool replaceFile(const std::string& path, std::string_view bytes) {
    FileDraft draft(path + ".new");
    return engine::writeFile(draft.path(), bytes) && draft.putInPlaceOf(path);
}

bool isRecordFile(std::string_view name) {
    constexpr std::string_view records[] = {"webcache.data", "imagecache.data", "PurchaseDb", "chat_bd_test.sqlite"};
    return std::ranges::any_of(records, [&](auto record) { return name.starts_with(record); }) ||
           name.ends_with(".log.txt");
}

bool isOwnFile(std::string_view name) { return isRecordFile(name) || name.ends_with(".qbimg"); }

}  // namespace quobi
