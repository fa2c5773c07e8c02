#pragma once

#include <cstddef>
#include <deque>

// A list that is often filled again. `clear` destroys no entries, so that they keep their allocated memory. `append`
// returns an entry with its old content, which the caller must replace completely. References to entries stay valid.
namespace engine {

template <typename Entry>
class RecyclingList {
public:
    Entry& append() { return size_++ < entries_.size() ? entries_[size_ - 1] : entries_.emplace_back(); }
    void clear() { size_ = 0; }

    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    Entry& operator[](std::size_t i) { return entries_[i]; }
    const Entry& operator[](std::size_t i) const { return entries_[i]; }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.begin() + static_cast<std::ptrdiff_t>(size_); }

private:
    std::deque<Entry> entries_;
    std::size_t size_ = 0;
};

}  // namespace engine
