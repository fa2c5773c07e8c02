/*
 * Checks which slots a signal calls, and in what order, while listeners and signals are copied,
 * connected, destroyed or used by two threads. The listeners of a test append their names to one
 * log, so its text is the record of the calls. Through on_signal a test can act in the middle of a
 * call.
 */
#include "talk/sigslot.h"

#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <utility>

namespace {

struct Record {
    std::string text;
};

// Appends its name to the common log in each call, and then calls the function that the test has set.
class Listener : public sigslot::has_slots<sigslot::single_threaded> {
public:
    Listener(std::string name, std::string& log) : name_(std::move(name)), log_(log) {}

    void OnSignal() {
        // The name is logged first because the function called next may destroy this listener.
        log_ += name_;
        if (on_signal) on_signal();
    }
    void OnRecordSignal(Record record, const std::string& text, std::shared_ptr<int> number) {
        log_ += record.text + text + std::to_string(*number);
        // If the slots shared one record, the second would log "t1" instead of "rt1".
        record.text.clear();
    }

    std::function<void()> on_signal;

private:
    std::string name_;
    // The log must outlive the listener, so the tests declare it first.
    std::string& log_;
};

}  // namespace

TEST(Signal, CallsSlotsInOrderOfConnectionWithUnchangedArguments) {
    std::string log;
    Listener a("a", log), b("b", log);
    sigslot::signal<> plain;
    plain();
    plain.connect(&b, &Listener::OnSignal);
    plain.connect(&a, &Listener::OnSignal);
    plain();
    EXPECT_EQ(log, "ba");

    log.clear();
    sigslot::signal<Record, const std::string&, std::shared_ptr<int>> full;
    full.connect(&a, &Listener::OnRecordSignal);
    full.connect(&b, &Listener::OnRecordSignal);
    full(Record{"r"}, "t", std::make_shared<int>(1));
    EXPECT_EQ(log, "rt1rt1") << "each slot must get its own copy of the record";
}

TEST(Signal, DisconnectsDestroyedListenersAndIsCopiedWithoutConnections) {
    std::string log;
    auto signal = std::make_unique<sigslot::signal<>>();
    Listener a("a", log);
    {
        Listener gone("gone", log);
        signal->connect(&gone, &Listener::OnSignal);
        signal->connect(&a, &Listener::OnSignal);
        // The copy and gone both end with this block, and neither may leave a connection behind.
        Listener copy(gone);
    }
    sigslot::signal<> copied(*signal);
    copied();
    (*signal)();
    EXPECT_EQ(log, "a");
    // Here the signal goes before its listener, which must not refer to it later.
    signal.reset();
}

TEST(Signal, SlotsCanConnectAndDisconnectOtherSlotsDuringACall) {
    std::string log;
    sigslot::signal<> signal;
    Listener a("a", log), b("b", log), c("c", log), late("l", log);
    signal.connect(&a, &Listener::OnSignal);
    signal.connect(&b, &Listener::OnSignal);
    signal.connect(&c, &Listener::OnSignal);
    // In the first call b is skipped, since it is disconnected before its turn, and late has to
    // wait for the next call. That gives "ac", and then "cl".
    a.on_signal = [&] {
        signal.disconnect(&a);
        signal.disconnect(&b);
        signal.connect(&late, &Listener::OnSignal);
    };
    signal();
    EXPECT_EQ(log, "ac");
    signal();
    EXPECT_EQ(log, "accl");
}

TEST(Signal, SlotCanDestroyTheSignalOrItsListener) {
    std::string log;
    auto signal = std::make_unique<sigslot::signal<>>();
    auto a = std::make_unique<Listener>("a", log);
    Listener b("b", log), c("c", log);
    signal->connect(a.get(), &Listener::OnSignal);
    signal->connect(&b, &Listener::OnSignal);
    signal->connect(&c, &Listener::OnSignal);
    // First a destroys itself, then b destroys the signal, so c is not called any more.
    a->on_signal = [&] { a.reset(); };
    b.on_signal = [&] { signal.reset(); };
    (*signal)();
    EXPECT_EQ(log, "ab");
}

TEST(Signal, CanConnectSlotsWhileAnotherThreadEmits) {
    struct Counter : sigslot::has_slots<> {
        void Count() { ++calls; }
        std::atomic<int> calls = 0;
    };
    Counter steady, passing;
    sigslot::signal<> signal;
    signal.connect(&steady, &Counter::Count);
    std::thread emitting([&] {
        for (int i = 0; i < 2000; ++i) signal();
    });
    for (int i = 0; i < 2000; ++i) {
        signal.connect(&passing, &Counter::Count);
        signal.disconnect(&passing);
    }
    emitting.join();
    EXPECT_EQ(steady.calls, 2000);
    // There is at most one connection to passing at a time, so each emission can count it once at
    // most.
    EXPECT_LE(passing.calls, 2000);
}
