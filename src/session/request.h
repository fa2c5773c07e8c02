#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "session/insistence.h"
#include "session/jabber.h"

// How requests leave. For source files only: this header is heavy.

// The job that sends a request: see CJabber::StartNotifierTask. `build(task)` or `build(task, game_server)` fills the
// task in on the XMPP thread, so it must own all that it uses.
template <class Task, class Build>
std::function<void()> MakeRequest(Build build, decltype(Task::callback) callback, bool is_asked_again = false) {
    return [build = std::move(build), callback = std::move(callback), is_asked_again,
            game_server = CJabber::getInstance()->getGameServer()] {
        auto* task = new Task;  // its runner deletes it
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

// Asks until `on_reply(ok, reply)` returns true: that was the last word. Only for what may be done twice without harm,
// since an answer may be lost with its login.
//
//     config_ = Insist<GameConfigTask>(
//         [](auto& task, const buzz::Jid& game_server) { task.AskForGameConfig(game_server); },
//         [this](bool ok, const GameConfigStruct& config) {
//             if (ok) Apply(config);
//             return ok;
//         });
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> Insist(Build build, OnReply on_reply,
                                             Insistence::Repeats repeats = Insistence::Repeats::Always) {
    auto asking = engine::create<Insistence>();
    if (!CJabber::isJabberInitialised()) return asking;              // nobody to ask, so it is over
    auto listener = std::make_shared<OnReply>(std::move(on_reply));  // which must not end on the XMPP thread
    auto callback = [asking = engine::Weak(asking.get()), heard_by = std::weak_ptr(listener)](bool ok, auto reply) {
        const auto kept = asking.hold();
        if (const auto hears = heard_by.lock()) asking->OnReply((*hears)(ok, *reply));
    };
    const bool is_asked_again = repeats == Insistence::Repeats::Always;
    asking->Begin(MakeRequest<Task>(std::move(build), std::move(callback), is_asked_again), std::move(listener),
                  repeats);
    return asking;
}

// For what pays or spends: sends the request once, now or at the next login. `on_reply(ok, reply)` hears the answer,
// unless that is lost.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> InsistOnSending(Build build, OnReply on_reply) {
    const auto hear = [on_reply = std::move(on_reply)](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return true;
    };
    return Insist<Task>(std::move(build), hear, Insistence::Repeats::UntilSent);
}

// For what the server does only once. When it says no, or nothing, it may be busy, or have done it; so it is asked for
// some minutes, unless its no is final (see XmppOutcomeTask). `on_reply(ok, reply)` hears every answer.
template <class Task, class Build, class OnReply>
[[nodiscard]] engine::Ref<Insistence> InsistForMinutes(Build build, OnReply on_reply) {
    constexpr int kMostAnswers = 9;  // the pauses between them make four minutes
    const auto hear = [on_reply = std::move(on_reply), answers = 0](bool ok, auto& reply) mutable {
        on_reply(ok, reply);
        return ok || reply.is_final || ++answers == kMostAnswers;
    };
    return Insist<Task>(std::move(build), hear);
}
