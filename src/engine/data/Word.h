#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/base/EnumNames.h"

namespace engine {

// A text in a record that must be one of certain words, such as the name of a colour. `lookUp` says whether a word is
// one of them. Any other word is kept as it is; if it stands in one of the game's own files, it is logged like a
// misspelt member.
template <auto lookUp> struct Word : std::string {
    using std::string::string;
    Word(std::string text) : std::string(std::move(text)) {}
    bool IsKnown() const { return empty() || lookUp(*this); }
};

namespace detail {

template <size_t size> struct Letters {
    char text[size];
    constexpr Letters(const char (&letters)[size]) { std::copy_n(letters, size, text); }
};

template <Letters... words> bool IsAmong(std::string_view text) { return ((text == words.text) || ...); }
template <class E> bool IsMember(std::string_view name) { return EnumFromName<E>(name).has_value(); }
bool IsFile(std::string_view folder, std::string_view name);
template <Letters folder> bool IsFileIn(std::string_view name) { return IsFile(folder.text, name); }

}  // namespace detail

// Allows one of these words, the name of a member of an enumeration, or the name of a file in a folder of assets/:
//
//     OneOf<"road", "rails"> kind = "road";
//     NameIn<HandTool> tool = "Firearm";
//     FileIn<"maps/houses"> house;
template <detail::Letters... words> using OneOf = Word<detail::IsAmong<words...>>;
template <class E> using NameIn = Word<detail::IsMember<E>>;
template <detail::Letters folder> using FileIn = Word<detail::IsFileIn<folder>>;

}  // namespace engine
