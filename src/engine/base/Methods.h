#pragma once

#include <array>
#include <bit>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <typeindex>
#include <vector>

#include "engine/Forward.h"
#include "engine/base/Value.h"

namespace engine {

// The players who may call a method on other devices, or send an event to them. Calls on the own device are always
// allowed.
enum class Caller {
    NoPeer,  // nobody: the method can only be called by name on the own device
    Owner,   // the player who controls the object: see NetworkView::Controller
    Host,
    OwnerOrHost,
    Anybody,
    Creator,  // the player who instantiated the object, even if another one owns it now: for players' bodies
};

// Tells a method who called it: a method that wants to know takes it as its last parameter.
struct CallInfo {
    int sender = 0;          // the player's number, which the room server vouches for; 0: not called through a room
    bool fromHost = false;   // the sender was the host when the call was sent
    bool fromOwner = false;  // the sender controlled the object when the call was sent
    bool replayed = false;   // the call was made before this device joined the room
    double serverTime = 0;   // seconds, when the call was sent
    bool fromCreator = false;

    bool IsFrom(Caller caller) const;  // whether the sender is one of these players
};

// Identifies a method of a class, whatever its parameters are.
class MethodPointer {
public:
    template <class C, class R, class... Args>
    MethodPointer(R (C::*function)(Args...))
        : type(typeid(function)), place(std::bit_cast<std::array<uintptr_t, 2>>(function)) {}
    friend bool operator==(const MethodPointer&, const MethodPointer&) = default;

private:
    std::type_index type;
    std::array<uintptr_t, 2> place;
};

// The kind of value that a parameter takes. Needed where arguments arrive as texts.
enum class ParameterKind : uint8_t { Text, Truth, Whole, Number, Vector, Rotation };

// One entry of a class's table of methods that may be called by name.
class Method {
public:
    template <class C, class R, class... Args>
    Method(std::string name, R (C::*function)(Args...), Caller caller = Caller::NoPeer)
        : name(std::move(name)), pointer(function), caller(caller) {
        Bind<C, R, Args...>(
            [function](C& on, Args... args) -> R { return (on.*function)(std::forward<Args>(args)...); });
    }

    std::string name;
    MethodPointer pointer;
    Caller caller;
    std::span<const ParameterKind> parameters;  // the kinds of its parameters, without a CallInfo
    // Runs the method if every argument fits its parameter, and returns whether it ran.
    std::function<bool(Component&, const ValueList&, const CallInfo&)> call;
    // Returns whether these arguments fit the parameters.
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
    // Does the same for a call from another player, and refuses it unless the entry allows this caller.
    CallResult CallFromPeer(Component& on, std::string_view name, const ValueList& args, const CallInfo& info) const;
    bool Has(std::string_view name) const;
    const std::vector<Method>& All() const { return methods; }

    // The table of a class, made once.
    template <class C> static const MethodTable& Of() {
        static const MethodTable table = C::Methods();
        return table;
    }
    // The name that stands beside the method. Throws std::logic_error when the table lacks it.
    const std::string& NameOf(const MethodPointer& method, const std::type_info& owner) const;

private:
    const Method* Find(std::string_view name, const ValueList& args, bool& nameKnown) const;

    std::vector<Method> methods;
};

namespace detail {

void StartReturnedRoutine(Component& on, Routine&& routine);

template <class T> constexpr ParameterKind KindOf() {
    if constexpr (std::is_same_v<T, bool>) return ParameterKind::Truth;
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) return ParameterKind::Whole;
    if constexpr (std::is_floating_point_v<T>) return ParameterKind::Number;
    if constexpr (std::is_same_v<T, Vector3>) return ParameterKind::Vector;
    if constexpr (std::is_same_v<T, Quaternion>) return ParameterKind::Rotation;
    return ParameterKind::Text;
}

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
    static constexpr auto kinds = []<size_t... I>(std::index_sequence<I...>) {
        return std::array<ParameterKind, count>{KindOf<std::tuple_element_t<I, Tuple>>()...};
    }
    (std::make_index_sequence<count>());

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
    parameters = Parameters::kinds;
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

// --- Calls that name the method itself ---

// A method pointer such as &Door::Open, given in place of the method's name in the class's table: a misspelt one
// doesn't compile.
template <class M>
concept ListedMethod = std::is_member_function_pointer_v<M>;

template <class C, class R, class... Args> const std::string& CallName(R (C::*method)(Args...)) {
    return MethodTable::Of<C>().NameOf(method, typeid(C));
}

namespace detail {

// Whether an argument of the type `Given`, sent as a Value, will fit a parameter of the type `Parameter`.
template <class Given, class Parameter> constexpr bool Fits() {
    if constexpr (std::is_same_v<Given, Value> || std::is_same_v<Parameter, Value>)
        return true;
    else if constexpr (std::is_arithmetic_v<Given> && std::is_arithmetic_v<Parameter>)
        return std::is_same_v<Given, bool> == std::is_same_v<Parameter, bool> &&
               (std::is_integral_v<Given> || std::is_floating_point_v<Parameter>);
    else if constexpr (std::is_same_v<Parameter, std::string>)
        return std::is_convertible_v<Given, std::string_view>;
    else if constexpr (std::is_same_v<Given, PlayerNumber>)
        return std::is_pointer_v<Parameter> || std::is_same_v<Parameter, PlayerNumber>;
    else
        return std::is_convertible_v<Given, Parameter>;
}

template <class Tuple, class Indices> class ArgumentList;
template <class Tuple, size_t... I> class ArgumentList<Tuple, std::index_sequence<I...>> {
public:
    template <class... Given>
    requires(sizeof...(Given) == sizeof...(I)) ArgumentList(const Given&... given) : values{Value(given)...} {
        static_assert((Fits<std::decay_t<Given>, std::tuple_element_t<I, Tuple>>() && ...),
                      "the method takes other arguments");
    }
    operator const ValueList&() const { return values; }

private:
    ValueList values;
};

template <class M> struct Taken;
template <class C, class R, class... Args> struct Taken<R (C::*)(Args...)> {
    using Owner = C;
    using Parameters = detail::Parameters<Args...>;
    using List = ArgumentList<typename Parameters::Tuple, std::make_index_sequence<Parameters::count>>;
};

}  // namespace detail

// Arguments is the list of arguments for a method, written in braces. OwnerOf is the class that declares the method.
template <ListedMethod M> using Arguments = typename detail::Taken<M>::List;
template <ListedMethod M> using OwnerOf = typename detail::Taken<M>::Owner;

}  // namespace engine
