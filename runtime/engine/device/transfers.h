#pragma once

#include <functional>
#include <memory>

#include "engine/device/safe_transfer.h"

namespace engine {

enum class Need {
    Awaited,  // somebody waits for it, to see or to hear it
    Ahead,    // it may be wanted later
};

// Runs the transfer beside others on one thread. Each server has places of its own, so that a silent one holds up no
// other, and all together have a limit, since each takes a file of the program's. Both count apart for each need. A
// transfer that finds no place waits: what is awaited goes first, and of that the latest.
//
// `prepare` sets the handle's further options when the transfer has found its place; until then it costs little.
// `onEnd` hears on the main thread what has become of it, unless it is cancelled. In between the handle belongs to that
// thread, on which its functions are called, the one for progress at least once a second. Callable from every thread.
void runTransfer(std::shared_ptr<SafeTransfer> transfer, Need need, std::function<void(CURL*)> prepare,
                 std::function<void(CURLcode)> onEnd);

// Makes it the next, if it still waits for a place.
void hurryTransfer(const SafeTransfer& transfer);

// Ends it at once, and gives its place to the next.
void cancelTransfer(SafeTransfer& transfer);

}  // namespace engine
