/*
 * Manages the strings that a run-time name and its copies share, which the last owner deletes.
 */
#include "talk/qname.h"

#include <atomic>
#include <string>

namespace buzz {

struct QName::SharedStrings {
    std::string joined;
    std::atomic<int> reference_count{1};
};

void QName::CopyStrings() {
    shared_strings_ = new SharedStrings;
    shared_strings_->joined.reserve(namespace_.size() + local_part_.size());
    shared_strings_->joined.append(namespace_).append(local_part_);
    const std::string_view joined = shared_strings_->joined;
    const size_t namespace_length = namespace_.size();
    // Both views now point into the joined string, so it must not change afterwards. "ab" and "c"
    // become parts of "abc".
    namespace_ = joined.substr(0, namespace_length);
    local_part_ = joined.substr(namespace_length);
}

void QName::AddReference() const { shared_strings_->reference_count.fetch_add(1, std::memory_order_relaxed); }

void QName::ReleaseReference() {
    // The acquire-release order makes uses on other threads finish before the deletion.
    if (shared_strings_->reference_count.fetch_sub(1, std::memory_order_acq_rel) == 1) delete shared_strings_;
}

}  // namespace buzz
