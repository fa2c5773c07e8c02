#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/threads/post_on_main_thread.h"
#include "protocol/message_task.h"
#include "protocol/task_session.h"

// A push from the server: one task listens for it through a whole login, acknowledges it, and hands the record read
// from it to the main thread. To write one:
//
// - Put its record, a plain struct, into the header of its subject (players.h), and its class into the file pair of
//   the pushes on that subject (table_pushes.h). Derive it from XmppListenerTask<record>, give the constructor the
//   namespace of the message, with Subject::Game when tables send it, and add ExtractFromPacket, which reads the push.
// - Read with Query(iq) and the helpers in message_task.h and record_readers.h; what is missing
//   reads as "", 0 or false.
// - Test it in tests/protocol; message_test.h there shows how.
namespace buzz {

// Everything about a push that does not depend on its record.
class PushTask : public MessageTask {
protected:
    explicit PushTask(std::string_view name_space, Subject subject = Subject::Account)
        : MessageTask(name_space), subject_(subject) {}

    int ProcessStart() final { return STATE_BLOCKED; }  // it only listens

private:
    bool HandleStanza(const XmlElement& stanza) final;
    virtual void Deliver(const XmlElement& iq) = 0;

    const Subject subject_;
};

template <class T>
class XmppListenerTask : public PushTask {
public:
    using Record = T;

    // Runs on the main thread.
    std::function<void(std::unique_ptr<T> push)> callback;

protected:
    using PushTask::PushTask;

    // `iq` is the whole push; it has a `query`.
    virtual T ExtractFromPacket(const XmlElement& iq) = 0;

private:
    void Deliver(const XmlElement& iq) final {
        PostOnMainThread::PostToMain(callback, std::unique_ptr<T>(new T(ExtractFromPacket(iq))));
    }
};

}  // namespace buzz
