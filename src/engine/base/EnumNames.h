#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

namespace detail {

// Names and numbers of the members of an enumeration.
class EnumTable {
public:
    // Reads the names from the text that the compiler writes for the numbers from 0 on: "E::Member" for a member,
    // "(E)7" for a number without one.
    explicit EnumTable(std::string_view written);
    explicit EnumTable(std::map<int, std::string> names);
    EnumTable(const EnumTable&) = delete;

    const std::map<int, std::string>& Names() const { return names; }
    std::optional<int> Find(std::string_view name, bool inAnyCase) const;

private:
    std::map<int, std::string> names;
    std::unordered_map<std::string_view, int> numbers;
};

inline constexpr int mostNumbers = 1024;  // members are found only if their numbers are below this

template <class E, E... values> constexpr const char* WriteEnum() { return __PRETTY_FUNCTION__; }

// The compiler's text for all numbers of an enumeration, as EnumTable reads it.
template <class E> constexpr const char* WriteAll() {
    constexpr auto highest = std::numeric_limits<std::underlying_type_t<E>>::max();
    constexpr int end = highest < mostNumbers ? int(highest) + 1 : mostNumbers;
    return []<int... numbers>(std::integer_sequence<int, numbers...>) { return WriteEnum<E, E(numbers)...>(); }
    (std::make_integer_sequence<int, end>());
}

constexpr bool HasMembers(std::string_view written) {
    for (size_t at = written.find("values = ") + 10;; at += 2) {
        if (written[at] != '(') return true;
        at = written.find(", ", at);
        if (at == written.npos) return false;
    }
}

// Specialised for enumerations that have members beyond those in the code, such as the ones that data files add.
template <class E> const EnumTable& TableOf() {
    static_assert(HasMembers(WriteAll<E>()), "here the enumeration is only declared: include the header that has it");
    static const EnumTable table(WriteAll<E>());
    return table;
}

}  // namespace detail

// The name as it stands in the enumeration; empty for a number without one.
template <class E>
requires std::is_enum_v<E> std::string_view NameOf(E value) {
    const auto& names = detail::TableOf<E>().Names();
    const auto found = names.find(int(value));
    return found == names.end() ? std::string_view() : found->second;
}

template <class E> std::optional<E> EnumFromName(std::string_view name, bool inAnyCase = false) {
    const auto number = detail::TableOf<E>().Find(name, inAnyCase);
    return number ? std::optional(E(*number)) : std::nullopt;
}

// All members in the order of their numbers.
template <class E> const std::vector<E>& EnumValues() {
    static const auto all = [] {
        std::vector<E> values;
        for (const auto& [number, name] : detail::TableOf<E>().Names()) values.push_back(E(number));
        return values;
    }();
    return all;
}

}  // namespace engine
