#include "engine/device/transfers.h"

#include "engine/core/main_thread.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <list>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

namespace engine {
namespace {

struct Places {
    int atOneServer;
    int together;
};

constexpr Places placesFor(Need need) { return need == Need::Awaited ? Places{6, 100} : Places{1, 20}; }

struct Order {
    std::shared_ptr<SafeTransfer> transfer;
    Need need;
    std::function<void(CURLcode)> onEnd;
};

class TransferThread {
public:
    TransferThread() {
        curl_global_init(CURL_GLOBAL_ALL);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }

    void add(Order order) {
        const std::lock_guard lock(mutex_);
        waiting_.insert(order.need == Need::Awaited ? waiting_.begin() : waiting_.end(), std::move(order));
        wake();
    }

    void hurry(const SafeTransfer& transfer) {
        const std::lock_guard lock(mutex_);
        const auto order =
            std::ranges::find(waiting_, &transfer, [](const Order& each) { return each.transfer.get(); });
        if (order == waiting_.end()) return;
        order->need = Need::Awaited;
        waiting_.splice(waiting_.begin(), waiting_, order);
        wake();
    }

    void wake() { curl_multi_wakeup(multi_); }

    void stop() {
        {
            const std::lock_guard lock(mutex_);
            stopping_ = true;
            wake();
        }
        thread_.join();
    }

private:
    void run() {
        while (beginWaiting()) {
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);  // what has just begun is due at once
            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            }
        }
    }

    // False when the program ends.
    bool beginWaiting() {
        const std::lock_guard lock(mutex_);
        for (auto order = waiting_.begin(); order != waiting_.end();) {
            order = begin(*order) ? waiting_.erase(order) : std::next(order);
        }
        return !stopping_;
    }

    // False when it must go on waiting. A cancelled one ends here.
    bool begin(Order& order) {
        if (order.transfer->isCancelled()) {
            tell(std::move(order), CURLE_ABORTED_BY_CALLBACK);
            return true;
        }
        if (!mayBegin(order)) return false;
        CURL* const handle = order.transfer->handle();
        curl_multi_add_handle(multi_, handle);
        running_.emplace(handle, std::move(order));
        return true;
    }

    bool mayBegin(const Order& order) const {
        Places left = placesFor(order.need);
        for (const auto& [handle, running] : running_) {
            if (running.need != order.need) continue;
            --left.together;
            if (running.transfer->server() == order.transfer->server()) --left.atOneServer;
        }
        return left.together > 0 && left.atOneServer > 0;
    }

    void finish(CURL* handle, CURLcode result) {
        curl_multi_remove_handle(multi_, handle);
        tell(std::move(running_.extract(handle).mapped()), result);
    }

    // On the main thread the order ends, too, with all that its function holds.
    static void tell(Order order, CURLcode result) {
        performOnMainThread([order = std::move(order), result] {
            if (!order.transfer->isCancelled()) order.onEnd(order.transfer->outcome(result));
        });
    }

    std::mutex mutex_;  // guards these two
    std::list<Order> waiting_;
    bool stopping_ = false;

    CURLM* multi_ = nullptr;
    std::map<CURL*, Order> running_;  // the thread's own
    std::thread thread_;
};

TransferThread& transferThread() {
    static auto* thread = [] {
        auto* thread = new TransferThread;
        // After the TLS library has registered its own end, so that ours comes first.
        std::atexit([] { transferThread().stop(); });
        return thread;
    }();
    return *thread;
}

}  // namespace

void runTransfer(std::shared_ptr<SafeTransfer> transfer, Need need, std::function<void(CURLcode)> onEnd) {
    transferThread().add({std::move(transfer), need, std::move(onEnd)});
}

void hurryTransfer(const SafeTransfer& transfer) { transferThread().hurry(transfer); }

void cancelTransfer(SafeTransfer& transfer) {
    transfer.cancel();
    transferThread().wake();
}

}  // namespace engine
