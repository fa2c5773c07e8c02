#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/threads/post_on_main_thread.h"
#include "protocol/login_context.h"
#include "protocol/message_task.h"

// A push is a message that the server sends without a request. For each kind of push, one task listens as long as the
// player is logged in. The task confirms the push, stores its content in a plain struct, the record, and passes the
// record to the main thread. To add a push:
//
// - Define the record in the header of its subject, such as players.h.
// - Derive a class from XmppListenerTask<record>, in the header for pushes on this subject, such as table_pushes.h.
//   Pass the namespace of the message to the constructor, and also MessageSubject::Game if tables send the push.
//   Implement ExtractFromPacket(), which reads the push.
// - Read the fields with QueryElement(iq) and the functions in message_task.h and record_readers.h. Missing fields
//   are read as "", 0 or false.
// - Register a handler for the push in controller/session_relay.cpp. TablePushHandlers in that file tells which pushes
//   need tablePushes.on() instead of pushHandlers.on().
// - Add a test to tests/protocol. message_test.h in this folder shows how.
namespace buzz {

// The part of XmppListenerTask that does not depend on the template parameter.
class PushTask : public MessageTask {
protected:
    explicit PushTask(std::string_view name_space, MessageSubject subject = MessageSubject::Account)
        : MessageTask(name_space), subject_(subject) {}

    int ProcessStart() final { return STATE_BLOCKED; }  // The task only waits for pushes.

private:
    bool HandleStanza(const XmlElement& stanza) final;
    virtual void DeliverRecord(const XmlElement& iq) = 0;

    const MessageSubject subject_;
};

template <class T>
class XmppListenerTask : public PushTask {
public:
    using Record = T;

    // Called on the main thread.
    std::function<void(std::unique_ptr<T> push)> callback;

protected:
    using PushTask::PushTask;

    // Returns the content of the push. The push always has a `query` element.
    virtual T ExtractFromPacket(const XmlElement& iq) = 0;

private:
    void DeliverRecord(const XmlElement& iq) final {
        PostOnMainThread::PostToMain(callback, std::unique_ptr<T>(new T(ExtractFromPacket(iq))));
    }
};

}  // namespace buzz
