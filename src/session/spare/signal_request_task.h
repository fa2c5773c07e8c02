#pragma once

#include <string>
#include <string_view>

#include "protocol/xmpp_notifier_task.h"

namespace buzz {

// Base of the requests that tell their answer by signals, on the XMPP thread; when they give up, by SignalTaskTimeout.
// Their ids are a word of their own and a number. What they offer to build a request answers RESULT_BAD_STATE once the
// task has started.
class SignalRequestTask : public RequestTask {
public:
    sigslot::signal<XmppTask*> SignalTaskTimeout;

protected:
    // `id_word` must outlive the process.
    SignalRequestTask(std::string_view name_space, std::string_view id_word)
        : RequestTask(name_space), id_word_(id_word) {
        is_asked_again = true;
    }

private:
    void GiveUp() override { SignalTaskTimeout(this); }
    std::string NextId() final;

    const std::string_view id_word_;
};

}  // namespace buzz
