#include "engine/device/http.h"

#include "engine/core/main_thread.h"
#include "engine/device/device_log.h"
#include "engine/device/safe_transfer.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {
namespace {

constexpr long kLongestTransfer = 30;  // seconds
constexpr std::size_t kLargestBody = 16 << 20;

using Callback = std::function<void(const HttpResponse&)>;

struct Transfer {
    HttpRequestId id;
    HttpResponse response;
    SafeTransfer transfer;

    Transfer(HttpRequestId id, const std::string& address) : id(id), transfer(address) {
        curl_easy_setopt(handle(), CURLOPT_TIMEOUT, kLongestTransfer);
        curl_easy_setopt(handle(), CURLOPT_WRITEDATA, &response.body);
        curl_easy_setopt(
            handle(), CURLOPT_WRITEFUNCTION,
            +[](const char* bytes, std::size_t, std::size_t count, std::string* body) -> std::size_t {
                if (body->size() + count > kLargestBody) return 0;
                body->append(bytes, count);
                return count;
            });
    }
    CURL* handle() const { return transfer.handle(); }
};

// The thread runs all transfers side by side. Callbacks stay behind with the main thread: a request whose
// callback is gone answers nobody.
class HttpClient {
public:
    HttpClient() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }

    HttpRequestId get(const std::string& address, Callback callback) {
        const std::lock_guard lock(mutex_);
        const auto id = ++last_id_;
        if (callback) callbacks_.emplace(id, std::move(callback));
        added_.push_back(std::make_unique<Transfer>(id, address));
        curl_multi_wakeup(multi_);
        return id;
    }

    void cancel(HttpRequestId id) {
        const auto dropped = takeCallback(id);
        const std::lock_guard lock(mutex_);
        cancelled_.push_back(id);
        curl_multi_wakeup(multi_);
    }

    void stop() {
        {
            const std::lock_guard lock(mutex_);
            stopping_ = true;
            curl_multi_wakeup(multi_);
        }
        thread_.join();
    }

private:
    void run() {
        while (takeOrders()) {
            int open = 0;
            curl_multi_perform(multi_, &open);
            int left = 0;
            while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            }
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
        while (!transfers_.empty()) {
            curl_easy_setopt(transfers_.begin()->first, CURLOPT_QUICK_EXIT, 1L);
            remove(transfers_.begin()->first);
        }
    }

    // False when the program ends.
    bool takeOrders() {
        std::unique_lock lock(mutex_);
        auto added = std::exchange(added_, {});
        const auto cancelled = std::exchange(cancelled_, {});
        const bool stopping = stopping_;
        lock.unlock();  // breaking off may wait for a name server

        for (auto& transfer : added) {
            curl_multi_add_handle(multi_, transfer->handle());
            transfers_.emplace(transfer->handle(), std::move(transfer));
        }
        for (const auto id : cancelled) {
            const auto found = std::ranges::find_if(transfers_, [&](auto& entry) { return entry.second->id == id; });
            if (found != transfers_.end()) remove(found->first);
        }
        return !stopping;
    }

    std::unique_ptr<Transfer> remove(CURL* handle) {
        curl_multi_remove_handle(multi_, handle);
        return std::move(transfers_.extract(handle).mapped());
    }

    void finish(CURL* handle, CURLcode result) {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        const auto transfer = remove(handle);
        result = transfer->transfer.outcome(result);
        if (result != CURLE_OK) writeDeviceLog(LogPriority::Warning, "http", curl_easy_strerror(result));
        auto& response = transfer->response;
        char* movedTo = nullptr;
        curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &movedTo);
        if (movedTo) response.movedTo = movedTo;
        response.status = static_cast<int>(status);
        response.success = result == CURLE_OK && status >= 200 && status <= 299;
        performOnMainThread([this, id = transfer->id, response = std::move(response)] {
            if (const auto callback = takeCallback(id)) callback(response);
        });
    }

    Callback takeCallback(HttpRequestId id) {
        const std::lock_guard lock(mutex_);
        const auto found = callbacks_.extract(id);
        return found ? std::move(found.mapped()) : nullptr;
    }

    std::mutex mutex_;
    HttpRequestId last_id_ = 0;
    std::map<HttpRequestId, Callback> callbacks_;
    std::vector<std::unique_ptr<Transfer>> added_;
    std::vector<HttpRequestId> cancelled_;
    bool stopping_ = false;

    CURLM* multi_ = nullptr;
    std::map<CURL*, std::unique_ptr<Transfer>> transfers_;  // the thread's own
    std::thread thread_;
};

HttpClient& client() {
    static auto* client = [] {
        auto* client = new HttpClient;
        // After the TLS library has registered its own end, so that ours comes first.
        std::atexit([] { engine::client().stop(); });
        return client;
    }();
    return *client;
}

}  // namespace

HttpRequestId httpGet(const std::string& address, std::function<void(const HttpResponse&)> onResponse) {
    return client().get(address, std::move(onResponse));
}

void cancelHttp(HttpRequestId request) { client().cancel(request); }

}  // namespace engine
