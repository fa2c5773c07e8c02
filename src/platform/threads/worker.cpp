#include "platform/threads/worker.h"

#include <future>

namespace quobi {

Worker::Worker() { thread_.Start(); }

Worker::~Worker() {
    std::promise<void> last;
    // The functions that are still waiting may each post another function. So the last function is posted only after
    // all waiting functions have run.
    post([&] { post([&] { last.set_value(); }); });
    last.get_future().wait();
    thread_.Stop();
}

void Worker::post(std::function<void()> function) {
    thread_.Post(this, 0, std::make_unique<talk_base::TypedMessageData<std::function<void()>>>(std::move(function)));
}

void Worker::OnMessage(talk_base::Message* message) { message->Value<std::function<void()>>()(); }

}  // namespace quobi
