#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <sstream>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "client_world.h"
#include "damaged.h"
#include "protocol/task_session.h"
#include "protocol/xmpp_listener_task.h"
#include "protocol/xmpp_notifier_task.h"

// `<a>a</a><b>b</b>` for "a b", and back to "a b" for the fields read from them: so a test sees at a glance which
// element each field of a record comes from.
inline std::string elements(const std::string& names) {
    std::string elements;
    std::istringstream input(names);
    for (std::string name; input >> name;) elements += "<" + name + ">" + name + "</" + name + ">";
    return elements;
}
template <class... Fields>
std::string words(const Fields&... fields) {
    std::ostringstream output;
    output << std::boolalpha;
    std::string_view gap;
    ((output << std::exchange(gap, " ") << fields), ...);
    return output.str();
}

// A player who is logged in, to try a message on: what a request says, and what becomes of a reply or a push, with all
// stanzas as they are on the wire.
//
//     auto* leave = new game_tasks::LeaveGameTask;
//     leave->LeaveGame(table);
//     auto request = ask(leave);
//     EXPECT_EQ(request.query, R"(<query xmlns="yarvel:iq:leavetable"/>)");
//     EXPECT_EQ(request.refused("<error xmlns='yarvel:iq:leavetable'>No</error>")->error, "No");
//
// Whatever the server says in a test, the task first reads with every kind of damage, and must not throw.
class MessageTest : public testing::Test {
protected:
    MessageTest() : server(world.logIn()) {
        buzz::task_session() = {.client = world.pump->client(),
                                .game_domains = {buzz::Jid("game.quiz.test")},
                                .login_domains = {buzz::Jid("quiz.test"), buzz::Jid("guest.quiz.test")}};
    }
    ~MessageTest() override { buzz::task_session() = {}; }

    template <class T>
    class Asked {
    public:
        // The record that the callback gets for a reply of type "result", or "error".
        std::unique_ptr<T> granted(std::string_view payload, std::string_view from = "") {
            readDamaged(task_, payload, true);
            test_.server.answer(request_, payload, from);
            return receive(true);
        }
        std::unique_ptr<T> refused(std::string_view payload, std::string_view from = "") {
            readDamaged(task_, payload, false);
            test_.server.refuse(request_, payload, from);
            return receive(false);
        }

        const std::string query;    // what was sent inside the iq
        const std::string address;  // its type and receiver: "get game.quiz.test"

    private:
        friend class MessageTest;
        struct Reply {
            bool ok = false;
            std::unique_ptr<T> record;
        };
        Asked(MessageTest& test, buzz::XmppNotifierTask<T>& task, practice::Element request,
              std::shared_ptr<Reply> reply)
            : query(request.source.substr(request.source.find("<query"),
                                          request.source.rfind("</iq>") - request.source.find("<query"))),
              address(request.attribute("type") + " " + request.attribute("to")),
              test_(test),
              task_(task),
              request_(std::move(request)),
              reply_(std::move(reply)) {}

        std::unique_ptr<T> receive(bool ok) {
            EXPECT_TRUE(test_.world.until([this] { return reply_->record != nullptr; }));
            EXPECT_EQ(reply_->ok, ok);
            return std::move(reply_->record);
        }

        MessageTest& test_;
        buzz::XmppNotifierTask<T>& task_;  // lives until it is answered
        const practice::Element request_;
        const std::shared_ptr<Reply> reply_;
    };

    // The same for a request that is made in one line: ask(&game_tasks::LeaveGameTask::LeaveGame, table).
    template <class Task, class... Parameters>
    auto ask(void (Task::*make)(Parameters...), std::type_identity_t<Parameters>... arguments) {
        auto* request = new Task;
        (request->*make)(arguments...);
        return ask(request);
    }

    template <class T>
    Asked<T> ask(buzz::XmppNotifierTask<T>* request) {
        const auto reply = std::make_shared<typename Asked<T>::Reply>();
        request->callback = [reply](bool ok, std::unique_ptr<T> record) {
            reply->ok = ok;
            reply->record = std::move(record);
        };
        request->Start();
        return {*this, *request, server.expect("iq"), reply};
    }

    // Starts the listener, and gives the record that its callback gets for a push from the server.
    template <class T>
    std::unique_ptr<T> push(buzz::XmppListenerTask<T>* listener, std::string_view payload, std::string_view from = "") {
        std::unique_ptr<T> record;
        listener->callback = [&](std::unique_ptr<T> pushed) { record = std::move(pushed); };
        readDamaged(*listener, payload);
        listener->Start();
        server.expectAcknowledgement(server.push(payload, from));
        EXPECT_TRUE(world.until([&] { return record != nullptr; }));
        listener->Abort();
        world.run();
        return record;
    }

    ClientWorld world;
    practice::Player& server;
};
