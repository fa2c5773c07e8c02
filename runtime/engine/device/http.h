#pragma once

#include <functional>
#include <memory>
#include <string>

// Small HTTP client: engine::httpGet(address). Certificates are checked, and after 30 s a transfer counts as failed.
// Addresses hold tokens and are never logged.
namespace engine {

class SafeTransfer;

struct HttpResponse {
    bool success = false;  // a whole answer with a status from 200 to 299
    int status = 0;        // 0 when no answer came
    std::string body;
    std::string movedTo;  // the whole address that a redirection names; it is not followed
};

using HttpRequestId = std::weak_ptr<SafeTransfer>;

// `onResponse` is called once on the main thread, also for a failure. Callable from every thread.
HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse = {});

// Breaks the request off; it answers nobody. Main thread only, so that no answer can be on its way.
void cancelHttp(const HttpRequestId& request);

}  // namespace engine
