#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <sstream>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "client_world.h"
#include "damaged_message.h"
#include "protocol/login_context.h"
#include "protocol/xmpp_listener_task.h"
#include "protocol/xmpp_notifier_task.h"

// Makes an element for each name, with the name as its text. For example, "a b" becomes `<a>a</a><b>b</b>`. A test then
// expects joinFields() to return "a b" for the fields of the record, which shows that no field was read from a wrong
// element.
inline std::string makeElements(const std::string& names) {
    std::string elements;
    std::istringstream input(names);
    for (std::string name; input >> name;) elements += "<" + name + ">" + name + "</" + name + ">";
    return elements;
}
template <class... Fields>
std::string joinFields(const Fields&... fields) {
    std::ostringstream output;
    output << std::boolalpha;
    std::string_view gap;
    ((output << std::exchange(gap, " ") << fields), ...);
    return output.str();
}

// Tests single messages with a player who is logged in. A test checks the XML of a request, and the record that is made
// from a reply or a push.
//
//     auto* leave = new game_tasks::LeaveGameTask;
//     leave->LeaveGame(table);
//     auto request = sendRequest(leave);
//     EXPECT_EQ(request.query, R"(<query xmlns="yarvel:iq:leavetable"/>)");
//     EXPECT_EQ(request.replyWithError("<error xmlns='yarvel:iq:leavetable'>No</error>")->error, "No");
//
// The task also reads damaged copies of each server message, and must not throw an exception.
class MessageTest : public testing::Test {
protected:
    MessageTest() : server(world.logIn()) {
        buzz::login_context() = {.client = world.pump->client(),
                                 .game_domains = {buzz::Jid("game.quiz.test")},
                                 .login_domains = {buzz::Jid("quiz.test"), buzz::Jid("guest.quiz.test")}};
    }
    ~MessageTest() override { buzz::login_context() = {}; }

    template <class T>
    class SentRequest {
    public:
        // Both send a reply, of the type "result" or "error", and return the record that the request's callback
        // receives.
        std::unique_ptr<T> replyWithResult(std::string_view payload, std::string_view from = "") {
            readDamagedCopies(task_, payload, true);
            test_.server.answer(request_, payload, from);
            return waitForRecord(true);
        }
        std::unique_ptr<T> replyWithError(std::string_view payload, std::string_view from = "") {
            readDamagedCopies(task_, payload, false);
            test_.server.refuse(request_, payload, from);
            return waitForRecord(false);
        }

        const std::string query;             // the `query` element that was sent
        const std::string typeAndRecipient;  // the type and the recipient, as in "get game.quiz.test"

    private:
        friend class MessageTest;
        struct Reply {
            bool ok = false;
            std::unique_ptr<T> record;
        };
        SentRequest(MessageTest& test, buzz::XmppNotifierTask<T>& task, practice::Element request,
                    std::shared_ptr<Reply> reply)
            : query(request.source.substr(request.source.find("<query"),
                                          request.source.rfind("</iq>") - request.source.find("<query"))),
              typeAndRecipient(request.attribute("type") + " " + request.attribute("to")),
              test_(test),
              task_(task),
              request_(std::move(request)),
              reply_(std::move(reply)) {}

        std::unique_ptr<T> waitForRecord(bool ok) {
            EXPECT_TRUE(test_.world.waitUntil([this] { return reply_->record != nullptr; }));
            EXPECT_EQ(reply_->ok, ok);
            return std::move(reply_->record);
        }

        MessageTest& test_;
        buzz::XmppNotifierTask<T>& task_;  // deletes itself after the reply
        const practice::Element request_;
        const std::shared_ptr<Reply> reply_;
    };

    // Creates and sends a request in one step: sendRequest(&game_tasks::LeaveGameTask::LeaveGame, table).
    template <class Task, class... Parameters>
    auto sendRequest(void (Task::*fillRequest)(Parameters...), std::type_identity_t<Parameters>... arguments) {
        auto* request = new Task;
        (request->*fillRequest)(arguments...);
        return sendRequest(request);
    }

    template <class T>
    SentRequest<T> sendRequest(buzz::XmppNotifierTask<T>* request) {
        const auto reply = std::make_shared<typename SentRequest<T>::Reply>();
        request->callback = [reply](bool ok, std::unique_ptr<T> record) {
            reply->ok = ok;
            reply->record = std::move(record);
        };
        request->Start();
        return {*this, *request, server.expectStanza("iq"), reply};
    }

    // Starts the listener and sends a push to it. Returns the record that the listener's callback receives.
    template <class T>
    std::unique_ptr<T> receivePush(buzz::XmppListenerTask<T>* listener, std::string_view payload,
                                   std::string_view from = "") {
        std::unique_ptr<T> record;
        listener->callback = [&](std::unique_ptr<T> pushed) { record = std::move(pushed); };
        readDamagedCopies(*listener, payload);
        listener->Start();
        server.expectAcknowledgement(server.push(payload, from));
        EXPECT_TRUE(world.waitUntil([&] { return record != nullptr; }));
        listener->Abort();
        world.processMessages();
        return record;
    }

    ClientWorld world;
    practice::ClientConnection& server;
};
