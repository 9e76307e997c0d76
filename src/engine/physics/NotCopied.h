#pragma once

#include <utility>

namespace engine::detail {

// Working state of a component: a copy of the component starts with a fresh one.
template <class T> class NotCopied {
public:
    NotCopied() = default;
    NotCopied(const NotCopied&) {}
    NotCopied& operator=(const NotCopied&) { return *this; }

    T& operator*() { return value; }
    const T& operator*() const { return value; }
    T* operator->() { return &value; }
    const T* operator->() const { return &value; }

private:
    T value{};
};

}  // namespace engine::detail
