#include "engine/core/object.h"

#include "engine/core/main_thread.h"

namespace engine {
namespace {

// The reference count of an object whose destructor is running. It is far above 0, so that the destructor can create
// and release references without deleting the object again.
constexpr int kBeingDeleted = 1 << 24;

// Releases the last reference on the main thread. The destructor does this, so the reference is released even if the
// posted function is destroyed without being run.
class LastReference : public PostedFunction {
public:
    explicit LastReference(const Object* object) : object_(object) {}
    ~LastReference() override { object_->release(); }
    void run() override {}

private:
    const Object* object_;
};

}  // namespace

Object::~Object() {
    if (link_) *link_ = nullptr;
}

void Object::release() const noexcept {
    if (isMainThread()) {
        if (count_.fetch_sub(1, std::memory_order_acq_rel) == 1) destroy();
        return;
    }
    int count = count_.load(std::memory_order_relaxed);
    while (count > 1) {
        if (count_.compare_exchange_weak(count, count - 1, std::memory_order_acq_rel)) return;
    }
    post(std::make_unique<LastReference>(this));
}

void Object::destroy() const noexcept {
    count_ = kBeingDeleted;
    if (link_) *link_ = nullptr;
    delete this;
}

const Object::Link& Object::weakLink() const {
    if (!link_) link_ = std::make_shared<const Object*>(this);
    return link_;
}

}  // namespace engine
