#pragma once

#include "engine/device/text_table.h"

// Secrets by key: engine::protectedStore().get("pass"). Written at once, to a file of its own that only
// its user may read; never logged. Callable from every thread. What a full disk has refused, the frame step writes.
namespace engine {

class ProtectedStore {
public:
    explicit ProtectedStore(const std::string& path) : texts_(path) {}

    // "" when missing.
    std::string get(std::string_view key) const { return texts_.get(key).value_or(""); }

    // "" removes the key.
    void set(std::string_view key, std::string_view secret);

    bool flush() { return texts_.save(); }  // false when something is not written

    void open(const std::string& path) { texts_.open(path); }

private:
    TextTable texts_;
};

inline constexpr char kProtectedFile[] = "protected";  // in the data folder
ProtectedStore& protectedStore();

}  // namespace engine
