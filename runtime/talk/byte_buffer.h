#pragma once

#include <cstddef>
#include <string>

namespace talk_base {

// Bytes that wait to be sent. New bytes are appended at the end, and sent bytes are removed from the front. The size is
// not limited.
class ByteBuffer {
public:
    void Append(const char* bytes, size_t length) { bytes_.append(bytes, length); }
    const char* Data() const { return bytes_.data() + consumed_length_; }
    size_t Length() const { return bytes_.size() - consumed_length_; }
    // Removes the first `length` bytes, or all bytes if there are fewer.
    void Consume(size_t length);

private:
    std::string bytes_;
    size_t consumed_length_ = 0;  // bytes at the front that have been removed
};

}  // namespace talk_base
