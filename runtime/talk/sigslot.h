#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

// Signals and slots. A signal calls its connected slots immediately, on the emitting thread, in the order in which they
// were connected. The destruction of the signal or of the receiver ends their connection.
//
// During a call, a slot may connect, disconnect or delete any object, including the emitting signal. The running
// emission then skips new and disconnected slots, and ends if the signal was deleted. Slots can be connected and
// disconnected on any thread, but no object may be destroyed on one thread while another thread calls it.
namespace sigslot {

class signal_base;

// Can be passed to has_slots as its policy, but has no effect.
struct single_threaded {};

class receiver_base {
public:
    receiver_base() = default;
    receiver_base(const receiver_base&) {}
    receiver_base& operator=(const receiver_base&) { return *this; }
    virtual ~receiver_base() { disconnect_all(); }

    void disconnect_all();

private:
    friend class signal_base;
    std::vector<signal_base*> signals_;
};

// The base of all classes that have slots.
template <class Policy = single_threaded>
class has_slots : public receiver_base {};

class signal_base {
public:
    signal_base() = default;
    signal_base(const signal_base&) {}
    signal_base& operator=(const signal_base&) { return *this; }
    ~signal_base() { disconnect_all(); }

    void disconnect(receiver_base* receiver);
    void disconnect_all();

protected:
    struct connection {
        explicit connection(receiver_base* target) : receiver(target) {}
        virtual ~connection() = default;

        receiver_base* const receiver;
        std::atomic<bool> connected = true;
    };
    // A list is never changed after its creation, so an emission can iterate over it without the lock.
    using connection_list = std::vector<std::shared_ptr<connection>>;

    void add(std::shared_ptr<connection> new_connection);
    std::shared_ptr<const connection_list> connections() const;

private:
    friend class receiver_base;
    void remove(receiver_base* receiver);

    std::shared_ptr<const connection_list> connections_;
};

// Several slots may receive the same arguments. If a slot has to take ownership of an object, emit it as a shared_ptr.
template <class... Args>
class signal : public signal_base {
public:
    void connect(receiver_base* receiver, std::function<void(Args...)> function) {
        add(std::make_shared<slot>(receiver, std::move(function)));
    }
    template <class Object, class Method>
    requires std::is_member_function_pointer_v<Method>
    void connect(Object* object, Method method) {
        connect(object, [object, method](Args... args) { (object->*method)(static_cast<Args&&>(args)...); });
    }

    void operator()(Args... args) const {
        const auto current_connections = connections();
        if (!current_connections) return;
        for (const auto& each : *current_connections) {
            if (each->connected) static_cast<const slot&>(*each).call(args...);
        }
    }

private:
    struct slot : connection {
        slot(receiver_base* target, std::function<void(Args...)> function)
            : connection(target), call(std::move(function)) {}
        const std::function<void(Args...)> call;
    };
};

}  // namespace sigslot
