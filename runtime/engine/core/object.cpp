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
    if (lifetimeToken_) *lifetimeToken_ = nullptr;
}

void Object::release() const noexcept {
    if (isMainThread()) {
        if (referenceCount_.fetch_sub(1, std::memory_order_acq_rel) == 1) destroy();
        return;
    }
    int count = referenceCount_.load(std::memory_order_relaxed);
    while (count > 1) {
        if (referenceCount_.compare_exchange_weak(count, count - 1, std::memory_order_acq_rel)) return;
    }
    post(std::make_unique<LastReference>(this));
}

void Object::destroy() const noexcept {
    referenceCount_ = kBeingDeleted;
    if (lifetimeToken_) *lifetimeToken_ = nullptr;
    delete this;
}

const Object::LifetimeToken& Object::lifetimeToken() const {
    if (!lifetimeToken_) lifetimeToken_ = std::make_shared<const Object*>(this);
    return lifetimeToken_;
}

}  // namespace engine
