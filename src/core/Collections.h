#pragma once

// Nothing in the game uses these helpers.

#include <iterator>
#include <type_traits>
#include <vector>

#include "engine/base/RandomSource.h"

// Helpers for lists and callbacks, which the offline and the online kits share.
namespace game {

namespace Trundor {
struct ActionExtentions {
    // Calls the callback unless it is empty.
    template <class F, class... Args> static void SafeInvoke(const F& callback, Args&&... args) {
        if (callback) callback(std::forward<Args>(args)...);
    }
};
}  // namespace Trundor
namespace TrundorCOnline {
using Trundor::ActionExtentions;
}

struct ArrayExtentions {
    // Returns a new list: the given one with the item added.
    template <class T> static std::vector<T> Add(std::vector<T> array, T item) {
        array.push_back(std::move(item));
        return array;
    }
};

namespace TarnwickOnline {
using game::ArrayExtentions;
}

namespace QuorvantCOnline::Tools::Arrays {
struct ArrayTools {
    template <class List> static void Shuffle(List& list) {
        for (int i = 0; i + 1 < int(list.size()); ++i) std::swap(list[i], list[Random().Range(i, int(list.size()))]);
    }
    // Moves a value to another key and replaces the value that was stored there.
    template <class Map, class Key> static void RenameKey(Map& dictionary, const Key& fromKey, const Key& toKey) {
        const auto found = dictionary.find(fromKey);
        if (found == dictionary.end()) return;
        auto value = std::move(found->second);
        dictionary.erase(found);
        dictionary[toKey] = std::move(value);
    }
};
}  // namespace QuorvantCOnline::Tools::Arrays

namespace Ombrevo::Kestrune {

struct UtilitiesArrays {
    template <class T> static T& GetRandom(std::vector<T>& array) { return Random().Pick(array); }
    template <class T> static const T& GetRandom(const std::vector<T>& array) { return Random().Pick(array); }
    template <class T> static bool IsValid(const std::vector<T>& array) { return !array.empty(); }
    template <class T> static bool IsValidIndex(const std::vector<T>& array, int index) {
        return index >= 0 && index < int(array.size());
    }
};

struct LoopUtils {
    template <class Sequence> static bool IsFilled(const Sequence& sequence) { return std::size(sequence) > 0; }
};

// Calls the action for each element, with (element), (element, index) or (element, index, sequence), or for a table
// with (key, value). The action may change the length of the sequence.
struct Loops {
    template <class Sequence, class F> static void ForEach(Sequence& sequence, const F& action) {
        for (int i = 0; i < int(std::size(sequence)); ++i) Call(sequence, i, action);
    }

protected:
    template <class Sequence, class F> static void Call(Sequence& sequence, int i, const F& action) {
        auto& item = *std::next(std::begin(sequence), i);
        if constexpr (std::is_invocable_v<F, decltype(item)>)
            action(item);
        else if constexpr (requires { action(item.first, item.second); })
            action(item.first, item.second);
        else if constexpr (std::is_invocable_v<F, decltype(item), int>)
            action(item, i);
        else
            action(item, i, sequence);
    }
};

// The same loop backwards. It begins at the length that the sequence has at the start.
struct RLoops : Loops {
    template <class Sequence, class F> static void ForrEach(Sequence& sequence, const F& action) {
        for (int i = int(std::size(sequence)) - 1; i >= 0; --i) Call(sequence, i, action);
    }
};

}  // namespace Ombrevo::Kestrune

namespace OmbrevoCOnline::Kestrune {
using Ombrevo::Kestrune::Loops;
using Ombrevo::Kestrune::LoopUtils;
using Ombrevo::Kestrune::RLoops;
using Ombrevo::Kestrune::UtilitiesArrays;

struct UtilitiesWeapons {
    // Switches on the object at `index` and switches off all others. Returns that object; null, with all switched off,
    // for a wrong index.
    template <class List> static auto SelectAndSetActive(const List& array, int index) {
        std::remove_cvref_t<decltype(&*array[0])> selected = nullptr;
        for (auto& item : array)
            if (item) item->gameObject.SetActive(false);
        if (index >= 0 && index < int(array.size()) && array[index]) {
            selected = &*array[index];
            selected->gameObject.SetActive(true);
        }
        return selected;
    }
};
}  // namespace OmbrevoCOnline::Kestrune

}  // namespace game
