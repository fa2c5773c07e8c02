#pragma once

#include <functional>
#include <string>

// Small HTTP client: engine::httpGet(address). Transfers run on a thread of their own, certificates are
// checked, and after 30 s a transfer counts as failed. Addresses hold tokens and are never logged.
namespace engine {

struct HttpResponse {
    bool success = false;  // a whole answer with a status from 200 to 299
    int status = 0;        // 0 when no answer came
    std::string body;
    std::string movedTo;  // the whole address that a redirection names; it is not followed
};

using HttpRequestId = unsigned;

// `onResponse` is called once on the main thread, also for a failure. Callable from every thread.
HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse = {});

// Breaks the request off; it answers nobody. Main thread only, so that no answer can be on its way.
void cancelHttp(HttpRequestId request);

// Later requests trust the roots in this file (PEM) in place of the system's, for development servers; "" ends it.
void setHttpRoots(const std::string& file);

}  // namespace engine
