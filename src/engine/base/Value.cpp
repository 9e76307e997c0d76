#include "engine/base/Value.h"

#include <algorithm>

namespace engine {

ValueTable::ValueTable(std::initializer_list<std::pair<Value, Value>> initial) {
    for (auto& [key, value] : initial) Set(key, value);
}

size_t ValueTable::Size() const { return entries.size(); }
std::vector<std::pair<Value, Value>>::const_iterator ValueTable::begin() const { return entries.begin(); }
std::vector<std::pair<Value, Value>>::const_iterator ValueTable::end() const { return entries.end(); }

const Value* ValueTable::Find(const Value& key) const {
    for (auto& entry : entries)
        if (entry.first == key) return &entry.second;
    return nullptr;
}

void ValueTable::Set(const Value& key, Value value) {
    for (auto& entry : entries) {
        if (entry.first == key) {
            entry.second = std::move(value);
            return;
        }
    }
    entries.emplace_back(key, std::move(value));
}

bool ValueTable::Remove(const Value& key) {
    return std::erase_if(entries, [&](auto& entry) { return entry.first == key; }) > 0;
}

bool operator==(const ValueTable& a, const ValueTable& b) {
    return a.Size() == b.Size() && std::all_of(a.begin(), a.end(), [&](auto& entry) {
               const Value* other = b.Find(entry.first);
               return other && *other == entry.second;
           });
}

Value::Value() = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

template <class T>
requires detail::isOneOf<T, Value::Data> Value::Value(T value) : data(std::in_place_type<T>, std::move(value)) {}

template Value::Value(bool);
template Value::Value(uint8_t);
template Value::Value(int16_t);
template Value::Value(int32_t);
template Value::Value(int64_t);
template Value::Value(float);
template Value::Value(double);
template Value::Value(std::string);
template Value::Value(Vector2);
template Value::Value(Vector3);
template Value::Value(Quaternion);
template Value::Value(PlayerNumber);
template Value::Value(Bytes);
template Value::Value(ValueList);
template Value::Value(ValueTable);

bool operator==(const Value& a, const Value& b) { return a.data == b.data; }

std::optional<int64_t> Value::Whole() const {
    if (auto* v = If<uint8_t>()) return *v;
    if (auto* v = If<int16_t>()) return *v;
    if (auto* v = If<int32_t>()) return *v;
    if (auto* v = If<int64_t>()) return *v;
    return {};
}

std::optional<double> Value::Number() const {
    if (auto* v = If<float>()) return *v;
    if (auto* v = If<double>()) return *v;
    if (auto whole = Whole()) return double(*whole);
    return {};
}

}  // namespace engine
