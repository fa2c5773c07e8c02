#pragma once

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// Runs functions on the main thread. Any thread may post a function, even before the first frame step. The frame step
// runs the posted functions in the order of posting and destroys each function after its call. While the director is
// paused, the functions wait.
namespace engine {

class PostedFunction {
public:
    virtual ~PostedFunction() = default;
    virtual void run() = 0;
};

void post(std::unique_ptr<PostedFunction> function);

// Runs `function` once, in the next frame step. If the program ends first, the function is never run. It may be
// move-only.
template <typename Function>
void performOnMainThread(Function&& function) {
    class FunctionHolder : public PostedFunction {
    public:
        explicit FunctionHolder(Function&& f) : function_(std::forward<Function>(f)) {}
        void run() override { function_(); }

    private:
        std::decay_t<Function> function_;
    };
    post(std::make_unique<FunctionHolder>(std::forward<Function>(function)));
}

// Removes the functions posted so far from the queue and returns them.
std::vector<std::unique_ptr<PostedFunction>> takePostedFunctions();
bool hasPostedFunctions();

// Makes the calling thread the main thread.
void claimMainThread();
bool isMainThread();

}  // namespace engine
