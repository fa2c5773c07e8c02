#pragma once

#include <atomic>
#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>

// Counted objects: `create<T>(...)` gives a Ref that owns, a Weak only remembers. Both may be copied and
// dropped on any thread, but a Weak is made and read on the main thread only. An object whose last Ref
// falls on another thread is deleted on the main thread.
namespace engine {

class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // `create` calls it after the constructor; false = the object is of no use and goes away again.
    virtual bool init() { return true; }

    void retain() const noexcept { count_.fetch_add(1, std::memory_order_relaxed); }
    void release() const noexcept;
    // True when the caller has the only reference to it.
    bool isHeldOnce() const noexcept { return count_.load(std::memory_order_acquire) == 1; }

    // What the weak handles of this object share: it holds null once the deletion has begun.
    using Link = std::shared_ptr<const Object*>;
    const Link& weakLink() const;
    static bool alive(const Link& link) { return link && *link; }

protected:
    // The count starts at 1, held by whoever creates the object, so a constructor may hand out `this`.
    Object() = default;
    virtual ~Object();

private:
    void destroy() const noexcept;

    mutable std::atomic<int> count_{1};
    mutable Link link_;
};

// Owns a counted object. It can be made from a plain pointer at any time: the count is in the object.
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

    // Takes over a count that is already held; the reverse of detach.
    static Ref adopt(T* object) {
        Ref ref;
        ref.object_ = object;
        return ref;
    }
    T* detach() { return std::exchange(object_, nullptr); }

private:
    T* object_ = nullptr;
};

// Remembers an object without keeping it. T may be an interface that a counted object implements beside
// its base class; the object behind it is found by itself.
template <typename T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : object_(object) {
        if (object) link_ = dynamic_cast<const Object&>(*object).weakLink();
    }
    template <typename U>
    requires std::convertible_to<U*, T*> Weak(const Ref<U>& object) : Weak(static_cast<T*>(object.get())) {}

    // Null when the object is gone.
    T* get() const { return Object::alive(link_) ? object_ : nullptr; }
    // Keeps the object while one of its functions is being called.
    Ref<const Object> hold() const { return Object::alive(link_) ? *link_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    Object::Link link_;
};

// Constructs and calls init(); null when that answers false.
template <typename T, typename... Arguments>
Ref<T> create(Arguments&&... arguments) {
    auto object = Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
    return object->init() ? object : nullptr;
}

// The same object as another class, or null when it is none: if (auto* label = as<Label>(node)) ...
template <typename T, typename U>
T* as(U* object) {
    return dynamic_cast<T*>(object);
}
template <typename T, typename U>
T* as(const Ref<U>& object) {
    return dynamic_cast<T*>(object.get());
}

}  // namespace engine
