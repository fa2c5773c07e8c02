#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace engine {

// What the frame step calls in the order in which it was started. Items may come and go while they are
// being called: a new one waits for the next round, a removed one is not called any more, and the one being
// called lives until it returns.
template <typename T>
class CallList {
public:
    void add(std::shared_ptr<T> item) { items_.push_back(std::move(item)); }

    int count() const { return static_cast<int>(items_.size() - std::count(items_.begin(), items_.end(), nullptr)); }

    template <typename Predicate>
    T* find(Predicate predicate) const {
        for (const auto& item : items_) {
            if (item && predicate(*item)) return item.get();
        }
        return nullptr;
    }

    // Gives the removed ones, since dropping them may call back into this list.
    template <typename Predicate>
    std::vector<std::shared_ptr<T>> remove(Predicate predicate) {
        std::vector<std::shared_ptr<T>> removed;
        for (auto& item : items_) {
            if (item && predicate(*item)) removed.push_back(std::move(item));
        }
        return removed;
    }

    template <typename Function>
    void callEach(Function function) {
        std::erase(items_, nullptr);
        const std::size_t present = items_.size();
        for (std::size_t i = 0; i < present; ++i) {
            if (const std::shared_ptr<T> item = items_[i]) function(*item);
        }
    }

private:
    std::vector<std::shared_ptr<T>> items_;
};

}  // namespace engine
