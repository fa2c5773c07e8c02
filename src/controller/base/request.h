#pragma once

#include <utility>

#include "platform/threads/main_thread_link.h"
#include "session/request.h"

// Sends requests that are not repeated. Only source files of roles should include this header, because it is slow to
// compile.
namespace roles {

// Sends a request once. Drops the request silently while nobody is logged in. `build` fills in the request: see
// MakeRequestJob().
template <class Task, class Build>
void launchRequest(Build build, decltype(Task::callback) callback = nullptr) {
    if (!CJabber::isJabberInitialised()) return;
    CJabber::getInstance()->StartNotifierTask(MakeRequest<Task>(std::move(build), std::move(callback)));
}

// Sends a request once and calls `onReply(ok, reply)` on the main thread. The call is dropped if the owner of the
// dispatcher has been destroyed by then. `onReply` may move data out of the reply.
template <class Task, class Build, class OnReply>
void launchRequest(const quobi::MainThreadLink& link, Build build, OnReply onReply) {
    auto callback = [onReply = std::move(onReply)](bool ok, auto reply) mutable { onReply(ok, *reply); };
    launchRequest<Task>(std::move(build), link.guard(std::move(callback)));
}

}  // namespace roles
