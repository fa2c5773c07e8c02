#pragma once

#include <sys/types.h>

#include <string>

// For libraries that answer some input with a failed assertion, a crash or work without end, in more ways than can be
// told from the input: the program "rehearsal" does the work first, and may die of it. It is a small program, since a
// copy of the whole game would take longer than a frame.
namespace engine {

class Rehearsal {
public:
    enum class Outcome { Pending, Passed, Failed, NotHeld };

    explicit Rehearsal(const std::string& input);
    ~Rehearsal();
    Rehearsal(const Rehearsal&) = delete;
    Rehearsal& operator=(const Rehearsal&) = delete;

    // Failed when the program says so, crashes, or takes too much time or memory. NotHeld when it cannot be started, or
    // the system does not tell how it ended.
    Outcome outcome() { return ask(false); }
    Outcome wait() { return ask(true); }

private:
    Outcome ask(bool waits);

    Outcome outcome_ = Outcome::Pending;
    pid_t program_ = 0;
};

}  // namespace engine
