#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace engine {

class Value;
using ValueList = std::vector<Value>;
using Bytes = std::vector<uint8_t>;

// A player of a room, by actor number.
struct PlayerNumber {
    int actor = 0;
    friend bool operator==(PlayerNumber, PlayerNumber) = default;
};

// Values by key in the order in which they were set. Keys are texts or numbers.
class ValueTable {
public:
    ValueTable() = default;
    ValueTable(std::initializer_list<std::pair<Value, Value>> entries);

    const Value* Find(const Value& key) const;
    void Set(const Value& key, Value value);
    bool Remove(const Value& key);
    bool Has(const Value& key) const { return Find(key) != nullptr; }
    // The value as a T, or `otherwise` when it is missing or of another kind.
    template <class T> T Get(const Value& key, T otherwise = {}) const;

    size_t Size() const;
    bool Empty() const { return Size() == 0; }
    std::vector<std::pair<Value, Value>>::const_iterator begin() const;
    std::vector<std::pair<Value, Value>>::const_iterator end() const;
    friend bool operator==(const ValueTable& a, const ValueTable& b);  // in any order

private:
    std::vector<std::pair<Value, Value>> entries;
};

namespace detail {
template <class T, class Variant> inline constexpr bool isOneOf = false;
template <class T, class... Kinds>
inline constexpr bool isOneOf<T, std::variant<Kinds...>> = (std::is_same_v<T, Kinds> || ...);
}  // namespace detail

// A value that can be handed to a method by name, sent to other players or kept as a property. It keeps its exact kind.
class Value {
public:
    using Data = std::variant<std::monostate, bool, uint8_t, int16_t, int32_t, int64_t, float, double, std::string,
                              Vector2, Vector3, Quaternion, PlayerNumber, Bytes, ValueList, ValueTable>;

    // Defined in Value.cpp, as they handle every kind: inline, they would be compiled again for nearly every file of
    // the game.
    Value();
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();
    template <class T>
    requires detail::isOneOf<T, Data> Value(T value);
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string_view text) : Value(std::string(text)) {}
    // Enumerations travel as their numbers.
    template <class T>
    requires std::is_enum_v<T> Value(T value) : Value(int32_t(value)) {}
    // Lists of one kind.
    template <class T>
    requires(!std::is_same_v<T, Value> && !std::is_same_v<T, uint8_t>) Value(const std::vector<T>& values)
        : Value(ValueList(values.begin(), values.end())) {}

    bool IsNothing() const { return data.index() == 0; }
    template <class T> bool Is() const { return std::holds_alternative<T>(data); }
    template <class T> const T* If() const { return std::get_if<T>(&data); }

    // The value as a T, widened where nothing is lost (a byte as an int, an int as a float). Returns nothing when it is
    // of another kind, or a number that is not finite.
    template <class T> std::optional<T> To() const;

    const Data& Raw() const { return data; }
    friend bool operator==(const Value& a, const Value& b);

private:
    std::optional<int64_t> Whole() const;
    std::optional<double> Number() const;

    Data data;
};

namespace detail {
template <class T> inline constexpr bool isVector = false;
template <class T> inline constexpr bool isVector<std::vector<T>> = true;
}  // namespace detail

template <class T> std::optional<T> Value::To() const {
    if constexpr (std::is_same_v<T, Value>) {
        return *this;
    } else if constexpr (std::is_enum_v<T>) {
        if (auto number = To<std::underlying_type_t<T>>()) return T(*number);
        return {};
    } else if constexpr (std::is_same_v<T, bool>) {
        if (auto* truth = If<bool>()) return *truth;
        return {};
    } else if constexpr (std::is_integral_v<T>) {
        auto number = Whole();
        if (!number) return {};
        if constexpr (std::is_unsigned_v<T>) {
            if (*number < 0 || uint64_t(*number) > std::numeric_limits<T>::max()) return {};
        } else if (*number < std::numeric_limits<T>::min() || *number > std::numeric_limits<T>::max()) {
            return {};
        }
        return T(*number);
    } else if constexpr (std::is_floating_point_v<T>) {
        auto number = Number();
        if (!number || !std::isfinite(T(*number))) return {};
        return T(*number);
    } else if constexpr (std::is_same_v<T, Vector3>) {
        if (auto* v = If<Vector3>(); v && v->IsFinite()) return *v;
        return {};
    } else if constexpr (std::is_same_v<T, Quaternion>) {
        if (auto* q = If<Quaternion>(); q && std::isfinite(q->x + q->y + q->z + q->w)) return *q;
        return {};
    } else if constexpr (std::is_same_v<T, Vector2>) {
        if (auto* v = If<Vector2>(); v && std::isfinite(v->x + v->y)) return *v;
        return {};
    } else if constexpr (detail::isVector<T> && !std::is_same_v<T, Bytes> && !std::is_same_v<T, ValueList>) {
        auto* list = If<ValueList>();
        if (!list) return {};
        T values;
        for (const Value& item : *list) {
            auto value = item.To<typename T::value_type>();
            if (!value) return {};
            values.push_back(std::move(*value));
        }
        return values;
    } else {
        if (auto* exact = If<T>()) return *exact;
        return {};
    }
}

template <class T> T ValueTable::Get(const Value& key, T otherwise) const {
    if (const Value* value = Find(key))
        if (auto wanted = value->To<T>()) return *wanted;
    return otherwise;
}

}  // namespace engine
