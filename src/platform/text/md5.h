#pragma once

#include <iosfwd>
#include <string>
#include <string_view>

#include "platform/text/digest.h"

namespace quobi {

// The MD5 hash of RFC 1321. It is not secure, so use it only for names and tokens that must have this format.
class MD5 {
public:
    MD5() = default;
    explicit MD5(std::string_view text);

    void init() { *this = MD5(); }
    void update(const unsigned char* input, std::size_t length) { digest_.add(input, length); }
    void update(const char* input, std::size_t length) { digest_.add(input, length); }
    void finalize() { digest_.finish(); }

    // Returns 32 lower-case hexadecimal characters, or "" before finalize().
    std::string hexdigest() const { return digest_.hex(); }

private:
    Digest digest_{Digest::Algorithm::Md5};
};

std::ostream& operator<<(std::ostream& out, const MD5& digest);

inline std::string md5(std::string_view text) { return MD5(text).hexdigest(); }

}  // namespace quobi
