#pragma once

#include <functional>
#include <utility>

namespace roles {

// Stores one function until a new scene is ready, and then runs it.
class PendingCallback {
public:
    void setIfEmpty(std::function<void()> callback) {
        if (!callback_) callback_ = std::move(callback);
    }
    void replace(std::function<void()> callback) { callback_ = std::move(callback); }
    void clear() { callback_ = nullptr; }
    void run() {
        if (const auto callback = std::exchange(callback_, nullptr)) callback();
    }

private:
    std::function<void()> callback_;
};

}  // namespace roles
