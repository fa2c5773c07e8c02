#pragma once

#include <functional>
#include <map>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <utility>

#include "platform/threads/main_thread_link.h"

// Who hears which push of the server: a line for each. The session owns the table, and starts the listeners. It writes
// its own lines, and the game's controller all others before the first login.
class PushTable {
public:
    template <class Record>
    using Handler = std::function<void(std::unique_ptr<Record>)>;

    // Main thread. The handler gets each record there: as a unique_ptr to keep, or as a const reference for the call.
    //
    //     pushes.on<AnswerListenerTask>([this](std::unique_ptr<YarvelAnswer> answer) { ... });
    //     pushes.on<AchievementListener>(achievements, &Achievements::OnAchievementUnlocked);
    template <class Listener, class Function>
    void on(Function function);
    template <class Listener, class Object, class Method>
    void on(Object& object, Method method) {
        on<Listener>(std::bind_front(method, &object));
    }

    // On the XMPP thread, at each login; the listeners end with it. What they hear comes as long as the link's owner
    // is there.
    void Start(const quobi::MainThreadLink& main_thread) const {
        for (const auto& [record, row] : rows_) row.start(main_thread);
    }

    // For tests, which tell the game of a record by calling its handler, and hear a push in its place.
    template <class Record>
    Handler<Record>& handlerOf() const {
        return *static_cast<Handler<Record>*>(rows_.at(typeid(Record)).handler.get());
    }
    std::size_t size() const { return rows_.size(); }

private:
    struct Row {
        std::shared_ptr<void> handler;
        std::function<void(const quobi::MainThreadLink&)> start;
    };
    std::map<std::type_index, Row> rows_;  // by record
};

template <class Listener, class Function>
void PushTable::on(Function function) {
    using Record = typename Listener::Record;
    const auto handler = std::make_shared<Handler<Record>>([function](std::unique_ptr<Record> push) {
        if constexpr (std::is_invocable_v<Function, std::unique_ptr<Record>>) {
            function(std::move(push));
        } else {
            function(*push);
        }
    });
    rows_[typeid(Record)] = {handler, [handler](const quobi::MainThreadLink& main_thread) {
                                 auto* listener = new Listener;  // its runner deletes it
                                 listener->callback = main_thread.guard(
                                     [handler](std::unique_ptr<Record> push) { (*handler)(std::move(push)); });
                                 listener->Start();
                             }};
}
