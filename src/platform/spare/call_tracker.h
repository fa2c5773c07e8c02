#pragma once

#include "platform/threads/listener_list.h"

// The state of a phone call.
enum class QbCallState { Dialing = 1, Incoming, Connected, Disconnected };

class CallTrackerListener {
public:
    virtual void onCallStateChange(QbCallState state) = 0;

protected:
    ~CallTrackerListener() = default;
};

namespace quobi {

// Notifies listeners of phone calls. Main thread only.
class CallTracker : public ListenerList<CallTrackerListener> {
public:
    void onCallStateChange(QbCallState state) const { notifyListeners(&CallTrackerListener::onCallStateChange, state); }
};

}  // namespace quobi
