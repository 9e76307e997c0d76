#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace game {

// What can be put into a text: numbers, truth values ("True") and texts.
class FormatArgument {
public:
    template <class T> FormatArgument(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            data = std::string(value ? "True" : "False");
        else if constexpr (std::is_integral_v<T>)
            data = int64_t(value);
        else if constexpr (std::is_floating_point_v<T>)
            data = value;
        else
            data = std::string(value);
    }
    std::string ToText(std::string_view pattern) const;

private:
    std::variant<std::string, int64_t, float, double> data;
};

std::string FormatWith(std::string_view pattern, const FormatArgument* arguments, size_t count);

// Fills in a text of the game: "{0}" is the first argument, "{1:D2}" the second with at least two digits, "{0:F1}" with
// one decimal, "{0:00}" by a pattern of FormatNumber. "{{" is a brace.
template <class... Args> std::string Format(std::string_view pattern, const Args&... args) {
    const FormatArgument arguments[] = {args..., ""};
    return FormatWith(pattern, arguments, sizeof...(args));
}

}  // namespace game
