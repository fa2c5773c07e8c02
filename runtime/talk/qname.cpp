#include "talk/qname.h"

#include <atomic>
#include <string>

namespace buzz {

struct QName::Texts {
    std::string joined;
    std::atomic<int> holders{1};
};

void QName::OwnTexts() {
    texts_ = new Texts;
    texts_->joined.reserve(namespace_.size() + local_part_.size());
    texts_->joined.append(namespace_).append(local_part_);
    const std::string_view joined = texts_->joined;
    const size_t border = namespace_.size();
    namespace_ = joined.substr(0, border);
    local_part_ = joined.substr(border);
}

void QName::Share() const { texts_->holders.fetch_add(1, std::memory_order_relaxed); }

void QName::Release() {
    if (texts_->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete texts_;
}

}  // namespace buzz
