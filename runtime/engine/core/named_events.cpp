/*
 * Delivers named events to registered listeners and allows listeners to be added or removed during
 * a delivery. The free functions forward to the director's list. Removal both takes a listener out
 * of the list and marks it, because a running send walks over its own copy and can only notice the
 * removal by the mark.
 */
#include "engine/core/named_events.h"

#include <algorithm>

#include "engine/scene/director.h"

namespace engine {

template <typename Predicate>
void NamedEvents::removeIf(Predicate predicate) {
    // Dropped at the end only: that may call back into this list.
    std::vector<Ref<NamedListener>> removed;
    for (auto& listener : listeners_) {
        if (!predicate(*listener)) continue;
        listener->removed_ = true;
        removed.push_back(std::move(listener));
    }
    // The moves above left null entries. They must go before removed is destroyed, because code
    // called from there may walk the list and dereference each entry.
    std::erase(listeners_, nullptr);
}

void NamedEvents::remove(const Ref<NamedListener>& listener) {
    removeIf([&](const NamedListener& candidate) { return &candidate == listener.get(); });
}

void NamedEvents::removeAll(std::string_view name) {
    removeIf([&](const NamedListener& candidate) { return candidate.name_ == name; });
}

void NamedEvents::send(std::string_view name, Object* sent) {
    // Keeps the sent object alive until the last listener returns, even if one of them drops the
    // other references.
    const Ref<Object> kept = sent;
    // The copy keeps iteration valid when listeners_ changes; a listener added during this send
    // does not hear it.
    const auto present = listeners_;
    for (const auto& listener : present) {
        if (!listener->removed_ && listener->name_ == name && listener->function_) listener->function_(sent);
    }
}

Ref<NamedListener> listenFor(std::string name, NamedListener::Function function) {
    auto listener = create<NamedListener>(std::move(name), std::move(function));
    director().namedEvents().add(listener);
    return listener;
}

void stopListening(const Ref<NamedListener>& listener) { director().namedEvents().remove(listener); }

void stopListeningFor(std::string_view name) { director().namedEvents().removeAll(name); }

void send(std::string_view name, Object* sent) { director().namedEvents().send(name, sent); }

}  // namespace engine
