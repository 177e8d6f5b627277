// Something that others want to hear of. A listener goes when its owner does.
//
//     service.OnRemoteConfigFetch.subscribe(*this, [this] { refresh(); });
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"

template <class... Values>
class Event {
public:
    using Listener = std::function<void(Values...)>;

    void subscribe(Component& owner, Listener listener) { listeners.emplace_back(owner, std::move(listener)); }
    void unsubscribe(const Component& owner) {
        std::erase_if(listeners, [&](const auto& entry) { return entry.first == &owner; });
    }

    void raise(Values... values) {
        std::erase_if(listeners, [](const auto& entry) { return !entry.first; });
        const auto snapshot = listeners;  // a listener may come or go meanwhile
        for (const auto& [owner, listener] : snapshot)
            if (owner) listener(values...);
    }

private:
    std::vector<std::pair<Ref<Component>, Listener>> listeners;
};
