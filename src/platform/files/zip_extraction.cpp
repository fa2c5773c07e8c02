#include "platform/files/zip_extraction.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>
#include <span>

#include "engine/device/files.h"
#include "platform/files/writable_files.h"
#include "platform/log.h"
#include "platform/threads/post_on_main_thread.h"

namespace quobi {
namespace {

constexpr char kTag[] = "DeviceHelper";
constexpr ZPOS64_T kMaxUnpackedBytes = 256 << 20;  // total size of all unpacked entries
constexpr ZPOS64_T kMaxEntries = 20'000;
// Size of an entry's record in the central directory, without its name, extra field and comment.
constexpr ZPOS64_T kDirectoryRecordBytes = 46;

// Returns true if the archive has no entries. minizip reports such an archive as damaged, because its only record is at
// the very start of the file.
bool isEmptyArchive(const std::string& path) {
    const std::string expected = "PK\5\6" + std::string(16, '\0');  // end record, in which all counts and sizes are 0
    std::array<char, 22> record{};
    std::ifstream file(path, std::ios::binary);
    return file.read(record.data(), record.size()) &&
           std::ranges::equal(expected, std::span(record).first(expected.size()));
}

class ZipExtraction {
public:
    explicit ZipExtraction(const std::string& zipPath) : path_(zipPath), archive_(unzOpen64(zipPath.c_str())) {}

    bool extractAll() {
        Log::getInstance()->writeLog(Log::Debug, kTag, "zip file name is %s", path_.c_str());
        if (!archive_ && isEmptyArchive(path_)) return true;
        if (!archive_) return fail("can not open zip file " + path_);
        unz_global_info64 info;
        if (unzGetGlobalInfo64(archive_.get(), &info) != UNZ_OK) {
            return fail("can not read file global info of " + path_);
        }
        if (info.number_entry > kMaxEntries) return failAsTooLarge();
        Log::getInstance()->writeLog(Log::Debug, kTag, "start uncompressing");
        for (ZPOS64_T i = 0; i < info.number_entry; ++i) {
            if (i > 0 && unzGoToNextFile(archive_.get()) != UNZ_OK) return fail("can not read next file");
            if (!extractEntry(i == 0)) return false;
        }
        if (hasUndeclaredEntry(info.number_entry)) return fail("can not read file global info of " + path_);
        Log::getInstance()->writeLog(Log::Debug, kTag, "end uncompressing");
        return true;
    }

    const std::string& rootPath() const { return rootPath_; }

private:
    struct CloseArchive {
        void operator()(void* archive) const { unzClose(archive); }
    };

    static bool fail(const std::string& reason) {
        Log::getInstance()->writeLog(Log::Debug, kTag, "%s", reason.c_str());
        return false;
    }

    bool failAsTooLarge() const {
        Log::getInstance()->writeLog(Log::Error, kTag, "zip file is too large to unpack: %s", path_.c_str());
        return false;
    }

    // Returns true if the archive contains more entries than it declares. minizip trusts the declared number. Call this
    // function after the last declared entry has been extracted.
    bool hasUndeclaredEntry(ZPOS64_T declaredCount) {
        unz_file_info64 last;
        if (unzGetCurrentFileInfo64(archive_.get(), &last, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return false;
        if (declaredCount == 0) return true;
        const ZPOS64_T length =
            kDirectoryRecordBytes + last.size_filename + last.size_file_extra + last.size_file_comment;
        return unzSetOffset64(archive_.get(), unzGetOffset64(archive_.get()) + length) == UNZ_OK;
    }

    bool extractEntry(bool isFirst) {
        std::array<char, 512> buffer{};
        unz_file_info64 info;
        // minizip truncates a name that does not fit into the buffer, and adds no terminating zero. Such a name is
        // rejected.
        if (unzGetCurrentFileInfo64(archive_.get(), &info, buffer.data(), buffer.size(), nullptr, 0, nullptr, 0) !=
                UNZ_OK ||
            info.size_filename >= buffer.size()) {
            return fail("can not read file info");
        }
        const std::string entry = buffer.data();
        const std::string name = entry.substr(entry.rfind('/') + 1);
        const std::string path = folder_ + name;
        if (isFirst) rootPath_ = path.ends_with('/') ? path.substr(0, path.size() - 1) : path;
        if (entry.ends_with('/') && info.uncompressed_size == 0) return true;  // Folders are not created.
        if (name.empty() || name == ".." || isReservedFileName(name))
            return fail("can not open destination file " + path);
        // For some compression methods that it does not support, minizip returns the bytes without unpacking them. Such
        // entries are rejected.
        if (info.compression_method != 0 && info.compression_method != Z_DEFLATED) {
            return fail("can not open file " + entry);
        }
        if (info.uncompressed_size > bytesLeft_) return failAsTooLarge();
        bytesLeft_ -= info.uncompressed_size;

        TemporaryFile draft(path + ".new");
        if (!writeEntry(entry, info.uncompressed_size, draft.path())) return false;
        return draft.renameTo(path) || fail("can not open destination file " + path);
    }

    // Unpacks one entry into the file `path`. minizip does not report an entry that is shorter than its declared size,
    // so this function checks the size.
    bool writeEntry(const std::string& entry, ZPOS64_T declaredSize, const std::string& path) {
        std::ofstream file(path, std::ios::binary);
        if (!file) return fail("can not open destination file " + path);
        if (unzOpenCurrentFile(archive_.get()) != UNZ_OK) return fail("can not open file " + entry);
        std::array<char, 8192> chunk;
        ZPOS64_T size = 0;
        int result = 0;
        while (file && (result = unzReadCurrentFile(archive_.get(), chunk.data(), chunk.size())) > 0) {
            file.write(chunk.data(), result);
            size += result;
        }
        const int closed = unzCloseCurrentFile(archive_.get());
        file.close();
        if (!file) return fail("can not write file " + path);
        if (result == UNZ_OK) result = size == declaredSize ? closed : UNZ_BADZIPFILE;
        return result == UNZ_OK || fail("can not read zip file " + entry + ", error code is " + std::to_string(result));
    }

    const std::string path_;
    const std::string folder_ = engine::writableFolder();
    std::unique_ptr<void, CloseArchive> archive_;
    std::string rootPath_;
    ZPOS64_T bytesLeft_ = kMaxUnpackedBytes;
};

}  // namespace

void extractZip(const std::string& zipPath, std::function<void(bool, std::string)> callback) {
    ZipExtraction extraction(zipPath);
    const bool success = extraction.extractAll();
    buzz::PostOnMainThread::PostToMain(std::move(callback), success, extraction.rootPath());
}

}  // namespace quobi
