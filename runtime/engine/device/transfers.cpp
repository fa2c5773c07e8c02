/*
 * Runs transfers on one background thread around a libcurl multi handle. The public functions post
 * tasks under a mutex, and the thread executes them, so the requests and queues need no lock of
 * their own. A request waits in the queue of its priority, is started when the limits allow, and
 * leaves through `end`, which passes it to the main thread.
 */
#include "engine/device/transfers.h"

#include "engine/core/main_thread.h"
#include "engine/device/transfer_queue.h"

#include <cstdlib>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct TransferRequest {
    std::shared_ptr<HttpTransfer> transfer;
    TransferPriority priority;
    std::function<void(CURL*)> configure;
    std::function<void(CURLcode)> onEnd;
    TransferQueue::Position position = 0;
};

class TransferThread {
public:
    TransferThread() {
        curl_global_init(CURL_GLOBAL_ALL);
        multi_ = curl_multi_init();
        // The thread starts last because `run` uses `multi_` at once.
        thread_ = std::thread([this] { run(); });
    }

    void add(TransferRequest request) {
        post([this, request = std::move(request)]() mutable {
            // The pointer is read before the request is moved, which empties its `transfer`.
            const HttpTransfer* const transfer = request.transfer.get();
            enqueue(requests_.emplace(transfer, std::move(request)).first->second);
        });
    }

    void prioritize(const HttpTransfer* transfer) {
        post([this, transfer] {
            const auto request = requests_.find(transfer);
            // The pointer is followed only after the lookup succeeds, since the stored request
            // then keeps the transfer alive. A handle means that it has already started.
            if (request == requests_.end() || transfer->handle()) return;
            // This must come before the change of priority, because `queueFor` uses the priority
            // to find the queue. An urgent transfer that still waits also moves to the front.
            queueFor(request->second).remove(*transfer, request->second.position);
            request->second.priority = TransferPriority::Urgent;
            enqueue(request->second);
        });
    }

    void cancel(const HttpTransfer* transfer) {
        post([this, transfer] { end(transfer, CURLE_ABORTED_BY_CALLBACK); });
    }

    void stop() {
        post([this] { stopping_ = true; });
        thread_.join();
    }

private:
    void post(std::function<void()> task) {
        const std::lock_guard lock(mutex_);
        // One wakeup is enough for a filled list, because `takeTasks` takes everything at once.
        if (tasks_.empty()) curl_multi_wakeup(multi_);
        tasks_.push_back(std::move(task));
    }

    std::vector<std::function<void()>> takeTasks() {
        const std::lock_guard lock(mutex_);
        return std::exchange(tasks_, {});
    }

    void run() {
        while (true) {
            for (auto& task : takeTasks()) task();
            // Tasks posted before the stop have run by now. Transfers that still wait or run are
            // left without a call of `onEnd`.
            if (stopping_) return;
            for (TransferQueue* queue : {&urgentQueue_, &prefetchQueue_}) {
                while (HttpTransfer* next = queue->startNextTransfer()) start(*next);
            }
            // Waits at most one second for network data or a new task. Does not wait if a transfer has just started.
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                // The result is copied into the call, because the message is no longer valid once
                // `end` removes the handle.
                if (message->msg == CURLMSG_DONE) end(HttpTransfer::of(message->easy_handle), message->data.result);
            }
        }
    }

    TransferQueue& queueFor(const TransferRequest& request) {
        return request.priority == TransferPriority::Urgent ? urgentQueue_ : prefetchQueue_;
    }

    void enqueue(TransferRequest& request) {
        ++arrivalCount_;
        // Arrivals 1, 2 and 3 get the positions -1, -2 and -3 if urgent, so the latest starts
        // first. Prefetches keep 1, 2 and 3 and start in order of arrival.
        request.position = request.priority == TransferPriority::Urgent ? -arrivalCount_ : arrivalCount_;
        queueFor(request).add(*request.transfer, request.position);
    }

    void start(HttpTransfer& transfer) {
        transfer.open();
        requests_.at(&transfer).configure(transfer.handle());
        curl_multi_add_handle(multi_, transfer.handle());
    }

    void end(const HttpTransfer* transfer, CURLcode result) {
        // Taking the request out of the map makes a second `end` harmless and keeps the transfer
        // alive for the rest of the function.
        auto request = requests_.extract(transfer);
        if (!request) return;  // the transfer had already ended when it was cancelled
        // A running transfer gives back its slot, while a waiting one only leaves its queue.
        if (transfer->handle()) {
            curl_multi_remove_handle(multi_, transfer->handle());
            queueFor(request.mapped()).releaseSlot(*transfer);
        } else {
            queueFor(request.mapped()).remove(*transfer, request.mapped().position);
        }
        // The request is moved to the main thread, so that everything held by its callbacks is destroyed there.
        performOnMainThread([request = std::move(request.mapped()), result] {
            // Checked again on the main thread, as the transfer may have been cancelled after it
            // finished.
            if (!request.transfer->isCancelled()) request.onEnd(request.transfer->finalResult(result));
        });
    }

    std::mutex mutex_;  // guards tasks_
    std::vector<std::function<void()>> tasks_;

    CURLM* multi_ = nullptr;

    // The following members are used only on thread_.
    bool stopping_ = false;
    std::unordered_map<const HttpTransfer*, TransferRequest> requests_;  // waiting or running
    // The limits add up: at most 7 transfers run at one server and 120 in total.
    TransferQueue urgentQueue_{6, 100}, prefetchQueue_{1, 20};
    TransferQueue::Position arrivalCount_ = 0;

    std::thread thread_;
};

TransferThread& transferThread() {
    static auto* thread = [] {
        // The object is not deleted, so a call during exit still finds it.
        auto* thread = new TransferThread;
        // Exit handlers run in reverse order. The TLS library has already registered its handler, so this thread stops
        // before the library is cleaned up.
        std::atexit([] { transferThread().stop(); });
        return thread;
    }();
    return *thread;
}

}  // namespace

void runTransfer(std::shared_ptr<HttpTransfer> transfer, TransferPriority priority,
                 std::function<void(CURL*)> configure, std::function<void(CURLcode)> onEnd) {
    transferThread().add({std::move(transfer), priority, std::move(configure), std::move(onEnd)});
}

void prioritizeTransfer(const HttpTransfer& transfer) { transferThread().prioritize(&transfer); }

void cancelTransfer(HttpTransfer& transfer) {
    // The mark is set before posting, so that a result already on its way to the main thread is
    // held back too.
    transfer.cancel();
    transferThread().cancel(&transfer);
}

}  // namespace engine
