#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/threads/post_on_main_thread.h"
#include "protocol/login_context.h"
#include "protocol/message_task.h"

// Each request to the server is sent by a task. The task waits for the reply, stores its content in a plain struct, the
// record, and passes the record to the main thread. To add a request:
//
// - Define the record in the header of its subject, such as players.h.
// - Derive a class from XmppNotifierTask<record>, in the header for requests on this subject, such as table_requests.h.
//   Pass the namespace of the message to the constructor. Add a function that builds the request. Implement
//   ExtractFromPacket(), which reads the reply.
// - Build the request with MakeQuery(). Read the reply with QueryElement(iq) and the functions in message_task.h and
//   record_readers.h. Missing fields are read as "", 0 or false. ErrorText() returns why the server rejected the
//   request. If the reply contains nothing else, derive the class from XmppOutcomeTask, which already reads the error.
// - Add a test to tests/protocol. message_test.h in this folder shows how.
//
// To send a request, run the following code on the XMPP thread:
//
//     auto* request = new game_tasks::GameChallengeTask;  // deleted by its task runner
//     request->callback = [](bool ok, std::unique_ptr<FriendChallengeStruct> reply) { ... };
//     request->SendGameChallenge(table, ids);
//     request->Start();
namespace buzz {

// The part of XmppNotifierTask that does not depend on the template parameter.
class RequestTask : public MessageTask {
public:
    // Decides what happens if the request gets no reply in time. If this is true, the callback receives an empty
    // rejection. Otherwise the login ends. Set this to true if the game does not need the reply, or if it may send the
    // same request again after the next login, because a silent server could otherwise end one login after another.
    bool keeps_login_without_reply = false;
    // The object that handles the replies to a repeated request. Set only by RequestUntilAccepted() in
    // session/request.h. The game destroys this object when it no longer needs a reply. After that, a missing reply has
    // no effect.
    //
    // If this is set, the task also waits for a reply after the time-out, and passes it to the callback. It ignores a
    // late rejection that is only temporary, because the time-out has already counted as a rejection.
    std::optional<std::weak_ptr<void>> reply_handler;

protected:
    explicit RequestTask(std::string_view name_space);

    using Fields = std::initializer_list<std::pair<std::string_view, std::string_view>>;

    // MakeQuery() creates the request, which is an `iq` element of the type "get" or "set" with a `query` element. It
    // returns the `query` element. MakePacket() creates and returns an `iq` element without a `query`.
    XmlElement& MakeQuery(std::string_view type, const Jid& to, Fields children = {});
    XmlElement& MakePacket(std::string_view type, const Jid& to);

    // Returns the text of the reply's `error` element, or the default text if there is none. This element has the
    // namespace of the message. The standard `error` element of XMPP is ignored.
    std::string ErrorText(const XmlElement& iq, std::string_view default_text = {}) const;
    // Returns true if the server has rejected the request as invalid, so that it is useless to repeat it.
    static bool IsFinalRejection(const XmlElement& iq);
    bool IsReplyLate() const { return is_reply_late_; }

    std::string ClassName() const;

    int ProcessStart() override;
    int ProcessResponse() override;

private:
    int OnTimeout() final;
    virtual void OnNoReply();
    // Returns the subject of the reply. By default, this is Game if the request is sent to a JID with a user name, such
    // as a table, otherwise Account.
    virtual MessageSubject RequestSubject() const;
    bool HandleStanza(const XmlElement& stanza) final;
    virtual std::string NextId() = 0;
    virtual void DeliverRecord(bool ok, const XmlElement& iq) = 0;

    std::string request_id_;
    std::unique_ptr<XmlElement> request_;
    bool is_answered_ = false;
    bool is_reply_late_ = false;
};

template <class T>
class XmppNotifierTask : public RequestTask {
public:
    // Called on the main thread. Not called if the connection is closed before the reply arrives.
    std::function<void(bool ok, std::unique_ptr<T> reply)> callback;

protected:
    using RequestTask::RequestTask;

    // Returns the content of the reply `iq`. `ok` is false if the server has rejected the request or has not replied.
    virtual T ExtractFromPacket(bool ok, const XmlElement& iq) = 0;

private:
    std::string NextId() override {
        // The counter is never reset, so that a late reply cannot be mistaken for the reply to a new request.
        static int next = 0;
        return ClassName() + std::to_string(next++);
    }
    void DeliverRecord(bool ok, const XmlElement& iq) final {
        auto record = std::make_unique<T>(ExtractFromPacket(ok, iq));
        if (IsReplyLate() && !ok && !IsFinal(*record)) return;
        // The callback is moved, so that the objects it has captured are destroyed on the main thread. A repeated
        // request keeps its callback for a late reply. Any thread may destroy that callback: it owns no objects.
        PostOnMainThread::PostToMain(reply_handler ? callback : std::move(callback), ok, std::move(record));
    }
    static bool IsFinal(const T& rejection) {
        if constexpr (requires { rejection.is_final_rejection; }) {
            return rejection.is_final_rejection;
        } else {
            return false;
        }
    }
};

// A request whose reply is empty, or contains only an `error` element. `T` must have the member `error`. It may also
// have the member `is_final_rejection`, which becomes true if it is useless to repeat the request.
template <class T>
class XmppOutcomeTask : public XmppNotifierTask<T> {
protected:
    // `default_error` is used if the server rejects the request without an `error` element. The text must outlive the
    // task.
    explicit XmppOutcomeTask(std::string_view name_space, std::string_view default_error = {})
        : XmppNotifierTask<T>(name_space), default_error_(default_error) {}

private:
    T ExtractFromPacket(bool ok, const XmlElement& iq) final {
        T outcome;
        if (!ok) outcome.error = this->ErrorText(iq, default_error_);
        if constexpr (requires { outcome.is_final_rejection; })
            outcome.is_final_rejection = !ok && this->IsFinalRejection(iq);
        return outcome;
    }

    const std::string_view default_error_;
};

}  // namespace buzz
