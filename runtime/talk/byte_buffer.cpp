#include "talk/byte_buffer.h"

#include <algorithm>

namespace talk_base {

void ByteBuffer::Drop(size_t length) {
    sent_ += std::min(length, Length());
    // Move the remaining bytes to the front only when at least half of the buffer is unused. Otherwise many small calls
    // would copy the same bytes again and again.
    if (sent_ * 2 >= bytes_.size()) {
        bytes_.erase(0, sent_);
        sent_ = 0;
    }
}

}  // namespace talk_base
