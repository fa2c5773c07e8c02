#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "platform/threads/post_on_main_thread.h"
#include "protocol/message_task.h"
#include "protocol/task_session.h"

// A request to the server: one task sends it, waits for the reply, and hands the record read from it to the main
// thread. To write one:
//
// - Put its record, a plain struct, into the header of its subject (players.h), and its class into the file pair of
//   the requests on that subject (table_requests.h). Derive it from XmppNotifierTask<record>, give the constructor the
//   namespace of the message, and add one function that builds the request and ExtractFromPacket, which reads the
//   reply.
// - Build with MakeQuery. Read with Query(iq) and the helpers in message_task.h and record_readers.h; what is missing
//   reads as "", 0 or false. ErrorText reads why the server refused. When a reply says no more than that, derive from
//   XmppOutcomeTask, which reads it.
// - Test it in tests/protocol; message_test.h there shows how.
//
// Whoever wants to know something then does this on the XMPP thread:
//
//     auto* request = new game_tasks::GameChallengeTask;  // its runner deletes it
//     request->callback = [](bool ok, std::unique_ptr<FriendChallengeStruct> reply) { ... };
//     request->SendGameChallenge(table, ids);
//     request->Start();
namespace buzz {

// Everything about a request that does not depend on its record.
class RequestTask : public MessageTask {
public:
    // For what the game asks again by itself, in this login or the next. When nobody answers that, only the request has
    // failed, and its callback hears a refusal without a word. Silence about anything else ends the login; here it
    // would end one login after the other. Insist in session/request.h sets it.
    bool is_asked_again = false;

protected:
    explicit RequestTask(std::string_view name_space);

    using Fields = std::initializer_list<std::pair<std::string_view, std::string_view>>;

    // Begins the request: an iq of that type ("get" or "set") with an empty `query`, or one with these children.
    XmlElement& MakeQuery(std::string_view type, const Jid& to, Fields children = {});
    XmlElement& MakePacket(std::string_view type, const Jid& to);

    // The text of the reply's `error` child, or the other one when there is none.
    std::string ErrorText(const XmlElement& iq, std::string_view otherwise = {}) const;
    // The request itself is at fault. Any other refusal leaves open whether anybody has looked at it.
    static bool IsRefusedForGood(const XmlElement& iq);

    std::string ClassName() const;

    int ProcessStart() override;
    int ProcessResponse() override;

private:
    int OnTimeout() final;
    virtual void GiveUp();
    virtual Subject About() const;  // a game when a table is asked, else the account
    bool HandleStanza(const XmlElement& stanza) final;
    virtual std::string NextId() = 0;
    virtual void Deliver(bool ok, const XmlElement& iq) = 0;

    std::string request_id_;
    std::unique_ptr<XmlElement> request_;
    bool answered_ = false;
};

template <class T>
class XmppNotifierTask : public RequestTask {
public:
    // Runs on the main thread, unless the login ends first.
    std::function<void(bool ok, std::unique_ptr<T> reply)> callback;

protected:
    using RequestTask::RequestTask;

    // `ok` says whether the server granted the request, `iq` is its whole reply.
    virtual T ExtractFromPacket(bool ok, const XmlElement& iq) = 0;

private:
    std::string NextId() override {
        static int next = 0;  // for the life of the process, so that no late reply meets a new request
        return ClassName() + std::to_string(next++);
    }
    void Deliver(bool ok, const XmlElement& iq) final {
        // What the callback holds ends with its call, on the main thread.
        PostOnMainThread::PostToMain(std::move(callback), ok, std::unique_ptr<T>(new T(ExtractFromPacket(ok, iq))));
    }
};

// A request that is granted without a word, or refused with an `error`: all that its record needs to have. It may have
// `is_final` as well, for a refusal after which it is of no use to ask again.
template <class T>
class XmppOutcomeTask : public XmppNotifierTask<T> {
protected:
    // `refusal` must outlive the task; it stands in for the error of a reply that has none.
    explicit XmppOutcomeTask(std::string_view name_space, std::string_view refusal = {})
        : XmppNotifierTask<T>(name_space), refusal_(refusal) {}

private:
    T ExtractFromPacket(bool ok, const XmlElement& iq) final {
        T outcome;
        if (!ok) outcome.error = this->ErrorText(iq, refusal_);
        if constexpr (requires { outcome.is_final; }) outcome.is_final = !ok && this->IsRefusedForGood(iq);
        return outcome;
    }

    const std::string_view refusal_;
};

}  // namespace buzz
