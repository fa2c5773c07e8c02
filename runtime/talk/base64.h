#pragma once

#include <string>
#include <string_view>

namespace talk_base {

// RFC 4648 with "=" at the end, on one line.
std::string Base64Encode(std::string_view bytes);

enum class Base64Mode {
    Strict,  // only white space is skipped; the fill must be there
    Lax,     // whatever is foreign is skipped; the fill may be missing
};

struct Base64Decoded {
    std::string bytes;  // up to the first fault
    bool valid = false;
};

Base64Decoded Base64Decode(std::string_view text, Base64Mode mode);

}  // namespace talk_base
