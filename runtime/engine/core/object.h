#pragma once

#include <atomic>
#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

// Reference-counted objects. `create<T>(...)` returns a Ref, which owns the object. A Weak refers to the object without
// owning it. Any thread may copy and destroy a Ref or a Weak. Only the main thread may create a Weak from an object, or
// access the object through a Weak. If the last Ref is released on another thread, the object is deleted on the main
// thread.
namespace engine {

class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // Called by `create` after the constructor. If it returns false, `create` returns null.
    virtual bool init() { return true; }

    void retain() const noexcept { referenceCount_.fetch_add(1, std::memory_order_relaxed); }
    void release() const noexcept;
    // Returns true if the caller holds the only reference to this object.
    bool hasSingleReference() const noexcept { return referenceCount_.load(std::memory_order_acquire) == 1; }

    // Shared by all weak references to this object. Holds a pointer to it, which is null once its deletion has begun.
    using LifetimeToken = std::shared_ptr<const Object*>;
    const LifetimeToken& lifetimeToken() const;
    static bool isAlive(const LifetimeToken& token) { return token && *token; }

protected:
    // The reference count starts at 1, so the constructor may pass `this` to functions that create and release
    // references.
    Object() = default;
    virtual ~Object();

private:
    void destroy() const noexcept;

    mutable std::atomic<int> referenceCount_{1};
    mutable LifetimeToken lifetimeToken_;
};

// Owns a reference to a counted object. A Ref can be created from a plain pointer at any time, because the object
// itself contains the reference count.
template <typename T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) {
        if (object_) object_->retain();
    }
    Ref(const Ref& other) : Ref(other.object_) {}
    Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <typename U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    template <typename U>
    requires std::convertible_to<U*, T*> Ref(Ref<U>&& other)
    noexcept : object_(other.detach()) {}
    ~Ref() {
        if (object_) object_->release();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    T* get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }

    template <typename U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.get() == b.get();
    }
    friend bool operator==(const Ref& a, const T* b) { return a.object_ == b; }

    // Takes over a reference that is already counted. The reverse of detach().
    static Ref adopt(T* object) {
        Ref adoptedRef;
        adoptedRef.object_ = object;
        return adoptedRef;
    }
    T* detach() { return std::exchange(object_, nullptr); }

private:
    T* object_ = nullptr;
};

// Refers to an object without keeping it alive. T may also be an interface that a counted object implements in addition
// to its base class.
template <typename T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : object_(object) {
        if (object) lifetimeToken_ = dynamic_cast<const Object&>(*object).lifetimeToken();
    }
    template <typename U>
    requires std::convertible_to<U*, T*> Weak(const Ref<U>& object) : Weak(static_cast<T*>(object.get())) {}

    // Returns null if the object has been deleted.
    T* get() const { return Object::isAlive(lifetimeToken_) ? object_ : nullptr; }
    // Returns a reference that keeps the object alive, for example during a call of one of its functions. Returns null
    // if the object has been deleted.
    Ref<const Object> lock() const { return Object::isAlive(lifetimeToken_) ? *lifetimeToken_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    Object::LifetimeToken lifetimeToken_;
};

// Constructs an object and calls its init(). Returns null if init() returns false.
template <typename T, typename... Arguments>
Ref<T> create(Arguments&&... arguments) {
    auto object = Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
    return object->init() ? object : nullptr;
}

// Casts the object to T. Returns null if the object is not a T. Example: if (auto* label = as<Label>(node)) ...
template <typename T, typename U>
T* as(U* object) {
    return dynamic_cast<T*>(object);
}
template <typename T, typename U>
T* as(const Ref<U>& object) {
    return dynamic_cast<T*>(object.get());
}

}  // namespace engine
