#include "platform/spare/background_runner.h"

#include <jni.h>

#include "java/native_guard.h"

namespace quobi {

BackgroundRunner* BackgroundRunner::getInstance() {
    static BackgroundRunner runner;
    return &runner;
}

void BackgroundRunner::Stop() {
    if (!runner_) return;
    runner_->Stop();
    runner_.reset();
}

void BackgroundRunner::OnMessage(talk_base::Message*) { runner_->PostDelayed(100, this); }

}  // namespace quobi

extern "C" JNIEXPORT void JNICALL Java_engine_app_AppActivity_HandlerCallback(JNIEnv*, jclass) {
    engine::catchAndLogExceptions([&] { quobi::BackgroundRunner::getInstance(); });
}
