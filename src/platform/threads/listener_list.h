#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

namespace quobi {

// Notifies listeners in the order in which they were added. Does not own them. Listeners can be added and removed
// during a notification. A new listener is notified of the next event, and a removed listener is not notified again.
// Must be used on one thread only.
template <typename Listener>
class ListenerList {
public:
    void addListener(Listener* listener) {
        if (listener && !hasListener(listener)) listeners_.push_back(listener);
    }
    void removeListener(Listener* listener) { std::erase(listeners_, listener); }

protected:
    template <typename... Parameters>
    void notifyListeners(void (Listener::*event)(Parameters...),
                         const std::type_identity_t<Parameters>&... arguments) const {
        for (Listener* listener : std::vector(listeners_)) {
            if (hasListener(listener)) (listener->*event)(arguments...);
        }
    }

private:
    bool hasListener(Listener* listener) const { return std::ranges::count(listeners_, listener) != 0; }

    std::vector<Listener*> listeners_;
};

}  // namespace quobi
