#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "session/insistence.h"
#include "session/jabber.h"

// Functions that send requests to the server. Include this header only in source files, because it includes many
// others.

// Returns a job for CJabber::StartNotifierTask() that sends a request. The job runs on the XMPP thread. It calls
// `build(task)` or `build(task, game_server)` to fill in the request, so `build` must own all data that it uses.
template <class Task, class Build>
std::function<void()> MakeRequest(Build build, decltype(Task::callback) callback, bool is_asked_again = false) {
    return [build = std::move(build), callback = std::move(callback), is_asked_again,
            game_server = CJabber::getInstance()->getGameServer()] {
        auto* task = new Task;  // The task runner deletes the task.
        task->callback = callback;
        task->is_asked_again = is_asked_again;
        if constexpr (std::is_invocable_v<const Build&, Task&>) {
            build(*task);
        } else {
            build(*task, game_server);
        }
        task->Start();
    };
}

// Sends a request and repeats it until `on_reply(ok, reply)` returns true. Use this only for requests that can be
// repeated without harm, because a reply may be lost when its login ends.
//
//     config_ = RequestUntilAccepted<GameConfigTask>(
//         [](auto& task, const buzz::Jid& game_server) { task.AskForGameConfig(game_server); },
//         [this](bool ok, const GameConfigStruct& config) {
//             if (ok) Apply(config);
//             return ok;
//         });
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> Insist(Build build, OnReply on_reply,
                                             Insistence::Repeats repeats = Insistence::Repeats::Always) {
    auto asking = engine::create<Insistence>();
    // Without a session nothing can be sent, so the request counts as finished.
    if (!CJabber::isJabberInitialised()) return asking;
    // The callback below has only a weak pointer to the handler, because the handler must not be destroyed on the XMPP
    // thread.
    auto listener = std::make_shared<OnReply>(std::move(on_reply));
    auto callback = [asking = engine::Weak(asking.get()), heard_by = std::weak_ptr(listener)](bool ok, auto reply) {
        const auto kept = asking.hold();
        if (const auto hears = heard_by.lock()) asking->OnReply((*hears)(ok, *reply));
    };
    const bool is_asked_again = repeats == Insistence::Repeats::Always;
    asking->Begin(MakeRequest<Task>(std::move(build), std::move(callback), is_asked_again), std::move(listener),
                  repeats);
    return asking;
}

// Sends a request only once, now or after the next login. Use this for requests that cost or earn something, because
// they must not be repeated. `on_reply(ok, reply)` receives the reply, unless the reply is lost.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> InsistOnSending(Build build, OnReply on_reply) {
    const auto hear = [on_reply = std::move(on_reply)](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return true;
    };
    return Insist<Task>(std::move(build), hear, Insistence::Repeats::UntilSent);
}

// Sends a request and repeats it until the server accepts it or finally rejects it (see XmppOutcomeTask), but for at
// most about four minutes. Use this for actions that the server performs only once. A rejection may mean that the
// server is busy, so it is worth another attempt. It may also mean that the server has already performed the action, so
// the attempts must end at some time. `on_reply(ok, reply)` receives every reply.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> InsistForMinutes(Build build, OnReply on_reply) {
    constexpr int kMostAnswers = 9;  // The delays between nine attempts add up to about four minutes.
    const auto hear = [on_reply = std::move(on_reply), answers = 0](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return ok || reply.is_final || ++answers == kMostAnswers;
    };
    return Insist<Task>(std::move(build), hear);
}
