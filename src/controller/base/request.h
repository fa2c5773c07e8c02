#pragma once

#include <utility>

#include "platform/threads/main_thread_link.h"
#include "session/request.h"

// How a request leaves that is made once. For the roles' source files only: this header is heavy.
namespace roles {

// While nobody is logged in, the request is dropped without a word. See MakeRequest for `build`.
template <class Task, class Build>
void launchRequest(Build build, decltype(Task::callback) callback = nullptr) {
    if (!CJabber::isJabberInitialised()) return;
    CJabber::getInstance()->StartNotifierTask(MakeRequest<Task>(std::move(build), std::move(callback)));
}

// `onReply(ok, reply)` runs on the main thread, unless the link has ended. It may move from the reply.
template <class Task, class Build, class OnReply>
void launchRequest(const quobi::MainThreadLink& link, Build build, OnReply onReply) {
    auto callback = [onReply = std::move(onReply)](bool ok, auto reply) mutable { onReply(ok, *reply); };
    launchRequest<Task>(std::move(build), link.guard(std::move(callback)));
}

}  // namespace roles
