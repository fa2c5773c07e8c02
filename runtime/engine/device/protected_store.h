#pragma once

#include "engine/device/key_value_file.h"

// Stores secrets by key: engine::protectedStore().get("pass"). Each change is saved at once, in a file that only the
// user may read. If saving fails, the next frame step tries again. Secrets are never logged. Callable from every
// thread.
namespace engine {

class ProtectedStore {
public:
    explicit ProtectedStore(const std::string& path) : file_(path) {}

    // Returns "" if the key does not exist.
    std::string get(std::string_view key) const { return file_.get(key).value_or(""); }

    // An empty secret removes the key.
    void set(std::string_view key, std::string_view secret);

    bool flush() { return file_.save(); }  // false if a change could not be saved

    void open(const std::string& path) { file_.open(path); }

private:
    KeyValueFile file_;
};

inline constexpr char kProtectedFile[] = "protected";  // in the data folder
ProtectedStore& protectedStore();

}  // namespace engine
