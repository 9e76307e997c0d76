#include "core/Format.h"

#include <charconv>

#include "engine/math/NumberFormat.h"

namespace game {

namespace {

template <class T> std::string Plain(T number) {
    char text[64];
    return std::string(text, std::to_chars(text, text + sizeof text, number).ptr);
}

}  // namespace

FormatArgument::FormatArgument(std::string text) : data(std::move(text)) {}
FormatArgument::FormatArgument(int64_t number) : data(number) {}
FormatArgument::FormatArgument(float number) : data(number) {}
FormatArgument::FormatArgument(double number) : data(number) {}
FormatArgument::~FormatArgument() = default;

std::string FormatArgument::ToText(std::string_view pattern) const {
    if (auto* text = std::get_if<std::string>(&data)) return *text;
    return std::visit(
        [&](const auto& number) -> std::string {
            if constexpr (std::is_same_v<std::decay_t<decltype(number)>, std::string>) {
                return number;
            } else {
                if (pattern.empty()) return Plain(number);
                int digits = 0;
                std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), digits);
                if (pattern[0] == 'D') return engine::FormatNumber(int64_t(number), std::string(digits, '0'));
                if (pattern[0] == 'F')
                    return engine::FormatNumber(number, "0" + (digits ? "." + std::string(digits, '0') : ""));
                return engine::FormatNumber(number, pattern);
            }
        },
        data);
}

std::string FormatWith(std::string_view pattern, const FormatArgument* arguments, size_t count) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        const size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
        size_t index = count;
        if (end != pattern.npos) std::from_chars(pattern.data() + i + 1, pattern.data() + end, index);
        if (index >= count) {
            text += c;
            continue;
        }
        std::string_view field = pattern.substr(i + 1, end - i - 1);
        const size_t colon = field.find(':');
        text += arguments[index].ToText(colon == field.npos ? std::string_view() : field.substr(colon + 1));
        i = end;
    }
    return text;
}

}  // namespace game
