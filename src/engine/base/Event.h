#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Object.h"

namespace engine {

namespace detail {
void ReportEventFailure(const Object* subscriber);
}  // namespace detail

// Names one subscription, to end it. Ending it twice, or after the event is gone, is harmless.
using Subscription = uint64_t;

// A notice that others subscribe to. Raising it works on a snapshot of the handlers: they may subscribe, unsubscribe,
// destroy each other and even the event. A handler whose object is gone is skipped; one that throws does not keep the
// others from hearing. Copies of an object start without subscribers.
template <class... Args> class Event {
public:
    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    // A method of an object: `shootButton.OnAction.Add(*this, &Gun::Fire)`.
    template <class T, class C, class R, class... P> Subscription Add(T& subscriber, R (C::*method)(P...)) {
        C* target = &subscriber;
        return Insert(&subscriber, Key(method), [target, method](const Args&... args) {
            if constexpr (sizeof...(P) == 0)
                (target->*method)();
            else
                (target->*method)(args...);
        });
    }
    // A function that lives as long as its object.
    Subscription Add(Object& subscriber, std::function<void(const Args&...)> function) {
        return Insert(&subscriber, {}, std::move(function));
    }
    // A function that belongs to nobody.
    Subscription Add(std::function<void(const Args&...)> function) { return Insert(nullptr, {}, std::move(function)); }

    void Remove(Subscription subscription) {
        RemoveIf([&](const Handler& handler) { return handler.subscription == subscription; });
    }
    // The newest subscription of this method.
    template <class T, class C, class R, class... P> void Remove(T& subscriber, R (C::*method)(P...)) {
        if (!handlers) return;
        const MethodKey key = Key(method);
        for (size_t i = handlers->size(); i-- > 0;)
            if ((*handlers)[i].subscriber == static_cast<const Object*>(&subscriber) && (*handlers)[i].key == key)
                return Remove((*handlers)[i].subscription);
    }
    void RemoveAll(const Object& subscriber) {
        RemoveIf([&](const Handler& handler) { return handler.subscriber == &subscriber; });
    }
    void Clear() { handlers.reset(); }
    bool Empty() const { return !handlers || handlers->empty(); }

    void Raise(const Args&... args) const {
        auto snapshot = handlers;
        if (!snapshot) return;
        for (const Handler& handler : *snapshot) {
            if (handler.bound && !handler.subscriber) continue;
            try {
                handler.function(args...);
            } catch (...) {
                detail::ReportEventFailure(handler.subscriber.Get());
            }
        }
    }
    void operator()(const Args&... args) const { Raise(args...); }

private:
    using MethodKey = std::vector<char>;  // the bytes of the method pointer
    struct Handler {
        Ref<const Object> subscriber;
        bool bound;
        MethodKey key;
        std::function<void(const Args&...)> function;
        Subscription subscription;
    };
    template <class M> static MethodKey Key(M method) {
        auto* bytes = reinterpret_cast<const char*>(&method);
        return MethodKey(bytes, bytes + sizeof method);
    }
    Subscription Insert(const Object* subscriber, MethodKey key, std::function<void(const Args&...)> function) {
        static Subscription last = 0;
        RemoveIf([](const Handler& handler) { return handler.bound && !handler.subscriber; });
        auto changed =
            handlers ? std::make_shared<std::vector<Handler>>(*handlers) : std::make_shared<std::vector<Handler>>();
        changed->push_back(
            {Ref<const Object>(subscriber), subscriber != nullptr, std::move(key), std::move(function), ++last});
        handlers = std::move(changed);
        return last;
    }
    template <class F> void RemoveIf(F unwanted) {
        if (!handlers || std::none_of(handlers->begin(), handlers->end(), unwanted)) return;
        auto changed = std::make_shared<std::vector<Handler>>(*handlers);
        std::erase_if(*changed, unwanted);
        handlers = std::move(changed);
    }

    std::shared_ptr<const std::vector<Handler>> handlers;  // replaced, never changed: a raise may be reading it
};

}  // namespace engine
