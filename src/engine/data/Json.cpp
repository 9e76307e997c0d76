/*
 * Converts values to JSON text and back. JsonWriter appends to one text as its methods are called.
 * ReadJson takes long plain texts out, lets the library parse the rest, and TreeBuilder makes a
 * tree of JsonNode from the parser's events; JsonReader objects then walk that tree and convert
 * each value to the type that is asked for. A bool, number or text that meets a value of another
 * kind keeps what it had. In the General dialect the first such misfit is returned as a message;
 * in the Plain dialect it passes silently.
 */
#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/base/Value.h"
#include "engine/data/Base64.h"
#include "engine/math/Color.h"

namespace engine::detail {

// --- Writing ---

void JsonWriter::Write(bool value) { text += value ? "true" : "false"; }
void JsonWriter::Write(int64_t value) { text += std::to_string(value); }
void JsonWriter::Write(uint64_t value) { text += std::to_string(value); }
void JsonWriter::WriteNull() { text += "null"; }

template <class T> static void AppendNumber(std::string& text, T value) {
    // JSON can't express infinity and the like. "-0" would lose its sign when it is read as a whole number.
    if (!std::isfinite(value)) value = 0;
    if (value == 0 && std::signbit(value)) {
        text += "-0.0";
        return;
    }
    char digits[32];
    // Without a precision, to_chars gives the shortest digits that read back as the same number of
    // this type. So a float must not be widened first: 0.1f gives "0.1", but as a double it would
    // give "0.10000000149011612".
    text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}
void JsonWriter::Write(float value) { AppendNumber(text, value); }
void JsonWriter::Write(double value) { AppendNumber(text, value); }

void JsonWriter::Write(std::string_view value) {
    // A fast way for plain letters, which most texts are. Long texts are mostly records within records, with many
    // quotation marks.
    if (std::all_of(value.begin(), value.end(), [](char c) { return c >= ' ' && c < 127; })) {
        const auto isMark = [](char c) { return c == '"' || c == '\\'; };
        const size_t start = text.size(), marks = size_t(std::count_if(value.begin(), value.end(), isMark));
        // Filling with quotation marks sets the first and the last one at once; the loop
        // overwrites everything between them. For a"b there are 3 letters and 1 mark, so 6
        // characters: "a\"b".
        text.resize(start + value.size() + marks + 2, '"');
        char* next = &text[start] + 1;
        for (const char c : value) {
            if (isMark(c)) *next++ = '\\';
            *next++ = c;
        }
        return;
    }
    // Bytes that are no UTF-8 become replacement characters, as other programs could not read the text otherwise.
    text += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void JsonWriter::Write(const std::vector<uint8_t>& bytes) {
    // JsonReader::Read for bytes makes the same choice by dialect, so the two must change
    // together.
    if (dialect == JsonDialect::General) return Write(ToBase64(bytes));
    Begin('[');
    for (uint8_t byte : bytes) {
        Next();
        Write(uint64_t(byte));
    }
    End(']');
}

// Writes and reads vectors, rotations and colours as records with these members.
template <class V, class T> static void VisitParts(V& visitor, T& value) {
    // Color is told by its type, the others by the members they have. The order matters: a type
    // with w also has z, so asking for z first would lose its w.
    if constexpr (std::is_same_v<std::remove_const_t<T>, Color>)
        visitor.Fields("r, g, b, a", value.r, value.g, value.b, value.a);
    else if constexpr (requires { value.w; })
        visitor.Fields("x, y, z, w", value.x, value.y, value.z, value.w);
    else if constexpr (requires { value.z; })
        visitor.Fields("x, y, z", value.x, value.y, value.z);
    else
        visitor.Fields("x, y", value.x, value.y);
}
// Writing and reading both go through VisitParts, so the names of the members can't differ between
// them. Reading a value that is no record leaves `into` unchanged.
#define JSON_OF_PARTS(Type)                     \
    void JsonWriter::Write(const Type& value) { \
        Begin('{');                             \
        VisitParts(*this, value);               \
        End('}');                               \
    }                                           \
    void JsonReader::Read(Type& into) {         \
        if (Is('{')) VisitParts(*this, into);   \
    }
JSON_OF_PARTS(Vector2)
JSON_OF_PARTS(Vector3)
JSON_OF_PARTS(Vector4)
JSON_OF_PARTS(Quaternion)
JSON_OF_PARTS(Color)
#undef JSON_OF_PARTS

void JsonWriter::Write(const Value& value) {
    RequireGeneral();
    std::visit(
        [this](auto& data) {
            using T = std::remove_cvref_t<decltype(data)>;
            // JSON has no type for a player number, so only its number is written, and reading
            // gives back an ordinary number.
            if constexpr (std::is_same_v<T, std::monostate>)
                WriteNull();
            else if constexpr (std::is_same_v<T, PlayerNumber>)
                Write(data.actor);
            else
                Write(data);
        },
        value.Raw());
}

void JsonWriter::Write(const ValueTable& table) {
    RequireGeneral();
    Begin('{');
    for (auto& [key, value] : table) {
        // Names of members must be texts, so the key 7 is written as "7".
        auto* name = key.If<std::string>();
        Key(name ? *name : std::to_string(key.To<int64_t>().value_or(0)));
        Write(value);
    }
    End('}');
}

void JsonWriter::RequireGeneral() const {
    if (dialect != JsonDialect::General) throw std::logic_error("plain records have no maps and no mixed values");
}

void JsonWriter::Begin(char bracket) {
    text += bracket;
    ++depth;
    // `first` means that the innermost open bracket has no item yet, so the next one needs no
    // comma.
    first = true;
}

void JsonWriter::End(char bracket) {
    // Comes before the line break, so that the closing bracket lines up with the line of the
    // opening one. An empty list or record gets no line break and stays "[]" or "{}".
    --depth;
    if (!first) NewLine();
    text += bracket;
    // The list or record that was just closed is itself an item of the outer one. In "[[],1]" this
    // brings the comma before the 1.
    first = false;
}

// Must be called before each item of a list. For members of records Key does it.
void JsonWriter::Next() {
    if (!first) text += ',';
    first = false;
    NewLine();
}

void JsonWriter::Key(std::string_view name) {
    Next();
    Write(name);
    text += style == JsonStyle::Indented ? ": " : ":";
}

void JsonWriter::NewLine() {
    if (style == JsonStyle::Indented) text.append("\n").append(size_t(depth) * 2, ' ');
}

// --- Reading ---

// Limits for texts from outside, a few bytes of which can take up a thousand in memory. They allow twice as much as a
// map with half a million strokes of paint needs.
static constexpr size_t mostValues = 1 << 22, mostFields = 1 << 23;
static constexpr const char* tooMuch = "it holds too much";

// Number of record fields that the current text was read into, including those that it lacks: they take memory too.
static thread_local size_t fieldsRead;

// A value of a JSON text. Numbers stay text until their type is known, so that none is rounded twice.
struct JsonNode {
    // List and Record have the value of their opening bracket, so that JsonReader::Is can compare
    // a kind with a bracket directly.
    enum Kind : char { Null, Truth, Number, Text, List = '[', Record = '{' };

    Kind kind = Null;
    std::string name;  // if this is a member of a record
    // The digits of a number or the content of a text. For a truth value, empty means false and
    // anything else true.
    std::string text;
    std::vector<JsonNode> items;
};

namespace {

// Takes long texts such as pictures out of a JSON text: the parser needs milliseconds for each, as it looks at every
// letter several times.
struct LongTexts {
    std::string rest;                          // the JSON text with empty texts in their place
    std::map<size_t, std::string_view> taken;  // by their number among all texts and names of members

    // `taken` points into `json`, which must therefore outlive this object.
    explicit LongTexts(std::string_view json) {
        constexpr size_t length = 1000;
        const auto isPlain = [](char letter) { return letter >= ' ' && letter <= '~' && letter != '\\'; };
        // `number` counts every text and every name of a member, just as TreeBuilder::Whole does
        // with `texts`. If the two counts differed, pictures would end up in the wrong places.
        size_t number = 0, copied = 0;
        for (size_t begin = json.find('"'); begin != json.npos; ++number) {
            size_t end = json.find('"', ++begin);
            while (end != json.npos && IsEscaped(json, end)) end = json.find('"', end + 1);
            // A text without an end stays in `rest`, where the parser finds and reports it.
            if (end == json.npos) break;
            const std::string_view text = json.substr(begin, end - begin);
            // Texts with escapes, control characters or letters beyond ASCII are left to the
            // parser, which must decode or check them.
            if (text.size() >= length && std::ranges::all_of(text, isPlain)) {
                taken[number] = text;
                // Copies up to and including the opening quotation mark. The next copy begins with
                // the closing one, which leaves "" in `rest`.
                rest += json.substr(copied, begin - copied);
                copied = end;
            }
            begin = json.find('"', end + 1);
        }
        rest += json.substr(copied);
    }

private:
    static bool IsEscaped(std::string_view json, size_t at) {
        // A quotation mark is escaped if an odd number of backslashes stands before it. With one
        // backslash the distance to the letter before is 2, so it is escaped; with two it is 3, so
        // it ends the text. The search finds the opening mark at the latest.
        const size_t before = json.find_last_not_of('\\', at - 1);
        return (at - before) % 2 == 0;
    }
};

// Receives the parser's events in the order of the text. Returning false stops the parser, and
// `problem` then says why.
class TreeBuilder : public nlohmann::json_sax<nlohmann::json> {
public:
    explicit TreeBuilder(const LongTexts& longTexts) : longTexts(longTexts) {}

    JsonNode root;
    std::string problem;

    bool null() override { return Add(JsonNode::Null); }
    bool boolean(bool value) override { return Add(JsonNode::Truth, value ? "true" : ""); }
    bool number_integer(number_integer_t value) override { return Add(JsonNode::Number, std::to_string(value)); }
    bool number_unsigned(number_unsigned_t value) override { return Add(JsonNode::Number, std::to_string(value)); }
    // Keeps the digits as they stand in the text, not the double that the parser has made of them,
    // which could round a number a first time.
    bool number_float(number_float_t, const string_t& digits) override { return Add(JsonNode::Number, digits); }
    bool string(string_t& value) override { return Add(JsonNode::Text, Whole(value)); }
    bool binary(binary_t&) override { return false; }
    bool key(string_t& value) override {
        // Kept until the value of this member follows, when Add moves it into the node.
        name = Whole(value);
        return true;
    }
    bool start_object(size_t) override { return Open(JsonNode::Record); }
    bool start_array(size_t) override { return Open(JsonNode::List); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
        problem = error.what();
        problem.erase(0, problem.find(']') + 2);  // cuts off the library's own error number
        return false;
    }

private:
    std::string Whole(std::string& read) {
        // Must run exactly once for each text and name, as every call moves the count on by one.
        const auto taken = longTexts.taken.find(texts++);
        return taken == longTexts.taken.end() ? std::move(read) : std::string(taken->second);
    }
    bool Add(JsonNode::Kind kind, std::string text = {}) {
        if (++values > mostValues) {
            problem = tooMuch;
            return false;
        }
        JsonNode* node = &root;
        if (!open.empty()) node = &open.back()->items.emplace_back();
        node->kind = kind;
        node->name = std::move(name);
        node->text = std::move(text);
        // A string that was moved from may hold anything. Without this, the items of a list could
        // get the name of an earlier member.
        name.clear();
        return true;
    }
    bool Open(JsonNode::Kind kind) {
        // Reading a nested Value calls itself once for each level, so the limit also bounds the
        // stack that this takes.
        if (open.size() >= 200) {
            problem = "nested too deeply";
            return false;
        }
        if (!Add(kind)) return false;
        // The pointers stay valid although `items` may move its nodes when it grows: only the
        // innermost open node gets new items, and each open node is the last item of its parent,
        // which gets no other until that one is closed.
        open.push_back(open.empty() ? &root : &open.back()->items.back());
        return true;
    }
    bool Close() {
        open.pop_back();
        return true;
    }

    const LongTexts& longTexts;
    std::vector<JsonNode*> open;  // the lists and records that are not closed yet
    std::string name;
    size_t values = 0, texts = 0;
};

template <class T> std::optional<T> ToNumber(std::string_view text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "12px" is no number.
    if (error == std::errc() && end == text.data() + text.size()) return number;
    if constexpr (std::is_integral_v<T>) {
        // "3.0" is accepted as a whole number, too.
        const auto fraction = ToNumber<double>(text);
        // Also takes "1e3" as 1000. Below 1e15 a double holds each whole number exactly, and the
        // cast to int64_t can't overflow. in_range then refuses what T can't hold, such as -1 for
        // an unsigned type.
        if (fraction && *fraction == std::floor(*fraction) && std::abs(*fraction) < 1e15 &&
            std::in_range<T>(int64_t(*fraction)))
            return T(*fraction);
    }
    return {};
}

}  // namespace

std::string ReadJson(std::string_view text, JsonDialect dialect, void (*read)(JsonReader&, void*), void* into,
                     std::vector<std::string>* unknown) {
    // A blank text, like a lone null below, is no problem: `read` isn't called, and `into` keeps
    // what it had. An empty result means success.
    if (text.find_first_not_of(" \t\r\n") == text.npos) return {};
    const LongTexts longTexts(text);
    TreeBuilder tree(longTexts);
    if (!nlohmann::json::sax_parse(longTexts.rest, &tree)) return tree.problem;
    if (tree.root.kind == JsonNode::Null) return {};
    std::string problem;
    JsonReader reader(tree.root, dialect, problem, unknown);
    fieldsRead = 0;
    read(reader, into);
    // Once the limit is passed, Count gives 0 and the rest reads as empty. The result is then
    // incomplete, so this message takes precedence over any other.
    return fieldsRead > mostFields ? tooMuch : problem;
}

bool JsonReader::IsNull() const { return node->kind == JsonNode::Null; }

bool JsonReader::Is(char bracket) {
    if (node->kind == bracket) return true;
    Misfit(bracket == '[' ? "a list" : "a record");
    return false;
}

void JsonReader::Misfit(std::string_view wanted) {
    // Keeps the first problem only. A null is never a misfit; it leaves the target as it was.
    if (dialect == JsonDialect::Plain || IsNull() || !problem->empty()) return;
    *problem = name.empty() ? "the text is" : "\"" + std::string(name) + "\" is";
    *problem += " not ";
    *problem += wanted;
}

// Lists and records seem empty after too many fields, so that reading soon comes to an end instead
// of using more memory.
size_t JsonReader::Count() const { return fieldsRead > mostFields ? 0 : node->items.size(); }

JsonReader JsonReader::Item(size_t index) const {
    const JsonNode& item = node->items[index];
    JsonReader reader(item, dialect, *problem, unknown);
    // Items of a list have no name and take that of the list, so a message can say where it is:
    // true in a list "scores" of whole numbers gives "scores" is not a whole number.
    reader.name = node->kind == JsonNode::Record ? std::string_view(item.name) : name;
    return reader;
}

// Adds the members that `names` doesn't contain to `unknown`, which must not be null here.
void JsonReader::NoteUnknown(std::string_view names) {
    for (const JsonNode& item : node->items) {
        bool isKnown = false;
        for (FieldNames name(names); !isKnown && !name.IsAtEnd();) isKnown = name.Next() == item.name;
        if (!isKnown) unknown->push_back(item.name);
    }
}

std::optional<JsonReader> JsonReader::Member(std::string_view wanted) {
    // Counts before the search, so that a field the text lacks counts too.
    ++fieldsRead;
    // Begins where the last search ended, as members mostly have the same order as the record's fields.
    for (size_t i = 0; i < Count(); ++i) {
        // With members a, b, c, finding a sets `next` to 1, and b is then found at the first try.
        // After c it is 3, which wraps round to 0.
        const size_t index = (next + i) % Count();
        if (node->items[index].name != wanted) continue;
        next = index + 1;
        return Item(index);
    }
    return {};
}

void JsonReader::Read(bool& into) {
    if (node->kind == JsonNode::Truth)
        into = !node->text.empty();
    else
        Misfit("true or false");
}

template <class T> void JsonReader::ReadNumber(T& into) {
    // The General dialect also takes numbers written as texts, such as "5". Numbers too large for
    // T are misfits as well.
    const bool fits =
        node->kind == JsonNode::Number || (node->kind == JsonNode::Text && dialect == JsonDialect::General);
    if (auto number = fits ? ToNumber<T>(node->text) : std::nullopt)
        into = *number;
    else
        Misfit(std::is_integral_v<T> ? "a whole number" : "a number");
}
// The body of the template is only in this file, so each number type that others read with it
// needs a line here.
template void JsonReader::ReadNumber(int64_t&);
template void JsonReader::ReadNumber(uint64_t&);
template void JsonReader::ReadNumber(float&);
template void JsonReader::ReadNumber(double&);

void JsonReader::Read(std::string& into) {
    // In the General dialect a number is accepted as well. A fraction keeps its digits as written,
    // so 1.50 gives "1.50".
    if (node->kind == JsonNode::Text || (node->kind == JsonNode::Number && dialect == JsonDialect::General))
        into = node->text;
    else
        Misfit("a text");
}

void JsonReader::Read(std::vector<uint8_t>& into) {
    if (dialect == JsonDialect::General) {
        auto bytes = node->kind == JsonNode::Text ? FromBase64(node->text) : std::nullopt;
        if (bytes)
            into = std::move(*bytes);
        else
            Misfit("a text of bytes");
    } else if (Is('[')) {
        into.assign(Count(), 0);
        for (size_t i = 0; i < Count(); ++i) Item(i).Read<uint8_t>(into[i]);
    }
}

void JsonReader::Read(Value& into) {
    switch (node->kind) {
        case JsonNode::Null: into = Value(); break;
        case JsonNode::Truth: into = !node->text.empty(); break;
        case JsonNode::Text: into = node->text; break;
        case JsonNode::Number:
            // The spelling decides the type: 7 becomes an int32_t, 3000000000 an int64_t, and 2.5
            // a double, as does 3.0 because of its point. Whole numbers beyond int64_t become
            // doubles, too.
            if (auto whole =
                    node->text.find_first_of(".eE") == std::string::npos ? ToNumber<int64_t>(node->text) : std::nullopt)
                into = std::in_range<int32_t>(*whole) ? Value(int32_t(*whole)) : Value(*whole);
            else
                into = ToNumber<double>(node->text).value_or(0);
            break;
        case JsonNode::List: {
            ValueList list(Count());
            for (size_t i = 0; i < Count(); ++i) Item(i).Read(list[i]);
            into = std::move(list);
            break;
        }
        case JsonNode::Record: {
            ValueTable table;
            Read(table);
            into = std::move(table);
        }
    }
}

void JsonReader::Read(ValueTable& into) {
    // Returns before the table is emptied, so a value that is no record leaves the old content in
    // place.
    if (!Is('{')) return;
    into = {};
    for (size_t i = 0; i < Count(); ++i) {
        Value value;
        Item(i).Read(value);
        into.Set(node->items[i].name, std::move(value));
    }
}

}  // namespace engine::detail
