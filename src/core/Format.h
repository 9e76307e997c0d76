#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

namespace game {

// A value that can be put into a text: a number, a truth value ("True") or a text.
class FormatArgument {
public:
    FormatArgument(std::string text);
    FormatArgument(int64_t number);
    FormatArgument(float number);
    FormatArgument(double number);
    template <class T> FormatArgument(const T& value) : FormatArgument(Kind(value)) {}
    ~FormatArgument();
    std::string ToText(std::string_view pattern) const;

private:
    template <class T> static auto Kind(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            return std::string(value ? "True" : "False");
        else if constexpr (std::is_integral_v<T>)
            return int64_t(value);
        else
            return std::string(value);
    }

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
