#include "talk/byte_buffer.h"

#include <algorithm>

namespace talk_base {

void ByteBuffer::Consume(size_t length) {
    consumed_length_ += std::min(length, Length());
    // Move the remaining bytes to the front only when at least half of the buffer is unused. Otherwise many small calls
    // would copy the same bytes again and again.
    if (consumed_length_ * 2 >= bytes_.size()) {
        bytes_.erase(0, consumed_length_);
        consumed_length_ = 0;
    }
}

}  // namespace talk_base
