#pragma once

#include "platform/threads/listener_list.h"

// The values that no name is given to here stand for a fault of the tracker.
enum class QbCallState { Dialing = 1, Incoming, Connected, Disconnected };

class CallTrackerListener {
public:
    virtual void onCallStateChange(QbCallState state) = 0;

protected:
    ~CallTrackerListener() = default;
};

namespace quobi {

// Tells listeners about phone calls. Main thread only.
class CallTracker : public ListenerList<CallTrackerListener> {
public:
    void onCallStateChange(QbCallState state) const { tell(&CallTrackerListener::onCallStateChange, state); }
};

}  // namespace quobi
