#pragma once

#include <functional>
#include <memory>

#include "engine/device/http_transfer.h"

namespace engine {

enum class TransferPriority {
    Urgent,    // the player may be waiting for the result
    Prefetch,  // the result may be needed later
};

// Runs the transfer on a background thread, together with others. The number of running transfers is limited for each
// server, so that a slow server does not delay the others. It is also limited in total, because each transfer uses a
// file descriptor. Each priority has its own limits. The latest urgent transfer starts first.
//
// `configure` sets further options of the libcurl handle on the background thread when the transfer starts. The
// callbacks that it sets also run there, and the progress callback is called at least once a second. `onEnd` receives
// the result on the main thread, unless the transfer is cancelled. Only the background thread may use the handle while
// the transfer is running. Callable from every thread.
void runTransfer(std::shared_ptr<HttpTransfer> transfer, TransferPriority priority,
                 std::function<void(CURL*)> configure, std::function<void(CURLcode)> onEnd);

// Makes a waiting transfer urgent, so that it starts as soon as the limits allow. Does nothing if it has already
// started.
void prioritizeTransfer(const HttpTransfer& transfer);

// Tells the background thread to stop the transfer, so that the next one can start. Its `onEnd` is not called.
void cancelTransfer(HttpTransfer& transfer);

}  // namespace engine
