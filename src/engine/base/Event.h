#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Object.h"

namespace engine {

// Number of a subscription, needed to end it. Ending it twice, or after the event is gone, is harmless.
using Subscription = uint64_t;

namespace detail {

// The handlers of an event, without knowledge of its argument types.
class Handlers {
public:
    using MethodKey = std::vector<char>;  // the bytes of the method pointer

    Subscription Insert(const Object* subscriber, MethodKey key, std::shared_ptr<const void> function);
    void Remove(Subscription subscription);
    void RemoveMethod(const Object& subscriber, const MethodKey& key);  // the newest subscription of this method
    void RemoveAll(const Object& subscriber);
    void Clear() { list.reset(); }
    bool Empty() const;
    // Calls `call` for each function of a snapshot and logs its exceptions.
    void Raise(void (*call)(const void* function, const void* with), const void* with) const;

private:
    struct Handler {
        Ref<const Object> subscriber;
        bool bound;
        MethodKey key;
        std::shared_ptr<const void> function;
        Subscription subscription;
    };
    template <class F> void RemoveIf(F unwanted);

    std::shared_ptr<const std::vector<Handler>> list;  // replaced, never changed: a raise may be reading it
};

}  // namespace detail

// A notice that others subscribe to. Raising it works on a snapshot of the handlers: they may subscribe, unsubscribe,
// destroy each other and even the event. A handler whose object is gone is skipped; after one that throws, the others
// are still called. Copies of an object start without subscribers.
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
    // A function that is called for as long as `subscriber` exists.
    Subscription Add(Object& subscriber, std::function<void(const Args&...)> function) {
        return Insert(&subscriber, {}, std::move(function));
    }
    // A function without an object, called until it is removed.
    Subscription Add(std::function<void(const Args&...)> function) { return Insert(nullptr, {}, std::move(function)); }

    void Remove(Subscription subscription) { handlers.Remove(subscription); }
    // Ends the newest subscription of this method.
    template <class T, class C, class R, class... P> void Remove(T& subscriber, R (C::*method)(P...)) {
        handlers.RemoveMethod(subscriber, Key(method));
    }
    void RemoveAll(const Object& subscriber) { handlers.RemoveAll(subscriber); }
    void Clear() { handlers.Clear(); }
    bool Empty() const { return handlers.Empty(); }

    void Raise(const Args&... args) const {
        const auto call = [&](const void* function) { (*static_cast<const Function*>(function))(args...); };
        using Call = decltype(call);
        handlers.Raise([](const void* function, const void* call) { (*static_cast<Call*>(call))(function); }, &call);
    }
    void operator()(const Args&... args) const { Raise(args...); }

private:
    using Function = std::function<void(const Args&...)>;

    template <class M> static detail::Handlers::MethodKey Key(M method) {
        auto* bytes = reinterpret_cast<const char*>(&method);
        return {bytes, bytes + sizeof method};
    }
    Subscription Insert(const Object* subscriber, detail::Handlers::MethodKey key, Function function) {
        return handlers.Insert(subscriber, std::move(key), std::make_shared<const Function>(std::move(function)));
    }

    detail::Handlers handlers;
};

}  // namespace engine
