#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

namespace talk_base {

class MessageHandler;

// The data of a message. The message owns the data and deletes it, even if no handler has received it.
class MessageData {
public:
    virtual ~MessageData() = default;
};

template <class T>
class TypedMessageData : public MessageData {
public:
    explicit TypedMessageData(T value) : value_(std::move(value)) {}

    T& data() { return value_; }
    const T& data() const { return value_; }

private:
    T value_;
};

struct Message {
    MessageHandler* handler = nullptr;
    int id = 0;
    std::unique_ptr<MessageData> data;

    // Returns the value of the TypedMessageData<T> that the message was posted with. Throws std::bad_cast if the
    // message has no data of this type.
    template <class T>
    T& Value() const {
        auto* const typed_data = dynamic_cast<TypedMessageData<T>*>(data.get());
        if (!typed_data) throw std::bad_cast();
        return typed_data->data();
    }
};

// Handles the messages that were posted to a Thread, on that thread. The destructor removes the pending messages of
// this handler from all threads, but does not wait until a running OnMessage has returned. So destroy a handler only on
// the thread that handles its messages, or after that thread has stopped.
class MessageHandler {
public:
    virtual ~MessageHandler();

    // The message and its data are deleted when this function returns. Move the data out to keep it.
    virtual void OnMessage(Message* message) = 0;
};

}  // namespace talk_base
