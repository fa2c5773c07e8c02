/*
 * Resolves file names and reads and writes whole files. Reading goes through fullPath(), which
 * looks for relative names in the assets folder, while writeFile() rejects them. The assets folder
 * is kept behind a mutex; unless setAssetsFolder() has set it, the first use derives it from the
 * location of the binary.
 */
#include "engine/device/files.h"

#include "engine/device/device_log.h"

#include <dlfcn.h>
#include <link.h>

#include <cstdio>
#include <filesystem>
#include <memory>
#include <mutex>

namespace engine {
namespace {

namespace fs = std::filesystem;

struct AssetsFolderState {
    std::mutex mutex;
    std::string folder;
};

AssetsFolderState& assetsFolderState() {
    static auto* shipped = new AssetsFolderState;
    return *shipped;
}

struct FileCloser {
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, FileCloser>;

}  // namespace

std::string programFolder() {
    Dl_info info;
    link_map* object = nullptr;
    void* extra = nullptr;
    // Asks the dynamic linker which loaded object contains this function, as it may be a shared
    // library instead of the program.
    if (dladdr1(reinterpret_cast<void*>(&programFolder), &info, &extra, RTLD_DL_LINKMAP) != 0) {
        object = static_cast<link_map*>(extra);
    }
    // The main program has an empty name in the link map; its path then comes from /proc/self/exe.
    const bool library = object && object->l_name && *object->l_name;
    std::error_code error;
    // Resolves symbolic links, so that a linked program still finds the files beside the real
    // binary.
    return fs::canonical(library ? object->l_name : "/proc/self/exe", error).parent_path() / "";
}

std::string assetsFolder() {
    const std::lock_guard lock(assetsFolderState().mutex);
    if (assetsFolderState().folder.empty()) assetsFolderState().folder = programFolder() + "assets/";
    return assetsFolderState().folder;
}

void setAssetsFolder(const std::string& folder) {
    std::error_code error;
    auto path = (fs::absolute(folder, error) / "").lexically_normal().string();
    const std::lock_guard lock(assetsFolderState().mutex);
    assetsFolderState().folder = std::move(path);
}

std::string fullPath(std::string_view name) {
    if (name.empty()) return "";
    auto path = name.front() == '/' ? std::string(name) : assetsFolder().append(name);
    std::error_code error;
    // A directory also counts as missing here.
    return fs::is_regular_file(path, error) ? path : "";
}

bool fileExists(std::string_view name) { return !fullPath(name).empty(); }

std::string readFile(std::string_view name) { return tryReadFile(name).value_or(""); }

std::optional<std::string> tryReadFile(std::string_view name) {
    const auto path = fullPath(name);
    if (path.empty()) return std::nullopt;
    const File file(std::fopen(path.c_str(), "rbe"));
    if (!file) return std::nullopt;
    std::error_code error;
    const auto size = fs::file_size(path, error);
    std::string bytes(error ? 0 : size, '\0');
    // The file may shrink after it was measured, so the count of bytes read decides: 100 measured
    // and 80 read give 80 bytes.
    bytes.resize(std::fread(bytes.data(), 1, bytes.size(), file.get()));
    if (std::ferror(file.get())) return std::nullopt;
    return bytes;
}

bool writeFile(std::string_view path, std::string_view bytes) {
    if (!path.starts_with('/')) {
        writeDeviceLog(LogPriority::Error, "files", "shipped files are not written: " + std::string(path));
        return false;
    }
    std::FILE* file = std::fopen(std::string(path).c_str(), "wbe");
    if (!file) return false;
    const bool written = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    // Closing comes first, so that it also happens after a failed write. It flushes the buffer, so
    // a full disk may show only here.
    return std::fclose(file) == 0 && written;
}

}  // namespace engine
