#pragma once

#include <cstddef>
#include <string>

namespace talk_base {

// Bytes waiting to be sent: appended behind, taken away in front. It grows without limit.
class ByteBuffer {
public:
    void Append(const char* bytes, size_t length) { bytes_.append(bytes, length); }
    const char* Data() const { return bytes_.data() + sent_; }
    size_t Length() const { return bytes_.size() - sent_; }
    void Drop(size_t length);  // the first bytes, all of them when there are fewer

private:
    std::string bytes_;
    size_t sent_ = 0;  // bytes in front that have been dropped
};

}  // namespace talk_base
