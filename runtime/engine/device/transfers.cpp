#include "engine/device/transfers.h"

#include "engine/core/main_thread.h"
#include "engine/device/transfer_line.h"

#include <cstdlib>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct Order {
    std::shared_ptr<SafeTransfer> transfer;
    Need need;
    std::function<void(CURL*)> prepare;
    std::function<void(CURLcode)> onEnd;
    TransferLine::Turn turn = 0;
};

class TransferThread {
public:
    TransferThread() {
        curl_global_init(CURL_GLOBAL_ALL);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }

    void add(Order order) {
        post([this, order = std::move(order)]() mutable {
            const SafeTransfer* const transfer = order.transfer.get();
            queueUp(orders_.emplace(transfer, std::move(order)).first->second);
        });
    }

    void hurry(const SafeTransfer* transfer) {
        post([this, transfer] {
            const auto order = orders_.find(transfer);
            if (order == orders_.end() || transfer->handle()) return;
            lineOf(order->second).remove(*transfer, order->second.turn);
            order->second.need = Need::Awaited;
            queueUp(order->second);
        });
    }

    void cancel(const SafeTransfer* transfer) {
        post([this, transfer] { end(transfer, CURLE_ABORTED_BY_CALLBACK); });
    }

    void stop() {
        post([this] { stopping_ = true; });
        thread_.join();
    }

private:
    void post(std::function<void()> errand) {
        const std::lock_guard lock(mutex_);
        if (errands_.empty()) curl_multi_wakeup(multi_);
        errands_.push_back(std::move(errand));
    }

    std::vector<std::function<void()>> takeErrands() {
        const std::lock_guard lock(mutex_);
        return std::exchange(errands_, {});
    }

    void run() {
        while (true) {
            for (auto& errand : takeErrands()) errand();
            if (stopping_) return;
            for (TransferLine* line : {&awaited_, &ahead_}) {
                while (SafeTransfer* next = line->begin()) begin(*next);
            }
            // Waits at most one second for network data or a new task. Does not wait if a transfer has just started.
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                if (message->msg == CURLMSG_DONE) end(SafeTransfer::of(message->easy_handle), message->data.result);
            }
        }
    }

    TransferLine& lineOf(const Order& order) { return order.need == Need::Awaited ? awaited_ : ahead_; }

    void queueUp(Order& order) {
        ++arrivals_;
        order.turn = order.need == Need::Awaited ? -arrivals_ : arrivals_;
        lineOf(order).add(*order.transfer, order.turn);
    }

    void begin(SafeTransfer& transfer) {
        transfer.open();
        orders_.at(&transfer).prepare(transfer.handle());
        curl_multi_add_handle(multi_, transfer.handle());
    }

    void end(const SafeTransfer* transfer, CURLcode result) {
        auto order = orders_.extract(transfer);
        if (!order) return;  // the transfer had already ended when it was cancelled
        if (transfer->handle()) {
            curl_multi_remove_handle(multi_, transfer->handle());
            lineOf(order.mapped()).end(*transfer);
        } else {
            lineOf(order.mapped()).remove(*transfer, order.mapped().turn);
        }
        // The request is moved to the main thread, so that everything held by its callbacks is destroyed there.
        performOnMainThread([order = std::move(order.mapped()), result] {
            if (!order.transfer->isCancelled()) order.onEnd(order.transfer->outcome(result));
        });
    }

    std::mutex mutex_;  // guards tasks_
    std::vector<std::function<void()>> errands_;

    CURLM* multi_ = nullptr;

    // The following members are used only on thread_.
    bool stopping_ = false;
    std::unordered_map<const SafeTransfer*, Order> orders_;  // waiting or running
    TransferLine awaited_{6, 100}, ahead_{1, 20};
    TransferLine::Turn arrivals_ = 0;

    std::thread thread_;
};

TransferThread& transferThread() {
    static auto* thread = [] {
        auto* thread = new TransferThread;
        // Exit handlers run in reverse order. The TLS library has already registered its handler, so this thread stops
        // before the library is cleaned up.
        std::atexit([] { transferThread().stop(); });
        return thread;
    }();
    return *thread;
}

}  // namespace

void runTransfer(std::shared_ptr<SafeTransfer> transfer, Need need, std::function<void(CURL*)> prepare,
                 std::function<void(CURLcode)> onEnd) {
    transferThread().add({std::move(transfer), need, std::move(prepare), std::move(onEnd)});
}

void hurryTransfer(const SafeTransfer& transfer) { transferThread().hurry(&transfer); }

void cancelTransfer(SafeTransfer& transfer) {
    transfer.cancel();
    transferThread().cancel(&transfer);
}

}  // namespace engine
