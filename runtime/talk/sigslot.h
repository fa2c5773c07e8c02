#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

// Signals call the slots connected to them: at once, on the emitting thread, in the order of connection. The end of
// either side disconnects.
//
// A slot may connect, disconnect or delete anything, the emitting signal too: what it connects is not called in this
// emission, what it disconnects no more, and when the signal is gone the emission ends. Connections may be made and
// ended on any thread; an object must still not end on one thread while another calls it.
namespace sigslot {

class signal_base;

// There is one kind of slot; the name of this policy is accepted and changes nothing.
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

// The base of every class with slots.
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
        explicit connection(receiver_base* to) : receiver(to) {}
        virtual ~connection() = default;

        receiver_base* const receiver;
        std::atomic<bool> connected = true;
    };
    // Never changed once made, so that an emission can walk it without the lock.
    using connection_list = std::vector<std::shared_ptr<connection>>;

    void add(std::shared_ptr<connection> added);
    std::shared_ptr<const connection_list> connections() const;

private:
    friend class receiver_base;
    void remove(receiver_base* receiver);

    std::shared_ptr<const connection_list> connections_;
};

// A record that a slot shall take over is emitted as a shared_ptr, since there may be several slots.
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
        const auto called = connections();
        if (!called) return;
        for (const auto& each : *called) {
            if (each->connected) static_cast<const slot&>(*each).call(args...);
        }
    }

private:
    struct slot : connection {
        slot(receiver_base* to, std::function<void(Args...)> function) : connection(to), call(std::move(function)) {}
        const std::function<void(Args...)> call;
    };
};

}  // namespace sigslot
