#include "engine/base/Event.h"

#include <algorithm>

#include "engine/base/Component.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace engine::detail {

Subscription Handlers::Insert(const Object* subscriber, MethodKey key, std::shared_ptr<const void> function) {
    static Subscription last = 0;
    RemoveIf([](const Handler& handler) { return handler.bound && !handler.subscriber; });
    auto changed = list ? std::make_shared<std::vector<Handler>>(*list) : std::make_shared<std::vector<Handler>>();
    changed->push_back(
        {Ref<const Object>(subscriber), subscriber != nullptr, std::move(key), std::move(function), ++last});
    list = std::move(changed);
    return last;
}

void Handlers::Remove(Subscription subscription) {
    RemoveIf([&](const Handler& handler) { return handler.subscription == subscription; });
}

void Handlers::RemoveMethod(const Object& subscriber, const MethodKey& key) {
    if (!list) return;
    for (size_t i = list->size(); i-- > 0;)
        if ((*list)[i].subscriber == &subscriber && (*list)[i].key == key) return Remove((*list)[i].subscription);
}

void Handlers::RemoveAll(const Object& subscriber) {
    RemoveIf([&](const Handler& handler) { return handler.subscriber == &subscriber; });
}

bool Handlers::Empty() const { return !list || list->empty(); }

void Handlers::Raise(void (*call)(const void* function, const void* with), const void* with) const {
    const auto snapshot = list;
    if (!snapshot) return;
    for (const Handler& handler : *snapshot) {
        if (handler.bound && !handler.subscriber) continue;
        try {
            call(handler.function.get(), with);
        } catch (...) {
            const Object* subscriber = handler.subscriber.Get();
            Log::Exception(
                subscriber ? ShortTypeName(typeid(*subscriber)) + ", handling an event" : "the handler of an event",
                std::current_exception());
        }
    }
}

template <class F> void Handlers::RemoveIf(F unwanted) {
    if (!list || std::none_of(list->begin(), list->end(), unwanted)) return;
    auto changed = std::make_shared<std::vector<Handler>>(*list);
    std::erase_if(*changed, unwanted);
    list = std::move(changed);
}

}  // namespace engine::detail
