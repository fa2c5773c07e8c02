#pragma once

#include <utility>

#include "platform/threads/main_thread_dispatcher.h"
#include "session/request.h"

// Sends requests that are not repeated. Only source files of roles should include this header, because it is slow to
// compile.
namespace roles {

// Sends a request once. Drops the request silently while nobody is logged in. `build` fills in the request: see
// MakeRequestJob().
template <class Task, class Build>
void sendRequest(Build build, decltype(Task::callback) callback = nullptr) {
    if (!CJabber::isJabberInitialised()) return;
    CJabber::getInstance()->StartNotifierTask(MakeRequestJob<Task>(std::move(build), std::move(callback)));
}

// Sends a request once. When the reply arrives, calls `onReply(ok, reply)` on the main thread. The call is dropped if
// the owner of the dispatcher has been destroyed by then. `onReply` may move data out of the reply.
template <class Task, class Build, class OnReply>
void sendRequest(const quobi::MainThreadDispatcher& mainThread, Build build, OnReply onReply) {
    auto callback = [onReply = std::move(onReply)](bool ok, auto reply) mutable { onReply(ok, *reply); };
    sendRequest<Task>(std::move(build), mainThread.bindToOwner(std::move(callback)));
}

}  // namespace roles
