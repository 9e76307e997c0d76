#pragma once

#include <climits>
#include <concepts>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/Hooks.h"
#include "engine/base/Methods.h"

namespace engine {

// Describes a class of components to the engine: how to copy one, which hooks it overrides, which methods may be called
// by name, and what it can be cast to.
class ComponentType {
public:
    std::string name;  // without namespaces
    size_t size = 0;
    size_t alignment = 0;
    HookSet hooks = 0;
    MethodTable methods;
    // Builds a copy in the given memory; null for classes that cannot be copied.
    Component* (*copy)(void* memory, const Component& original) = nullptr;
    int index = 0;  // counts up from 0, for tables by type

    bool Has(Hook hook) const { return hooks & Bit(hook); }

    // The component as a T (a class or an interface), or null. Costs a dynamic_cast once per pair of classes.
    template <class T> T* Cast(Component& component) const;

private:
    template <class T> friend const ComponentType& TypeOf();
    static constexpr int Unknown = INT_MIN, Never = INT_MAX;
    static int NextQuery();
    template <class T> static int Query() {
        static const int query = NextQuery();
        return query;
    }
    static ComponentType& Register(std::unique_ptr<ComponentType> type, const std::type_info& info);

    // Bytes from the component to the wanted class or interface, by query number; Unknown: not tried yet, Never: it has
    // none.
    mutable std::vector<int> distances;
};

}  // namespace engine
