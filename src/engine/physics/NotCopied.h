#pragma once

#include <memory>

namespace engine::detail {

// Working state of a component: a copy of the component starts with a fresh one.
template <class T> class NotCopied {
public:
    NotCopied() = default;
    NotCopied(const NotCopied&) {}
    NotCopied& operator=(const NotCopied&) { return *this; }

    T& operator*() { return value; }
    T* operator->() { return &value; }
    const T* operator->() const { return &value; }

private:
    T value{};
};

// Does the same for state that a component has only while it is enabled.
template <class T> class NotCopied<std::unique_ptr<T>> : public std::unique_ptr<T> {
public:
    NotCopied() = default;
    NotCopied(const NotCopied&) : std::unique_ptr<T>() {}
    NotCopied& operator=(const NotCopied&) { return *this; }
    using std::unique_ptr<T>::operator=;
};

}  // namespace engine::detail
