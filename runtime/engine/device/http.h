#pragma once

#include <functional>
#include <memory>
#include <string>

// A small HTTP client: engine::httpGet(url). It checks certificates, and does not follow redirections. A transfer that
// takes longer than 30 s fails. URLs are not logged, because they may contain tokens.
namespace engine {

class HttpTransfer;

struct HttpResponse {
    bool success = false;  // the complete reply arrived, with a status from 200 to 299
    int status = 0;        // 0 if no reply arrived
    std::string body;
};

using HttpRequestId = std::weak_ptr<HttpTransfer>;

// Calls `onResponse` once on the main thread, also after a failure, unless the request is cancelled. Callable from
// every thread.
HttpRequestId httpGet(const std::string& url, std::function<void(const HttpResponse&)> onResponse = {});

// Cancels the request, so that its `onResponse` is never called. Main thread only: if another thread called this
// function, `onResponse` could already be running.
void cancelHttpRequest(const HttpRequestId& request);

}  // namespace engine
