#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

class Object;

// A list of items that every frame step visits in the order in which they were added. Items may be added and removed
// while `forEach` runs: an added item is first visited by the next `forEach`, and a removed item is not visited again.
// An item stays alive while it is being visited. Every item belongs to an owner. The items are indexed by owner, so
// finding them stays fast in a long list.
template <typename T>
class ReentrantList {
public:
    void add(const Object* owner, std::shared_ptr<T> item) {
        items_.emplace_hint(items_.end(), nextItemNumber_, std::move(item));
        itemNumbersByOwner_.emplace(owner, nextItemNumber_++);
    }

    int count() const { return static_cast<int>(items_.size()); }

    template <typename Predicate>
    bool contains(const Object* owner, Predicate predicate) const {
        const auto [first, end] = itemNumbersByOwner_.equal_range(owner);
        return std::any_of(first, end, [&](const auto& entry) { return predicate(*items_.at(entry.second)); });
    }

    // Returns the removed items, so that they are destroyed after the removal. Their destructors may use this list.
    template <typename Predicate>
    std::vector<std::shared_ptr<T>> remove(const Object* owner, Predicate predicate) {
        std::vector<std::shared_ptr<T>> removedItems;
        const auto [first, end] = itemNumbersByOwner_.equal_range(owner);
        for (auto entry = first; entry != end;) {
            const auto item = items_.find(entry->second);
            const bool matches = predicate(*item->second);
            if (matches) removedItems.push_back(std::move(item->second));
            if (matches) items_.erase(item);
            entry = matches ? itemNumbersByOwner_.erase(entry) : std::next(entry);
        }
        return removedItems;
    }

    template <typename Function>
    void forEach(Function function) {
        const ItemNumber end = nextItemNumber_;
        for (auto position = items_.begin(); position != items_.end() && position->first < end;) {
            const ItemNumber number = position->first;
            // The copied pointer keeps the item alive during the call. The call and the destruction of the item may
            // remove other items, so the next item is looked up by number.
            function(*std::shared_ptr(position->second));
            position = items_.upper_bound(number);
        }
    }

private:
    using ItemNumber = std::uint64_t;
    ItemNumber nextItemNumber_ = 0;
    std::map<ItemNumber, std::shared_ptr<T>> items_;
    std::multimap<const Object*, ItemNumber> itemNumbersByOwner_;
};

}  // namespace engine
