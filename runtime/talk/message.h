#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

namespace talk_base {

class MessageHandler;

// What a message carries. The message owns it, however the message ends.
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

    // The value inside the TypedMessageData<T> it was posted with; throws when it carries none.
    template <class T>
    T& Value() const {
        auto* const typed = dynamic_cast<TypedMessageData<T>*>(data.get());
        if (!typed) throw std::bad_cast();
        return typed->data();
    }
};

// Receives messages on the threads they were posted to. Its end takes its waiting messages from every thread, so let
// it end on the thread that runs them, or once that thread has stopped.
class MessageHandler {
public:
    virtual ~MessageHandler();

    // The message and its data end when this returns; move the data out to keep it.
    virtual void OnMessage(Message* message) = 0;
};

}  // namespace talk_base
