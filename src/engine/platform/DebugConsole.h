#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Object.h"

namespace engine {

// Actions for developers, by name. They are removed together with the component that added them.
class DebugConsole {
public:
    void Add(Object& owner, std::string name, std::function<void()> action);
    std::vector<std::string> Names() const;
    bool Run(const std::string& name);  // returns false if there is no such action

private:
    struct Entry {
        Ref<Object> owner;
        std::string name;
        std::function<void()> action;
    };
    std::vector<Entry> entries;
};

}  // namespace engine
