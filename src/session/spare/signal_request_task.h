#pragma once

#include <string>
#include <string_view>

#include "protocol/xmpp_notifier_task.h"

namespace buzz {

// Base class of requests that report the reply with signals, on the XMPP thread. If there is no reply in time,
// SignalTaskTimeout is emitted, unless the derived class overrides OnNoReply(). The id of a request consists of a
// prefix and a number. The functions of the derived classes that build a request return RESULT_BAD_STATE if the task
// has already started.
class SignalRequestTask : public RequestTask {
public:
    sigslot::signal<XmppTask*> SignalTaskTimeout;

protected:
    // The text of `id_prefix` must exist until the process ends.
    SignalRequestTask(std::string_view name_space, std::string_view id_prefix)
        : RequestTask(name_space), id_prefix_(id_prefix) {
        keeps_login_without_reply = true;
    }

private:
    void OnNoReply() override { SignalTaskTimeout(this); }
    std::string NextId() final;

    const std::string_view id_prefix_;
};

}  // namespace buzz
