#include "engine/spare/named_events.h"

#include <utility>
#include <vector>

namespace engine {
namespace {

std::vector<Ref<NamedListener>>& listeners() {
    static auto* all = new std::vector<Ref<NamedListener>>;  // what they hold may not outlast the engine
    return *all;
}

template <typename Predicate>
void stopIf(Predicate predicate) {
    // Dropped at the end only: that may call back into this list.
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
