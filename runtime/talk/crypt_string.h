#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace talk_base {

// A password or token. Its memory is wiped when it is cleared, reassigned or destroyed. It has no output operator, so
// that it is not logged by mistake. The copies that CopyTo and PlainText create are not wiped.
class CryptString {
public:
    CryptString() = default;
    explicit CryptString(std::string_view text) : secret_(text.begin(), text.end()) {}
    CryptString(const CryptString&) = default;
    CryptString(CryptString&&) noexcept = default;
    CryptString& operator=(CryptString other) noexcept {
        secret_.swap(other.secret_);
        return *this;
    }

    size_t GetLength() const { return secret_.size(); }
    // Copies GetLength() bytes, without a terminating zero.
    void CopyTo(char* buffer) const;
    std::string PlainText() const { return {secret_.begin(), secret_.end()}; }
    void Clear() { *this = CryptString(); }

private:
    template <class T>
    struct WipingAllocator {
        using value_type = T;
        WipingAllocator() = default;
        template <class U>
        WipingAllocator(const WipingAllocator<U>&) {}
        T* allocate(size_t count) { return std::allocator<T>().allocate(count); }
        void deallocate(T* memory, size_t count) {
            Wipe(memory, count * sizeof(T));
            std::allocator<T>().deallocate(memory, count);
        }
        bool operator==(const WipingAllocator&) const { return true; }
    };
    static void Wipe(void* memory, size_t length);

    std::vector<char, WipingAllocator<char>> secret_;
};

}  // namespace talk_base
