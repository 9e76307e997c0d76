#pragma once

#include <initializer_list>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector.h"

// Helps to read JSON files that people write by hand, row by row. Faults are thrown as a BadRow, whose text tells the
// author of the file what is wrong.
namespace engine::Rows {

using Json = nlohmann::ordered_json;

struct BadRow : std::runtime_error {
    using runtime_error::runtime_error;
};

void CheckKeys(const Json& row, std::initializer_list<std::string_view> known);
const Json* Find(const Json& row, std::string_view key);  // null when it is missing
float Number(const Json& value);
std::string Text(const Json& value);
std::vector<float> Numbers(const Json& value);  // of a list, or of a single number
Vector3 Vector(const Json& row, std::string_view key, Vector3 otherwise = {});

template <class T, size_t count>
T Named(const std::pair<std::string_view, T> (&names)[count], const std::string& name) {
    for (auto& [known, value] : names)
        if (known == name) return value;
    throw BadRow("there is no \"" + name + "\"");
}

}  // namespace engine::Rows
