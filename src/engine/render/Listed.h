#pragma once

#include <vector>

#include "engine/base/Static.h"

namespace engine::detail {

// Base of components that the renderer goes through each frame: keeps a list of all that exist in the world, including
// inactive ones and templates. The constructor does it rather than OnEnable and OnDisable, as derived classes may
// override those.
template <class T> class Listed {
public:
    struct Entry {
        Listed* const* place;

        T* operator*() const { return static_cast<T*>(*place); }
        Entry& operator++() { return ++place, *this; }
        bool operator==(const Entry&) const = default;
    };
    struct Entries {
        const std::vector<Listed*>& list;

        Entry begin() const { return {list.data()}; }
        Entry end() const { return {list.data() + list.size()}; }
    };
    static Entries All() { return {all}; }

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

// The same for those that are active and enabled only: in a town about a quarter of all renderers, and few lamps by
// day. The component calls Enlist in OnEnable, and Delist in OnDisable.
template <class T> class ListedWhileOn {
public:
    static const std::vector<T*>& AllOn() { return allOn; }  // in no order

protected:
    ListedWhileOn() = default;
    ListedWhileOn(const ListedWhileOn&) {}  // a copy is off
    ~ListedWhileOn() { Delist(); }

    void Enlist() {
        slot = int(allOn->size());
        allOn->push_back(static_cast<T*>(this));
    }
    void Delist() {
        if (slot < 0) return;
        std::vector<T*>& list = allOn;
        list[slot] = list.back();
        list[slot]->ListedWhileOn::slot = slot;
        list.pop_back();
        slot = -1;
    }

private:
    static inline Static<std::vector<T*>> allOn;
    int slot = -1;
};

}  // namespace engine::detail
