#include "platform/threads/worker.h"

#include <future>

namespace quobi {

Worker::Worker() { thread_.Start(); }

Worker::~Worker() {
    std::promise<void> last;
    // A function that still waits may have one more to post.
    post([&] { post([&] { last.set_value(); }); });
    last.get_future().wait();
    thread_.Stop();
}

void Worker::post(std::function<void()> function) {
    thread_.Post(this, 0, std::make_unique<talk_base::TypedMessageData<std::function<void()>>>(std::move(function)));
}

void Worker::OnMessage(talk_base::Message* message) { message->Value<std::function<void()>>()(); }

}  // namespace quobi
