#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "session/jabber.h"
#include "session/persistent_request.h"

// Functions that send requests to the server. The headers of classes should not include this header, because it
// includes many others.

// Returns a job for CJabber::StartNotifierTask() that sends a request. The job runs on the XMPP thread. It calls
// `build(task)` or `build(task, game_server)` to fill in the request, so `build` must own all data that it uses.
// `reply_handler` is set only for requests that are repeated: see RequestTask.
template <class Task, class Build>
std::function<void()> MakeRequestJob(Build build, decltype(Task::callback) callback,
                                     std::optional<std::weak_ptr<void>> reply_handler = {}) {
    return [build = std::move(build), callback = std::move(callback), reply_handler = std::move(reply_handler),
            game_server = CJabber::getInstance()->getGameServer()] {
        auto* task = new Task;  // The task runner deletes the task.
        task->callback = callback;
        task->keeps_login_without_reply = reply_handler.has_value();
        task->reply_handler = reply_handler;
        if constexpr (std::is_invocable_v<const Build&, Task&>) {
            build(*task);
        } else {
            build(*task, game_server);
        }
        task->Start();
    };
}

// Sends a request and repeats it until `on_reply(ok, reply)` returns true. Use this only for requests that can be
// repeated without harm, because a reply may be lost when its login ends. A missing reply counts as a rejection after
// 30 seconds, but `on_reply` still receives a later reply, unless this is a temporary rejection.
//
//     config_ = RequestUntilAccepted<GameConfigTask>(
//         [](auto& task, const buzz::Jid& game_server) { task.AskForGameConfig(game_server); },
//         [this](bool ok, const GameConfigStruct& config) {
//             if (ok) Apply(config);
//             return ok;
//         });
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<PersistentRequest> RequestUntilAccepted(
    Build build, OnReply on_reply,
    PersistentRequest::RepeatMode repeat_mode = PersistentRequest::RepeatMode::UntilAccepted) {
    auto request = engine::create<PersistentRequest>();
    // Without a session nothing can be sent, so the request counts as finished.
    if (!CJabber::isJabberInitialised()) return request;
    // The callback below has only a weak pointer to the handler, because the handler must not be destroyed on the XMPP
    // thread.
    auto reply_handler = std::make_shared<OnReply>(std::move(on_reply));
    auto callback = [request = engine::Weak(request.get()), weak_handler = std::weak_ptr(reply_handler)](bool ok,
                                                                                                         auto reply) {
        const auto locked_request = request.lock();
        if (const auto handler = weak_handler.lock()) request->OnReply((*handler)(ok, *reply));
    };
    std::optional<std::weak_ptr<void>> repeated_handler;
    if (repeat_mode == PersistentRequest::RepeatMode::UntilAccepted) repeated_handler = reply_handler;
    request->Start(MakeRequestJob<Task>(std::move(build), std::move(callback), std::move(repeated_handler)),
                   std::move(reply_handler), repeat_mode);
    return request;
}

// Sends a request only once, now or after the next login. Use this for requests that cost or earn something, because
// they must not be repeated. `on_reply(ok, reply)` receives the reply, unless the reply is lost.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<PersistentRequest> RequestOnce(Build build, OnReply on_reply) {
    const auto handle_reply = [on_reply = std::move(on_reply)](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return true;
    };
    return RequestUntilAccepted<Task>(std::move(build), handle_reply, PersistentRequest::RepeatMode::UntilSent);
}

// Sends a request until the server accepts it or rejects it as invalid (see `is_final_rejection` in XmppOutcomeTask),
// but gives up after ten replies or time-outs. Use this for actions that the server performs only once. Any other
// rejection may mean that the server is busy, so another attempt may succeed. It may also mean that the server has
// already performed the action, so the number of attempts is limited. `on_reply(ok, reply)` receives the reply to each
// attempt. A missing reply counts as a rejection after 30 seconds.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<PersistentRequest> RequestWithRetryLimit(Build build, OnReply on_reply) {
    constexpr int kMaxReplies = 10;  // The delays between ten attempts add up to about four minutes.
    const auto handle_reply = [on_reply = std::move(on_reply), reply_count = 0](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return ok || reply.is_final_rejection || ++reply_count == kMaxReplies;
    };
    return RequestUntilAccepted<Task>(std::move(build), handle_reply);
}
