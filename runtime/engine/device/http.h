#pragma once

#include <functional>
#include <memory>
#include <string>

// Small HTTP client: engine::httpGet(address). It checks certificates, and a request fails after 30 s. Addresses
// contain tokens, so they are never logged.
namespace engine {

class SafeTransfer;

struct HttpResponse {
    bool success = false;  // the complete reply arrived, with a status from 200 to 299
    int status = 0;        // 0 when no reply arrived
    std::string body;
    std::string movedTo;  // absolute address of a redirection, which is not followed
};

using HttpRequestId = std::weak_ptr<SafeTransfer>;

// Calls `onResponse` once on the main thread, also after a failure. Callable from every thread.
HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse = {});

// Cancels the request, so that its `onResponse` is never called. Main thread only, because on another thread the
// callback could already be running.
void cancelHttp(const HttpRequestId& request);

}  // namespace engine
