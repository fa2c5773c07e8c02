/*
 * Writes each changed secret through to the file at once, using one store for the whole process.
 */
#include "engine/device/protected_store.h"

#include "engine/device/data_folder.h"

namespace engine {

void ProtectedStore::set(std::string_view key, std::string_view secret) {
    if (secret.empty()) {
        file_.remove(key);
    } else {
        file_.set(key, secret);
    }
    // Also runs if this secret is unchanged, and so retries an earlier failed save.
    file_.save();
}

ProtectedStore& protectedStore() {
    static auto* store = new ProtectedStore(dataFolder() + kProtectedFile);
    return *store;
}

}  // namespace engine
