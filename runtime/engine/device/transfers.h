#pragma once

#include <functional>
#include <memory>

#include "engine/device/safe_transfer.h"

namespace engine {

// Runs the transfer beside all others on one thread, so that a silent server holds up only itself. `onEnd` hears on the
// main thread what has become of it. Until then the handle belongs to that thread, on which its functions are called,
// the one for progress at least once a second. Callable from every thread.
void runTransfer(std::shared_ptr<SafeTransfer> transfer, std::function<void(CURLcode)> onEnd);

}  // namespace engine
