/*
 * Starts GET requests as transfers and turns each result into an HttpResponse for the caller's
 * function. The request ID does not keep the transfer alive, so cancelling one that no longer
 * exists does nothing.
 */
#include "engine/device/http.h"

#include "engine/device/device_log.h"
#include "engine/device/transfers.h"

#include <utility>

namespace engine {
namespace {

constexpr long kTimeoutSeconds = 30;
// This is 16 × 1,048,576 = 16,777,216 bytes.
constexpr std::size_t kMaxBodyBytes = 16 << 20;

HttpResponse makeResponse(HttpTransfer& transfer, CURLcode result) {
    if (result != CURLE_OK) writeDeviceLog(LogPriority::Warning, "http", curl_easy_strerror(result));
    long status = 0;
    curl_easy_getinfo(transfer.handle(), CURLINFO_RESPONSE_CODE, &status);
    // Success needs both a completed transfer and a 2xx status. A 404 thus arrives with its status
    // and body but without success; if no response came, the status is 0.
    return {.success = result == CURLE_OK && status >= 200 && status <= 299,
            .status = static_cast<int>(status),
            .body = transfer.takeBody()};
}

}  // namespace

HttpRequestId httpGet(const std::string& url, std::function<void(const HttpResponse&)> onResponse) {
    const auto get = std::make_shared<HttpTransfer>(url, kMaxBodyBytes);
    const auto limitTime = [](CURL* handle) { curl_easy_setopt(handle, CURLOPT_TIMEOUT, kTimeoutSeconds); };
    runTransfer(get, TransferPriority::Urgent, limitTime,
                [&get = *get, onResponse = std::move(onResponse)](CURLcode result) {
                    const HttpResponse response = makeResponse(get, result);
                    if (onResponse) onResponse(response);
                });
    return get;
}

void cancelHttpRequest(const HttpRequestId& request) {
    if (const auto transfer = request.lock()) cancelTransfer(*transfer);
}

}  // namespace engine
