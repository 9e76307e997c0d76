#pragma once

#include <string_view>
#include <utility>
#include <vector>

namespace game {

namespace detail {
// The compiler writes a named member by its name and any other number as a cast: "(Colour)7".
template <auto value> constexpr bool IsEnumMember() {
    const std::string_view text = __PRETTY_FUNCTION__;
    return text[text.find("value = ") + 8] != '(';
}
}  // namespace detail

struct Utilities {
    // All members of an enumeration whose numbers lie from 0 to 255, in their order.
    template <class E> static std::vector<E> GetEnumValues() {
        return []<int... numbers>(std::integer_sequence<int, numbers...>) {
            std::vector<E> values;
            ((detail::IsEnumMember<static_cast<E>(numbers)>() ? values.push_back(E(numbers)) : void()), ...);
            return values;
        }
        (std::make_integer_sequence<int, 256>());
    }
};

}  // namespace game
