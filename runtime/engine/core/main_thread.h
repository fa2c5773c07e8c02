#pragma once

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// The one road to the main thread. Any thread may post, also before the first frame step; the frame
// step runs what was posted, first in first out, and destroys each function after its call.
namespace engine {

class PostedFunction {
public:
    virtual ~PostedFunction() = default;
    virtual void run() = 0;
};

void post(std::unique_ptr<PostedFunction> function);

// Runs `function` once, in the frame step after this call, never inside it. It may be a callable
// that can only be moved, since records travel in it as unique_ptr.
template <typename Function>
void performOnMainThread(Function&& function) {
    class Holder : public PostedFunction {
    public:
        explicit Holder(Function&& f) : function_(std::forward<Function>(f)) {}
        void run() override { function_(); }

    private:
        std::decay_t<Function> function_;
    };
    post(std::make_unique<Holder>(std::forward<Function>(function)));
}

// For the frame step: hands over what has been posted so far.
std::vector<std::unique_ptr<PostedFunction>> takePosted();
bool isPostedWaiting();

// The main thread is the one that called this last: the run loop, or a test's first frame step.
void claimMainThread();
bool isMainThread();

}  // namespace engine
