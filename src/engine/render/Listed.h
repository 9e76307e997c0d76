#pragma once

#include <ranges>
#include <vector>

#include "engine/base/Static.h"

namespace engine::detail {

// Base of what the renderer goes through each frame: keeps a list of all that exist in the world, also inactive ones
// and templates. Hooks would not do: a class that derives from a renderer may override them.
template <class T> class Listed {
public:
    static auto All() {
        return std::views::transform(all.Get(), [](Listed* entry) { return static_cast<T*>(entry); });
    }

protected:
    Listed() : slot(int(all->size())) { all->push_back(this); }
    Listed(const Listed&) : Listed() {}
    Listed& operator=(const Listed&) { return *this; }
    ~Listed() {
        std::vector<Listed*>& list = all;
        list[slot] = list.back();
        list[slot]->slot = slot;
        list.pop_back();
    }

private:
    static inline Static<std::vector<Listed*>> all;
    int slot;
};

}  // namespace engine::detail
