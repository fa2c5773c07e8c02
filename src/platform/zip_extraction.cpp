/*
 * Unpacks a zip archive into the app's writable folder and reports the outcome on the main thread.
 * An Extraction opens the archive, walks through its entries in order and stops at the first one
 * that fails. Folders inside the archive are flattened: only the last part of an entry's name
 * decides where it lands. The unpacking itself runs on the thread that calls extractZip.
 */
#include "platform/zip_extraction.h"

#include <minizip/unzip.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <fstream>
#include <memory>
#include <string_view>

#include "engine/device/files.h"
#include "platform/log.h"
#include "platform/post_on_main_thread.h"

namespace quobi {
namespace {

constexpr char kTag[] = "DeviceHelper";

// Also the files that belong to one of them, as a database's journal.
bool isOwnFile(std::string_view name) {
    // Compared as prefixes, so "PurchaseDb-journal" is refused along with "PurchaseDb".
    constexpr std::string_view ours[] = {"webcache.data", "imagecache.data", "PurchaseDb", "chat_bd_test.sqlite"};
    return std::any_of(std::begin(ours), std::end(ours), [&](auto own) { return name.starts_with(own); }) ||
           name.ends_with(".qbimg") || name.ends_with(".log.txt");
}

// minizip takes an archive without entries for a damaged one, as its only record lies at the very start.
bool isEmptyArchive(const std::string& path) {
    // The zeros matter for a missing or shorter file: bytes that are not read stay zero, so the
    // comparison fails and run() reports an error.
    std::array<char, 4> start{};
    std::ifstream(path, std::ios::binary).read(start.data(), start.size());
    return std::string_view(start.data(), start.size()) == "PK\5\6";
}

class Extraction {
public:
    explicit Extraction(const std::string& zipPath) : path_(zipPath), archive_(unzOpen64(zipPath.c_str())) {}

    bool run() {
        Log::getInstance()->writeLog(4, kTag, "zip file name is %s", path_.c_str());
        // An archive without entries counts as a success, and root() stays empty.
        if (!archive_ && isEmptyArchive(path_)) return true;
        if (!archive_) return fail("can not open zip file " + path_);
        unz_global_info64 info;
        if (unzGetGlobalInfo64(archive_.get(), &info) != UNZ_OK) {
            return fail("can not read file global info of " + path_);
        }
        Log::getInstance()->writeLog(4, kTag, "start uncompressing");
        for (ZPOS64_T i = 0; i < info.number_entry; ++i) {
            // Opening the archive already selects its first entry, so the move to the next one
            // starts with the second round.
            if (i > 0 && unzGoToNextFile(archive_.get()) != UNZ_OK) return fail("can not read next file");
            if (!extractEntry(i == 0)) return false;
        }
        Log::getInstance()->writeLog(4, kTag, "end uncompressing");
        return true;
    }

    const std::string& root() const { return root_; }

private:
    // Lets unique_ptr close the archive on each way out of an extraction. It is not called for a
    // null handle.
    struct CloseArchive {
        void operator()(void* archive) const { unzClose(archive); }
    };

    static bool fail(const std::string& reason) {
        Log::getInstance()->writeLog(4, kTag, "%s", reason.c_str());
        return false;
    }

    bool extractEntry(bool first) {
        std::array<char, 512> buffer{};
        unz_file_info64 info;
        // A name that fills the buffer arrives cut off and without its end.
        if (unzGetCurrentFileInfo64(archive_.get(), &info, buffer.data(), buffer.size(), nullptr, 0, nullptr, 0) !=
                UNZ_OK ||
            info.size_filename >= buffer.size()) {
            return fail("can not read file info");
        }
        const std::string entry = buffer.data();
        // For "pack/img/a.png" the name is "a.png". Without a slash, rfind returns npos, and
        // adding 1 wraps it to 0, so the whole entry is the name.
        const std::string name = entry.substr(entry.rfind('/') + 1);
        const std::string path = folder_ + name;
        // If the first entry is a folder such as "pack/", its name is empty and root_ becomes the
        // writable folder without a closing slash. If it is a file, root_ is the path of that
        // file.
        if (first) root_ = path.ends_with('/') ? path.substr(0, path.size() - 1) : path;
        if (entry.ends_with('/')) return true;  // folders are not reproduced
        if (name.empty() || name == ".." || isOwnFile(name)) return fail("can not open destination file " + path);
        return writeEntry(entry, path);
    }

    bool writeEntry(const std::string& entry, const std::string& path) {
        if (unzOpenCurrentFile(archive_.get()) != UNZ_OK) return fail("can not open file " + entry);
        std::FILE* file = std::fopen(path.c_str(), "wbe");
        if (!file) {
            unzCloseCurrentFile(archive_.get());
            return fail("can not open destination file " + path);
        }
        std::array<char, 8192> chunk;
        bool written = true;
        int size;
        while ((size = unzReadCurrentFile(archive_.get(), chunk.data(), chunk.size())) > 0 && written) {
            written = std::fwrite(chunk.data(), 1, size, file) == static_cast<std::size_t>(size);
        }
        // Closing writes out what is still buffered, so a full disk may show up only here. fclose
        // stands first in the condition, so the file is closed after a short write too.
        if (std::fclose(file) != 0 || !written) {
            std::remove(path.c_str());
            unzCloseCurrentFile(archive_.get());
            return fail("can not write file " + path);
        }
        const int closed = unzCloseCurrentFile(archive_.get());  // tells a wrong checksum
        if (size == 0 && closed == UNZ_OK) return true;
        Log::getInstance()->writeLog(4, kTag, "can not read zip file %s, error code is %d", entry.c_str(),
                                     size < 0 ? size : closed);
        return false;
    }

    const std::string path_;
    const std::string folder_ = engine::writableFolder();
    std::unique_ptr<void, CloseArchive> archive_;
    std::string root_;
};

}  // namespace

void extractZip(const std::string& zipPath, std::function<void(bool, std::string)> callback) {
    Extraction extraction(zipPath);
    const bool success = extraction.run();
    buzz::PostOnMainThread::PostToMain(std::move(callback), success, extraction.root());
}

}  // namespace quobi
