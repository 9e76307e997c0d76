#pragma once

#include <functional>
#include <memory>

#include "engine/Forward.h"

namespace engine {

namespace detail {

int NextStatic();

using StaticValue = std::unique_ptr<void, void (*)(void*)>;
// The place where the current world keeps the value with this number.
StaticValue& StaticSlot(int number);

}  // namespace detail

// A value that all objects of a class share. It belongs to the current world and is fresh in a new one:
//
//     static inline Static<Ref<SaveManager>> instance;
//     static inline Static<int> lives{3};
template <class T> class Static {
public:
    Static() = default;
    template <class... Args>
    requires(sizeof...(Args) > 0) explicit Static(Args... args) : make([args...] { return new T(args...); }) {}
    Static(const Static&) = delete;

    T& Get() const {
        if (void* value = detail::StaticSlot(number).get()) return *static_cast<T*>(value);
        // The constructor of T may create other statics, which moves the slots: look the slot up again afterwards.
        detail::StaticValue made(make ? make() : Default(), [](void* value) { delete static_cast<T*>(value); });
        return *static_cast<T*>((detail::StaticSlot(number) = std::move(made)).get());
    }
    T& operator*() const { return Get(); }
    T* operator->() const { return &Get(); }
    operator T&() const { return Get(); }
    const Static& operator=(T value) const {
        Get() = std::move(value);
        return *this;
    }
    const Static& operator=(const Static& other) const { return *this = T(other.Get()); }

private:
    static void* Default() {
        if constexpr (std::is_default_constructible_v<T>) return new T();
        return nullptr;  // never reached: a T without a default constructor is declared with arguments
    }

    int number = detail::NextStatic();
    std::function<void*()> make;  // builds the value from the arguments of the declaration; empty if there were none
};

}  // namespace engine
