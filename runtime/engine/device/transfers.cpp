#include "engine/device/transfers.h"

#include "engine/core/main_thread.h"

#include <cstdlib>
#include <map>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {
namespace {

struct Running {
    std::shared_ptr<SafeTransfer> transfer;
    std::function<void(CURLcode)> onEnd;
};

class TransferThread {
public:
    TransferThread() {
        curl_global_init(CURL_GLOBAL_ALL);
        multi_ = curl_multi_init();
        thread_ = std::thread([this] { run(); });
    }

    void add(Running transfer) {
        const std::lock_guard lock(mutex_);
        added_.push_back(std::move(transfer));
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
        while (takeAdded()) {
            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
            }
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
    }

    // False when the program ends.
    bool takeAdded() {
        const std::lock_guard lock(mutex_);
        for (Running& transfer : std::exchange(added_, {})) {
            CURL* const handle = transfer.transfer->handle();
            curl_multi_add_handle(multi_, handle);
            running_.emplace(handle, std::move(transfer));
        }
        return !stopping_;
    }

    void finish(CURL* handle, CURLcode result) {
        curl_multi_remove_handle(multi_, handle);
        performOnMainThread([ended = std::move(running_.extract(handle).mapped()), result] {
            ended.onEnd(ended.transfer->outcome(result));
        });
    }

    std::mutex mutex_;  // guards these two
    std::vector<Running> added_;
    bool stopping_ = false;

    CURLM* multi_ = nullptr;
    std::map<CURL*, Running> running_;  // the thread's own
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

void runTransfer(std::shared_ptr<SafeTransfer> transfer, std::function<void(CURLcode)> onEnd) {
    transferThread().add({std::move(transfer), std::move(onEnd)});
}

}  // namespace engine
