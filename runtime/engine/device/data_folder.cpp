/*
 * Determines the folder for stored data on first use and keeps its path behind a mutex for later
 * calls. The first dataFolder() call takes the default from the environment, while setDataFolder()
 * replaces the kept path; both create the folder and its writable subfolder through
 * createDataFolder(). After a change, the settings and the protected store are opened again, since
 * their files are in this folder.
 */
#include "engine/device/data_folder.h"

#include "engine/device/device_log.h"
#include "engine/device/files.h"
#include "engine/device/protected_store.h"
#include "engine/device/settings.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <mutex>

namespace engine {
namespace {

namespace fs = std::filesystem;

// The settings and secrets are outside this subfolder, because downloaded archives are unpacked here and could
// overwrite them.
constexpr char kWritableSubfolder[] = "files/";

struct DataFolderState {
    std::mutex mutex;
    std::string folder;
};

DataFolderState& dataFolderState() {
    // Never deleted, so that destructors of static objects can still ask for the folder while the
    // program exits.
    static auto* place = new DataFolderState;
    return *place;
}

std::string environmentVariable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

fs::path defaultDataFolder() {
    if (const auto named = environmentVariable(kDataFolderVariable); !named.empty()) return named;
    if (const auto data = environmentVariable("XDG_DATA_HOME"); !data.empty()) return fs::path(data) / "quiz";
    auto home = environmentVariable("HOME");
    if (home.empty()) {
        if (const passwd* user = getpwuid(getuid())) home = user->pw_dir;
    }
    return fs::path(home) / ".local/share/quiz";
}

std::string createDataFolder(const fs::path& folder) {
    std::error_code error;
    // Appending "" adds the final slash, which callers need because they append names directly:
    // "/tmp/a/../b" becomes "/tmp/b/".
    const auto path = (fs::absolute(folder, error) / "").lexically_normal();
    fs::create_directories(path / kWritableSubfolder, error);
    if (error) writeDeviceLog(LogPriority::Error, "files", "cannot make " + path.string() + ": " + error.message());
    return path.string();
}

}  // namespace

std::string dataFolder() {
    const std::lock_guard lock(dataFolderState().mutex);
    if (dataFolderState().folder.empty()) dataFolderState().folder = createDataFolder(defaultDataFolder());
    return dataFolderState().folder;
}

void setDataFolder(const std::string& folder) {
    {
        // The lock must end with this block, because dataFolder() below locks the same mutex,
        // which is not recursive.
        const std::lock_guard lock(dataFolderState().mutex);
        dataFolderState().folder = createDataFolder(folder);
    }
    settings().open(dataFolder() + kSettingsFile);
    protectedStore().open(dataFolder() + kProtectedFile);
}

std::string writableFolder() { return dataFolder() + kWritableSubfolder; }

}  // namespace engine
