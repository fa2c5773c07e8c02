#pragma once

#include <string>

#include "session/spare/signal_listener_task.h"

// Listeners for advertisements that the server wants the game to show. They emit their signals on the XMPP thread.

namespace buzz {

// Receives an advertisement of the company that makes the game.
class QuobiAdListenerTask : public SignalListenerTask {
public:
    QuobiAdListenerTask() : SignalListenerTask("game:iq:quobiad") {}
    sigslot::signal<const std::string& /*link*/, const std::string& /*click_link*/> SignalAd;

private:
    void DeliverRecord(const XmlElement& iq) override;
};

// Receives a request to show an advertisement of an ad network.
class ShowAdListenerTask : public SignalListenerTask {
public:
    ShowAdListenerTask() : SignalListenerTask("game:iq:ad") {}
    // The deadline is talk_base::Time(), which is in milliseconds, plus the server's time limit in seconds.
    sigslot::signal<double /*deadline*/, const std::string& /*provider*/> SignalAd;

private:
    void DeliverRecord(const XmlElement& iq) override;
};

}  // namespace buzz
