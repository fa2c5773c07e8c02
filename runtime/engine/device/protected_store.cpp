#include "engine/device/protected_store.h"

#include "engine/device/data_folder.h"

namespace engine {

void ProtectedStore::set(std::string_view key, std::string_view secret) {
    if (secret.empty()) {
        texts_.remove(key);
    } else {
        texts_.set(key, secret);
    }
    texts_.save();
}

ProtectedStore& protectedStore() {
    static auto* store = new ProtectedStore(dataFolder() + kProtectedFile);
    return *store;
}

}  // namespace engine
