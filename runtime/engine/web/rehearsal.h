#pragma once

#include <functional>

// For libraries that answer some input with a failed assertion, a crash or work without end, in more ways than can be
// told from the input: the work is done first by a copy of the process, which may die of it.
namespace engine {

// Waits for the copy. False when the work says so, throws, crashes, or takes too much time or memory. What it changes
// is lost with the copy. The other threads are not copied, so it must need no lock that one of them may hold.
[[nodiscard]] bool succeedsInRehearsal(const std::function<bool()>& work);

}  // namespace engine
