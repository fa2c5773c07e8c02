#pragma once

#include <sys/types.h>

#include <functional>

// For libraries that answer some input with a failed assertion, a crash or work without end, in more ways than can be
// told from the input: the work is done first by a copy of the process, which may die of it.
namespace engine {

class Rehearsal {
public:
    enum class Outcome { Pending, Passed, Failed, NotHeld };

    // What the work changes is lost with the copy. The other threads are not copied, so it must need no lock that one
    // of them may hold.
    explicit Rehearsal(const std::function<bool()>& work);
    ~Rehearsal();
    Rehearsal(const Rehearsal&) = delete;
    Rehearsal& operator=(const Rehearsal&) = delete;

    // Failed when the work says so, throws, crashes, or takes too much time or memory. NotHeld when the system gives no
    // copy, or does not tell how it ended.
    Outcome outcome() { return ask(false); }
    Outcome wait() { return ask(true); }

private:
    Outcome ask(bool waits);

    Outcome outcome_ = Outcome::Pending;
    pid_t copy_;
};

}  // namespace engine
