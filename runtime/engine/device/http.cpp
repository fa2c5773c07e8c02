#include "engine/device/http.h"

#include "engine/device/device_log.h"
#include "engine/device/transfers.h"

#include <utility>

namespace engine {
namespace {

constexpr long kLongestTransfer = 30;
constexpr std::size_t kLargestBody = 16 << 20;

HttpResponse responseOf(SafeTransfer& get, CURLcode result) {
    if (result != CURLE_OK) writeDeviceLog(LogPriority::Warning, "http", curl_easy_strerror(result));
    long status = 0;
    curl_easy_getinfo(get.handle(), CURLINFO_RESPONSE_CODE, &status);
    const char* movedTo = nullptr;
    curl_easy_getinfo(get.handle(), CURLINFO_REDIRECT_URL, &movedTo);
    return {.success = result == CURLE_OK && status >= 200 && status <= 299,
            .status = static_cast<int>(status),
            .body = get.takeBody(),
            .movedTo = movedTo ? movedTo : ""};
}

}  // namespace

HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse) {
    const auto get = std::make_shared<SafeTransfer>(address, kLargestBody);
    const auto limitTime = [](CURL* handle) { curl_easy_setopt(handle, CURLOPT_TIMEOUT, kLongestTransfer); };
    runTransfer(get, Need::Awaited, limitTime, [&get = *get, onResponse = std::move(onResponse)](CURLcode result) {
        const HttpResponse response = responseOf(get, result);
        if (onResponse) onResponse(response);
    });
    return get;
}

void cancelHttp(const HttpRequestId& request) {
    if (const auto transfer = request.lock()) cancelTransfer(*transfer);
}

}  // namespace engine
