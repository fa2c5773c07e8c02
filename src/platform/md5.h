#pragma once

#include <array>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

namespace quobi {

// The digest of RFC 1321. For names and tokens that peers expect in this form; it protects nothing.
class MD5 {
public:
    MD5() { init(); }
    explicit MD5(std::string_view text);

    void init();
    void update(const unsigned char* input, std::size_t length);
    void update(const char* input, std::size_t length);
    void finalize();

    // 32 lower-case hexadecimal characters; empty until finalized.
    std::string hexdigest() const;

private:
    void transform(const unsigned char* block);

    bool finalized_;
    std::array<unsigned char, 64> buffer_;
    std::uint64_t bits_;
    std::array<std::uint32_t, 4> state_;
    std::array<unsigned char, 16> digest_;
};

std::ostream& operator<<(std::ostream& out, const MD5& digest);

inline std::string md5(std::string_view text) { return MD5(text).hexdigest(); }

}  // namespace quobi
