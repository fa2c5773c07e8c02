#pragma once

#include <functional>
#include <map>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

#include "platform/threads/main_thread_dispatcher.h"

// Stores one handler for each type of push from the server, and starts the listeners. The session owns this object and
// registers its own handlers. The game's controller registers all others before the first login.
class PushHandlers {
public:
    template <class Record>
    using Handler = std::function<void(std::unique_ptr<Record>)>;

    // Registers a handler. Both this function and the handler are called on the main thread. The handler receives the
    // data of each push as a unique_ptr, or as a const reference that is valid only during the call.
    //
    //     pushes.on<ProcessDeeplinkTask>([this](const DeeplinkData& link) { ... });
    //     pushes.on<AchievementListener>(achievements, &Achievements::OnAchievementUnlocked);
    //
    // Some pushes need TablePushHandlers::on() instead. Its comment in controller/session_relay.cpp tells which.
    template <class Listener, class Function>
    void on(Function function);
    template <class Listener, class Object, class Method>
    void on(Object& object, Method method) {
        on<Listener>(std::bind_front(method, &object));
    }

    // Starts all listeners. Called on the XMPP thread at each login. The listeners end with the login. Pushes are
    // passed to the handlers only while the owner of `main_thread` exists.
    void StartListeners(const quobi::MainThreadDispatcher& main_thread) const {
        for (const auto& [record, row] : registered_handlers_) row.start_listener(main_thread);
    }

    // Returns the handler of the pushes whose data has the type `Record`. The caller can replace it. A test can also
    // call it to simulate a push.
    template <class Record>
    Handler<Record>& HandlerFor() const {
        return *static_cast<Handler<Record>*>(registered_handlers_.at(typeid(Record)).handler.get());
    }
    // For tests: returns the record types of all pushes.
    std::vector<std::type_index> RecordTypes() const {
        std::vector<std::type_index> types;
        for (const auto& [record, row] : registered_handlers_) types.push_back(record);
        return types;
    }

private:
    struct RegisteredHandler {
        std::shared_ptr<void> handler;
        std::function<void(const quobi::MainThreadDispatcher&)> start_listener;
    };
    std::map<std::type_index, RegisteredHandler> registered_handlers_;  // by the type of the record
};

template <class Listener, class Function>
void PushHandlers::on(Function function) {
    using Record = typename Listener::Record;
    const auto handler = std::make_shared<Handler<Record>>([function](std::unique_ptr<Record> push) {
        if constexpr (std::is_invocable_v<Function, std::unique_ptr<Record>>) {
            function(std::move(push));
        } else {
            function(*push);
        }
    });
    registered_handlers_[typeid(Record)] = {
        handler, [handler](const quobi::MainThreadDispatcher& main_thread) {
            auto* listener = new Listener;  // The task runner deletes the listener.
            listener->callback =
                main_thread.bindToOwner([handler](std::unique_ptr<Record> push) { (*handler)(std::move(push)); });
            listener->Start();
        }};
}
