#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/Forward.h"

namespace engine {

// Thrown when code uses a reference whose object is gone or was never set.
class MissingObject : public std::runtime_error {
public:
    explicit MissingObject(const std::type_info& wanted);
};

namespace detail {

// Knows whether an object still exists. Cells are reused but never freed, so a stale reference can always look.
struct HandleCell {
    Object* object = nullptr;
    uint32_t copy = 0;  // while a tree is being copied: the cell of this object's copy
    uint32_t generation = 0;
};

// All cells of the process. The first one is never used, so that 0 means null. A Ref keeps the number of its cell,
// which is half as long as a pointer.
inline HandleCell* cells = nullptr;

// True while a tree is being copied: references into the tree then come out pointing into the copy.
inline bool copyingTree = false;

// Returns null once the object was removed.
HandleCell* CellOf(const Object& object);

}  // namespace detail

// A reference to an object, component or interface of a component, for fields, lists and statics.
// It reads as null from the moment the object is removed from the world. Using a null reference throws MissingObject.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) { Set(target); }
    Ref(T& target) { Set(&target); }
    Ref(const Ref& other) { CopyFrom(other); }
    template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other) { Set(other.Get()); }
    Ref& operator=(const Ref& other) {
        CopyFrom(other);
        return *this;
    }

    T* Get() const { return cell && detail::cells[cell].generation == generation ? pointer : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw MissingObject(typeid(T));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    friend struct std::hash<Ref<T>>;

    void Set(T* target) {
        pointer = target;
        cell = 0;
        if (!target) return;
        const detail::HandleCell* known;
        if constexpr (std::is_base_of_v<Object, T>) {
            known = detail::CellOf(*target);
        } else {
            known = detail::CellOf(dynamic_cast<const Object&>(*target));
        }
        if (!known) return;
        cell = uint32_t(known - detail::cells);
        generation = known->generation;
    }
    void CopyFrom(const Ref& other) {
        pointer = other.pointer;
        cell = other.cell;
        generation = other.generation;
        if (!detail::copyingTree || !cell) return;
        const detail::HandleCell& original = detail::cells[cell];
        if (original.generation != generation || !original.copy) return;
        // The copy has the same type, so the wanted part lies at the same distance in it.
        auto distance = reinterpret_cast<const char*>(pointer) - reinterpret_cast<const char*>(original.object);
        cell = original.copy;
        generation = detail::cells[cell].generation;
        pointer = reinterpret_cast<T*>(reinterpret_cast<char*>(detail::cells[cell].object) + distance);
    }

    T* pointer = nullptr;
    uint32_t cell = 0;
    uint32_t generation = 0;
};

}  // namespace engine

template <class T> struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const noexcept { return size_t(ref.cell) * 31 + ref.generation; }
};
