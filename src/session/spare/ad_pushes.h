#pragma once

#include <string>

#include "session/spare/signal_listener_task.h"

// Advertisements that the server orders. The listeners tell of them by signals, on the XMPP thread.

namespace buzz {

// An advertisement of the game's makers.
class QuobiAdListenerTask : public SignalListenerTask {
public:
    QuobiAdListenerTask() : SignalListenerTask("game:iq:quobiad") {}
    sigslot::signal<const std::string& /*link*/, const std::string& /*click_link*/> SignalAd;

private:
    void Deliver(const XmlElement& iq) override;
};

// An order to show one of an ad network.
class ShowAdListenerTask : public SignalListenerTask {
public:
    ShowAdListenerTask() : SignalListenerTask("game:iq:ad") {}
    // The deadline is talk_base::Time() plus the seconds that the server gives.
    sigslot::signal<double /*deadline*/, const std::string& /*provider*/> SignalAd;

private:
    void Deliver(const XmlElement& iq) override;
};

}  // namespace buzz
