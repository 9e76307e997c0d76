#include "engine/base/EnumNames.h"

#include <strings.h>

#include <algorithm>

namespace engine::detail {

EnumTable::EnumTable(std::string_view written) {
    written.remove_prefix(written.find("values = ") + 10);  // g++ writes "{" behind it, clang "<"
    written.remove_suffix(2);                               // "}]" or ">]"
    for (int number = 0; !written.empty(); ++number) {
        const std::string_view value = written.substr(0, written.find(", "));
        if (value.front() != '(') names[number] = value.substr(value.rfind(':') + 1);
        written.remove_prefix(std::min(written.size(), value.size() + 2));
    }
    for (const auto& [number, name] : names) numbers[name] = number;
}

EnumTable::EnumTable(std::map<int, std::string> given) : names(std::move(given)) {
    for (const auto& [number, name] : names) numbers[name] = number;
}

std::optional<int> EnumTable::Find(std::string_view name, bool inAnyCase) const {
    if (const auto found = numbers.find(name); found != numbers.end()) return found->second;
    if (inAnyCase)
        for (const auto& [number, own] : names)
            if (own.size() == name.size() && strncasecmp(own.data(), name.data(), name.size()) == 0) return number;
    return {};
}

}  // namespace engine::detail
