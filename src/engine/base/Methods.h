#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/Forward.h"
#include "engine/base/Value.h"

namespace engine {

// Who may ask for a method from another device, or send an event. Calls on the own device are always allowed.
enum class Caller {
    NoPeer,
    Owner,  // who controls the object
    Host,
    OwnerOrHost,
    Anybody,
    Creator,  // the player whose avatar it is, whoever has it now
};

// What a called method can learn about the call: take it as the last parameter. On the own device it is all defaults.
struct CallInfo {
    int sender = 0;          // actor number, vouched for by the room server; 0: this device, outside a room
    bool fromHost = false;   // the sender was the room's host when he sent it
    bool fromOwner = false;  // the sender owned the object when he sent it
    bool replayed = false;   // stored before this device joined
    double serverTime = 0;   // when it was sent
    bool fromCreator = false;

    bool IsFrom(Caller caller) const;  // whether the sender is one of those
};

// One entry of a class's table of methods that may be called by name.
class Method {
public:
    template <class C, class R, class... Args>
    Method(std::string name, R (C::*function)(Args...), Caller caller = Caller::NoPeer)
        : name(std::move(name)), caller(caller) {
        Bind<C, R, Args...>(
            [function](C& on, Args... args) -> R { return (on.*function)(std::forward<Args>(args)...); });
    }

    std::string name;
    Caller caller;
    size_t parameters = 0;  // without a CallInfo
    // Runs it when every argument fits its parameter, and answers whether it ran.
    std::function<bool(Component&, const ValueList&, const CallInfo&)> call;
    // Whether these arguments fit.
    bool (*fits)(const ValueList&) = nullptr;

private:
    template <class C, class R, class... Args, class F> void Bind(F function);
};

enum class CallResult { Called, NoSuchMethod, WrongArguments, NotAllowed };

// The methods of a class that may be called by name, from a delayed call, an animation event, the relay or another
// player. A class lists its own after those of its base:
//
//     static MethodTable Methods() {
//         return Base::Methods().With({{"Open", &Door::Open, Caller::Anybody}, {"Creak", &Door::Creak}});
//     }
class MethodTable {
public:
    MethodTable With(std::initializer_list<Method> more) const;

    // Picks the method by name and argument types, the most derived class first.
    CallResult Call(Component& on, std::string_view name, const ValueList& args, const CallInfo& info = {}) const;
    // The same for a call from another player, refused unless the entry allows this caller.
    CallResult CallFromPeer(Component& on, std::string_view name, const ValueList& args, const CallInfo& info) const;
    bool Has(std::string_view name) const;
    const std::vector<Method>& All() const { return methods; }

private:
    const Method* Find(std::string_view name, const ValueList& args, bool& nameKnown) const;

    std::vector<Method> methods;
};

namespace detail {

void StartReturnedRoutine(Component& on, Routine&& routine);

template <class... Args> struct Parameters {
    using Tuple = std::tuple<std::remove_cvref_t<Args>...>;
    static constexpr size_t all = sizeof...(Args);
    static constexpr bool wantsInfo = [] {
        if constexpr (all == 0)
            return false;
        else
            return std::is_same_v<std::tuple_element_t<all - 1, Tuple>, CallInfo>;
    }();
    static constexpr size_t count = all - (wantsInfo ? 1 : 0);

    template <size_t... I> static bool Convert(const ValueList& args, Tuple& into, std::index_sequence<I...>) {
        return (Take(args[I], std::get<I>(into)) && ...);
    }
    template <class T> static bool Take(const Value& arg, T& into) {
        auto value = arg.To<T>();
        if (value) into = std::move(*value);
        return value.has_value();
    }
    static bool Fits(const ValueList& args) {
        Tuple scratch;
        return args.size() == count && Convert(args, scratch, std::make_index_sequence<count>());
    }
};

}  // namespace detail

template <class C, class R, class... Args, class F> void Method::Bind(F function) {
    using Parameters = detail::Parameters<Args...>;
    parameters = Parameters::count;
    fits = &Parameters::Fits;
    call = [function](Component& on, const ValueList& args, const CallInfo& info) {
        typename Parameters::Tuple values;
        if (args.size() != Parameters::count ||
            !Parameters::Convert(args, values, std::make_index_sequence<Parameters::count>()))
            return false;
        if constexpr (Parameters::wantsInfo) std::get<Parameters::all - 1>(values) = info;
        auto run = [&](auto&... each) -> R { return function(static_cast<C&>(on), each...); };
        if constexpr (std::is_same_v<R, Routine>)
            detail::StartReturnedRoutine(on, std::apply(run, values));
        else
            std::apply(run, values);
        return true;
    };
}

}  // namespace engine
