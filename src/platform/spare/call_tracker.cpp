#include "platform/spare/call_tracker.h"

#include <algorithm>

namespace quobi {

void CallTracker::addListener(CallTrackerListener* listener) {
    if (listener && std::ranges::count(listeners_, listener) == 0) listeners_.push_back(listener);
}

void CallTracker::removeListener(CallTrackerListener* listener) { std::erase(listeners_, listener); }

void CallTracker::onCallStateChange(QbCallState state) const {
    // A listener may remove itself or others, which are then gone.
    for (CallTrackerListener* listener : std::vector(listeners_)) {
        if (std::ranges::count(listeners_, listener) != 0) listener->onCallStateChange(state);
    }
}

}  // namespace quobi
