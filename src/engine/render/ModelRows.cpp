#include "engine/render/ModelRows.h"

#include <algorithm>
#include <cmath>

namespace engine::Rows {

void CheckKeys(const Json& row, std::initializer_list<std::string_view> known) {
    if (!row.is_object()) throw BadRow("a row in {} was expected in place of " + row.dump());
    for (auto& [key, value] : row.items())
        if (std::ranges::find(known, key) == known.end()) throw BadRow("\"" + key + "\" means nothing here");
}

const Json* Find(const Json& row, std::string_view key) {
    const auto found = row.find(key);
    return found == row.end() ? nullptr : &*found;
}

float Number(const Json& value) {
    if (!value.is_number()) throw BadRow("a number was expected in place of " + value.dump());
    const float number = value.get<float>();
    if (!std::isfinite(number)) throw BadRow("a number is too large");
    return number;
}

std::string Text(const Json& value) {
    if (!value.is_string()) throw BadRow("a text was expected in place of " + value.dump());
    return value.get<std::string>();
}

std::vector<float> Numbers(const Json& value) {
    std::vector<float> numbers;
    if (!value.is_array()) return {Number(value)};
    for (auto& item : value) numbers.push_back(Number(item));
    if (numbers.empty()) throw BadRow("a list of numbers is empty");
    return numbers;
}

Vector3 Vector(const Json& row, std::string_view key, Vector3 otherwise) {
    const Json* value = Find(row, key);
    if (!value) return otherwise;
    const auto n = Numbers(*value);
    if (n.size() != 3) throw BadRow("\"" + std::string(key) + "\" takes three numbers");
    return {n[0], n[1], n[2]};
}

}  // namespace engine::Rows
