#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Forward.h"

// Lists those members of a record that are stored as JSON. Their names and their order are the format:
//
//     struct RopeData {
//         std::string name;
//         Vector3 start, end;
//         std::vector<int> parts;
//
//         RECORD_FIELDS(name, start, end, parts)
//     };
//
// A record that extends another one lists the inherited members as well. Constants are written, but never read.
#define RECORD_FIELDS(...)                                              \
    template <class Visitor> void VisitFields(Visitor& visitor) {       \
        visitor.Fields(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);        \
    }                                                                   \
    template <class Visitor> void VisitFields(Visitor& visitor) const { \
        visitor.Fields(#__VA_ARGS__ __VA_OPT__(, ) __VA_ARGS__);        \
    }

namespace engine {

class Value;
class ValueTable;
struct Color;
struct Quaternion;
struct Vector2;
struct Vector3;
struct Vector4;

enum class JsonStyle { Compact, Indented };

namespace detail {

enum class JsonDialect { Plain, General };
struct JsonNode;
class JsonWriter;
class JsonReader;

// Returns what is wrong with the text, or an empty string. If the text is empty or "null", `read` is not called.
std::string ReadJson(std::string_view text, JsonDialect dialect, void (*read)(JsonReader&, void*), void* into,
                     std::vector<std::string>* unknown);

}  // namespace detail

// Reads and writes one of the two dialects of JSON text. They look alike but treat missing and unfitting values
// differently. Each file format and message uses one of them.
//
// Members may be truth values, numbers, texts, enumerations (as numbers), vectors, rotations, colours and other
// records, and std::vector and std::optional of these.
template <detail::JsonDialect dialect> class JsonFormat {
public:
    template <class T> static std::string Write(const T& value, JsonStyle style = JsonStyle::Compact);
    // Returns nothing if the text is empty, "null" or damaged; only if it is damaged, `problem` says why. Members that
    // the text lacks keep their defaults. Members that the record lacks are ignored; `unknown` gets their names, as in
    // the game's own files they can only be misspelt, and also every text that is none of the words its field allows
    // (see Word).
    template <class T>
    static std::optional<T> Read(std::string_view text, std::string* problem = nullptr,
                                 std::vector<std::string>* unknown = nullptr);
};

// For the engine's own records. There is no null: an absent value is written as an empty text or a record of defaults.
// A member of the wrong kind keeps its default.
using PlainJson = JsonFormat<detail::JsonDialect::Plain>;

// For everything else: messages between players and servers, and whole files that are lists. An absent optional is
// null. Maps with text keys, Value, ValueList and ValueTable are allowed, and bytes are Base64 text. A number may stand
// as text and the other way round; any other value of the wrong kind makes the whole text unreadable.
using GeneralJson = JsonFormat<detail::JsonDialect::General>;

namespace detail {

template <class T>
concept JsonMap = requires {
    typename T::mapped_type;
};
template <class T>
concept JsonList = requires(T list) {
    list.push_back(list.front());
}
&&!std::is_same_v<T, std::string>;
template <class T>
concept JsonRecord = requires(T record, class JsonReader& reader) {
    record.VisitFields(reader);
};
template <class T>
concept JsonWord = requires(T word) {  // see Word
    word.IsKnown();
};
template <class T> inline constexpr bool isOptional = false;
template <class T> inline constexpr bool isOptional<std::optional<T>> = true;

// Splits "first, second" into names.
class FieldNames {
public:
    explicit FieldNames(std::string_view names) : rest(names) {}
    bool IsAtEnd() const { return rest.empty(); }
    std::string_view Next() {
        const size_t end = rest.find(',');
        const std::string_view name = rest.substr(0, end);
        const size_t next = end == rest.npos ? end : rest.find_first_not_of(' ', end + 1);
        rest.remove_prefix(std::min(next, rest.size()));
        return name;
    }

private:
    std::string_view rest;
};

class JsonWriter {
public:
    JsonWriter(JsonDialect dialect, JsonStyle style) : dialect(dialect), style(style) {}
    std::string text;

    void Write(bool value);
    void Write(int64_t value);
    void Write(uint64_t value);
    void Write(float value);
    void Write(double value);
    void Write(std::string_view value);
    void Write(const std::string& value) { Write(std::string_view(value)); }
    void Write(const std::vector<uint8_t>& bytes);
    void Write(const Vector2& value);
    void Write(const Vector3& value);
    void Write(const Vector4& value);
    void Write(const Quaternion& value);
    void Write(const Color& value);
    void Write(const Value& value);
    void Write(const ValueTable& table);
    template <class T> void Write(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            Write(std::underlying_type_t<T>(value));
        } else if constexpr (std::is_integral_v<T>) {
            Write(std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>(value));
        } else if constexpr (JsonWord<T>) {
            Write(std::string_view(value));
        } else if constexpr (isOptional<T>) {
            if (value)
                Write(*value);
            else if (dialect == JsonDialect::Plain)
                Write(typename T::value_type());
            else
                WriteNull();
        } else if constexpr (JsonMap<T>) {
            RequireGeneral();
            Begin('{');
            for (auto& [key, item] : value) {
                Key(key);
                Write(item);
            }
            End('}');
        } else if constexpr (JsonList<T>) {
            Begin('[');
            for (const typename T::value_type& item : value) {
                Next();
                Write(item);
            }
            End(']');
        } else {
            Begin('{');
            value.VisitFields(*this);
            End('}');
        }
    }
    template <class... F> void Fields(std::string_view names, const F&... fields) {
        FieldNames name(names);
        ((Key(name.Next()), Write(fields)), ...);
    }

private:
    void WriteNull();
    void RequireGeneral() const;
    void Begin(char bracket);
    void End(char bracket);
    void Next();  // begins the next item of a list
    void Key(std::string_view name);
    void NewLine();

    JsonDialect dialect;
    JsonStyle style;
    int depth = 0;
    bool first = true;  // nothing was written since the last opening bracket
};

class JsonReader {
public:
    JsonReader(const JsonNode& node, JsonDialect dialect, std::string& problem, std::vector<std::string>* unknown)
        : node(&node), dialect(dialect), problem(&problem), unknown(unknown) {}

    void Read(bool& into);
    void Read(int64_t& into) { ReadNumber(into); }
    void Read(uint64_t& into) { ReadNumber(into); }
    void Read(float& into) { ReadNumber(into); }
    void Read(double& into) { ReadNumber(into); }
    void Read(std::string& into);
    void Read(std::vector<uint8_t>& into);
    void Read(Vector2& into);
    void Read(Vector3& into);
    void Read(Vector4& into);
    void Read(Quaternion& into);
    void Read(Color& into);
    void Read(Value& into);
    void Read(ValueTable& into);
    template <class T> void Read(T& into) {
        if constexpr (std::is_enum_v<T>) {
            auto number = std::underlying_type_t<T>(into);
            Read(number);
            into = T(number);
        } else if constexpr (std::is_integral_v<T>) {
            std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t> number = into;
            Read(number);
            if (std::in_range<T>(number))
                into = T(number);
            else
                Misfit("a number of this size");
        } else if constexpr (JsonWord<T>) {
            Read(static_cast<std::string&>(into));
            if (unknown && !into.IsKnown()) unknown->push_back(into);
        } else if constexpr (isOptional<T>) {
            if (IsNull())
                into.reset();
            else
                Read(into.emplace());
        } else if constexpr (JsonMap<T>) {
            if (!Is('{')) return;
            into.clear();
            for (size_t i = 0; i < Count(); ++i) {
                JsonReader item = Item(i);
                item.Read(into[std::string(item.name)]);
            }
        } else if constexpr (JsonList<T>) {
            if (!Is('[')) return;
            into.clear();
            for (size_t i = 0; i < Count(); ++i) {
                typename T::value_type item{};
                Item(i).Read(item);
                into.push_back(std::move(item));
            }
        } else {
            if (Is('{')) into.VisitFields(*this);
        }
    }
    template <class... F> void Fields(std::string_view names, F&... fields) {
        FieldNames name(names);
        (ReadField(name.Next(), fields), ...);
        if (unknown) NoteUnknown(names);
    }

private:
    void NoteUnknown(std::string_view names);
    template <class T> void ReadField(std::string_view name, T& field) {
        if constexpr (!std::is_const_v<T>)
            if (auto member = Member(name)) member->Read(field);
    }
    template <class T> void ReadNumber(T& into);
    bool IsNull() const;
    // Returns whether this is a list ('[') or record ('{'). Null leaves the member unchanged; anything else is a
    // problem.
    bool Is(char bracket);
    void Misfit(std::string_view wanted);
    size_t Count() const;
    JsonReader Item(size_t index) const;
    std::optional<JsonReader> Member(std::string_view name);

    const JsonNode* node;
    JsonDialect dialect;
    std::string* problem;
    std::vector<std::string>* unknown;
    std::string_view name;  // name of this member, or of the member whose item this is
    size_t next = 0;        // index of the member that is probably asked for next
};

}  // namespace detail

template <detail::JsonDialect dialect>
template <class T>
std::string JsonFormat<dialect>::Write(const T& value, JsonStyle style) {
    detail::JsonWriter writer(dialect, style);
    writer.Write(value);
    return std::move(writer.text);
}

template <detail::JsonDialect dialect>
template <class T>
std::optional<T> JsonFormat<dialect>::Read(std::string_view text, std::string* problem,
                                           std::vector<std::string>* unknown) {
    std::optional<T> record;
    std::string found = detail::ReadJson(
        text, dialect,
        [](detail::JsonReader& reader, void* into) { reader.Read(static_cast<std::optional<T>*>(into)->emplace(T())); },
        &record, unknown);
    if (!found.empty()) record.reset();
    if (problem) *problem = std::move(found);
    return record;
}

}  // namespace engine
