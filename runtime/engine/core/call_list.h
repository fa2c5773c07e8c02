#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

class Object;

// A list of items that every frame step calls in the order in which they were added. Items may be added and removed
// while `forEach` runs: an added item is first called by the next `forEach`, and a removed item is not called again.
// The item that is being called stays alive until it returns. Every item belongs to an owner. The items are indexed by
// owner, so finding them stays fast in a long list.
template <typename T>
class CallList {
public:
    void add(const Object* owner, std::shared_ptr<T> item) {
        items_.emplace_hint(items_.end(), next_, std::move(item));
        numbers_.emplace(owner, next_++);
    }

    int count() const { return static_cast<int>(items_.size()); }

    template <typename Predicate>
    bool contains(const Object* owner, Predicate predicate) const {
        const auto [first, end] = numbers_.equal_range(owner);
        return std::any_of(first, end, [&](const auto& entry) { return predicate(*items_.at(entry.second)); });
    }

    // Returns the removed items, so that they are destroyed after the removal. Their destructors may use this list.
    template <typename Predicate>
    std::vector<std::shared_ptr<T>> remove(const Object* owner, Predicate predicate) {
        std::vector<std::shared_ptr<T>> removed;
        const auto [first, end] = numbers_.equal_range(owner);
        for (auto entry = first; entry != end;) {
            const auto item = items_.find(entry->second);
            const bool goes = predicate(*item->second);
            if (goes) removed.push_back(std::move(item->second));
            if (goes) items_.erase(item);
            entry = goes ? numbers_.erase(entry) : std::next(entry);
        }
        return removed;
    }

    template <typename Function>
    void callEach(Function function) {
        const Number end = next_;
        for (auto place = items_.begin(); place != items_.end() && place->first < end;) {
            const Number number = place->first;
            // The copied pointer keeps the item alive during the call. The call and the destruction of the item may
            // remove other items, so the next item is looked up by number.
            function(*std::shared_ptr(place->second));
            place = items_.upper_bound(number);
        }
    }

private:
    using Number = std::uint64_t;
    Number next_ = 0;
    std::map<Number, std::shared_ptr<T>> items_;
    std::multimap<const Object*, Number> numbers_;
};

}  // namespace engine
