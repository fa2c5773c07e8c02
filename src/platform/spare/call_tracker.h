#pragma once

#include <vector>

// The values that no name is given to here stand for a fault of the tracker.
enum class QbCallState { Dialing = 1, Incoming, Connected, Disconnected };

class CallTrackerListener {
public:
    virtual void onCallStateChange(QbCallState state) = 0;

protected:
    ~CallTrackerListener() = default;
};

namespace quobi {

// Tells listeners, which it does not own, about phone calls. Main thread only.
class CallTracker {
public:
    void addListener(CallTrackerListener* listener);
    void removeListener(CallTrackerListener* listener);
    void onCallStateChange(QbCallState state) const;

private:
    std::vector<CallTrackerListener*> listeners_;
};

}  // namespace quobi
