#include "talk/byte_buffer.h"

#include <algorithm>

namespace talk_base {

void ByteBuffer::Drop(size_t length) {
    sent_ += std::min(length, Length());
    // Moving the rest forward only now keeps many small drops as cheap as one.
    if (sent_ * 2 >= bytes_.size()) {
        bytes_.erase(0, sent_);
        sent_ = 0;
    }
}

}  // namespace talk_base
