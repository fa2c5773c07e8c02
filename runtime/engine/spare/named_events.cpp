#include "engine/spare/named_events.h"

#include <utility>
#include <vector>

namespace engine {
namespace {

std::vector<Ref<NamedListener>>& listeners() {
    // Never destroyed, because the listeners may hold engine objects.
    static auto* all = new std::vector<Ref<NamedListener>>;
    return *all;
}

template <typename Predicate>
void stopIf(Predicate predicate) {
    // Destroys the stopped listeners only after the loop. Their destructors may stop other listeners, which changes the
    // list.
    std::vector<Ref<NamedListener>> stopped;
    for (auto& listener : listeners()) {
        if (!predicate(*listener)) continue;
        listener->isStopped = true;
        stopped.push_back(std::move(listener));
    }
    std::erase(listeners(), nullptr);
}

}  // namespace

Ref<NamedListener> listenFor(std::string name, NamedListener::Function function) {
    return listeners().emplace_back(create<NamedListener>(std::move(name), std::move(function)));
}

void stopListening(const Ref<NamedListener>& listener) {
    stopIf([&](const NamedListener& candidate) { return &candidate == listener.get(); });
}

void stopListeningFor(std::string_view name) {
    stopIf([name](const NamedListener& candidate) { return candidate.name == name; });
}

void send(std::string_view name, Object* sent) {
    const Ref<Object> kept = sent;
    const auto present = listeners();
    for (const auto& listener : present) {
        if (!listener->isStopped && listener->name == name && listener->function) listener->function(sent);
    }
}

}  // namespace engine
