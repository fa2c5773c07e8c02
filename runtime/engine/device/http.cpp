#include "engine/device/http.h"

#include "engine/device/device_log.h"
#include "engine/device/transfers.h"

#include <utility>

namespace engine {
namespace {

constexpr long kLongestTransfer = 30;  // seconds
constexpr std::size_t kLargestBody = 16 << 20;

struct Get : SafeTransfer {
    using SafeTransfer::SafeTransfer;
    HttpResponse response;
};

std::size_t takeBytes(const char* bytes, std::size_t, std::size_t count, std::string* body) {
    if (body->size() + count > kLargestBody) return 0;
    body->append(bytes, count);
    return count;
}

void readOutcome(Get& get, CURLcode result) {
    if (result != CURLE_OK) writeDeviceLog(LogPriority::Warning, "http", curl_easy_strerror(result));
    long status = 0;
    curl_easy_getinfo(get.handle(), CURLINFO_RESPONSE_CODE, &status);
    char* movedTo = nullptr;
    curl_easy_getinfo(get.handle(), CURLINFO_REDIRECT_URL, &movedTo);
    if (movedTo) get.response.movedTo = movedTo;
    get.response.status = static_cast<int>(status);
    get.response.success = result == CURLE_OK && status >= 200 && status <= 299;
}

}  // namespace

HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse) {
    const auto get = std::make_shared<Get>(address);
    curl_easy_setopt(get->handle(), CURLOPT_TIMEOUT, kLongestTransfer);
    curl_easy_setopt(get->handle(), CURLOPT_WRITEFUNCTION, &takeBytes);
    curl_easy_setopt(get->handle(), CURLOPT_WRITEDATA, &get->response.body);
    runTransfer(get, [&get = *get, onResponse = std::move(onResponse)](CURLcode result) {
        if (get.isCancelled()) return;
        readOutcome(get, result);
        if (onResponse) onResponse(get.response);
    });
    return get;
}

void cancelHttp(const HttpRequestId& request) {
    if (const auto transfer = request.lock()) transfer->cancel();
}

}  // namespace engine
