#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "platform/threads/main_thread_link.h"
#include "session/jabber.h"

// How every request leaves. For the roles' source files only: this header is heavy.
namespace roles {

// `build(task)` or `build(task, gameServer)` fills the task in on the XMPP thread, so it must own all that it uses.
// While nobody is logged in, the request is dropped without a word.
template <class Task, class Build>
void launchRequest(Build build, decltype(Task::callback) callback = nullptr) {
    if (!CJabber::isJabberInitialised()) return;
    CJabber& session = *CJabber::getInstance();
    session.StartNotifierTask(
        [build = std::move(build), callback = std::move(callback), gameServer = session.getGameServer()] {
            auto* task = new Task;  // its runner deletes it
            task->callback = callback;
            if constexpr (std::is_invocable_v<const Build&, Task&>) {
                build(*task);
            } else {
                build(*task, gameServer);
            }
            task->Start();
        });
}

// `onReply(ok, reply)` runs on the main thread, unless the link has ended. It may move from the reply.
template <class Task, class Build, class OnReply>
void launchRequest(const quobi::MainThreadLink& link, Build build, OnReply onReply) {
    auto callback = [onReply = std::move(onReply)](bool ok, auto reply) mutable { onReply(ok, *reply); };
    launchRequest<Task>(std::move(build), link.guard(std::move(callback)));
}

}  // namespace roles
