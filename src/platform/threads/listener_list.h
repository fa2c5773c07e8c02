#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

namespace quobi {

// Listeners, who are told in the order of registration. They are not owned, and may come and go while they are told: a
// new one hears the next event, a removed one none. For one thread.
template <typename Listener>
class ListenerList {
public:
    void addListener(Listener* listener) {
        if (listener && !isListed(listener)) listeners_.push_back(listener);
    }
    void removeListener(Listener* listener) { std::erase(listeners_, listener); }

protected:
    template <typename... Parameters>
    void tell(void (Listener::*event)(Parameters...), const std::type_identity_t<Parameters>&... arguments) const {
        for (Listener* listener : std::vector(listeners_)) {
            if (isListed(listener)) (listener->*event)(arguments...);
        }
    }

private:
    bool isListed(Listener* listener) const { return std::ranges::count(listeners_, listener) != 0; }

    std::vector<Listener*> listeners_;
};

}  // namespace quobi
