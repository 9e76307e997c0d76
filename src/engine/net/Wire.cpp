#include "engine/net/Wire.h"

namespace engine {

namespace {

constexpr int deepestNesting = 16;

template <class T, class... Kinds> constexpr int IndexIn(const std::variant<Kinds...>*) {
    int index = 0;
    (void)((std::is_same_v<T, Kinds> || (++index, false)) || ...);
    return index;
}
template <class T> constexpr int kindOf = IndexIn<T>(static_cast<Value::Data*>(nullptr));

// Returns the place, or NaN if it is too far away for the physics: receivers refuse that.
Vector3 WithinReach(Vector3 place) {
    constexpr float farthest = 1e6f;  // metres
    return place.Length() <= farthest ? place : Vector3::One * NAN;
}

}  // namespace

void WireWriter::Count(uint64_t value) {
    for (; value >= 0x80; value >>= 7) bytes.push_back(uint8_t(value) | 0x80);
    bytes.push_back(uint8_t(value));
}

void WireWriter::Text(std::string_view text) {
    Count(text.size());
    Copy(text.data(), text.size());
}

void WireWriter::Frame(std::span<const uint8_t> data) {
    Count(data.size());
    Raw(data);
}

void WireWriter::Write(const engine::Value& value) {
    // The kinds are numbered as they stand in Value::Data.
    Byte(uint8_t(value.Raw().index()));
    std::visit(
        [this](const auto& data) {
            using T = std::remove_cvref_t<decltype(data)>;
            if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, uint8_t>) {
                Byte(data);
            } else if constexpr (std::is_integral_v<T>) {
                Whole(data);
            } else if constexpr (std::is_same_v<T, PlayerNumber>) {
                Whole(data.actor);
            } else if constexpr (std::is_same_v<T, std::string>) {
                Text(data);
            } else if constexpr (std::is_same_v<T, Bytes>) {
                Frame(data);
            } else if constexpr (std::is_same_v<T, ValueList> || std::is_same_v<T, ValueTable>) {
                Write(data);
            } else if constexpr (!std::is_same_v<T, std::monostate>) {
                static_assert(std::is_trivially_copyable_v<T>);
                Copy(&data, sizeof data);
            }
        },
        value.Raw());
}

void WireWriter::Write(const ValueList& list) {
    Count(list.size());
    for (auto& item : list) Write(item);
}

void WireWriter::Write(const ValueTable& table) {
    Count(table.Size());
    for (auto& [key, value] : table) {
        Write(key);
        Write(value);
    }
}

std::span<const uint8_t> WireReader::Take(uint64_t size) {
    if (size > data.size()) throw MalformedMessage("the message ends early");
    auto taken = data.first(size);
    data = data.subspan(size);
    return taken;
}

uint64_t WireReader::Count() {
    uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        const uint8_t byte = Byte();
        value |= uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return value;
    }
    throw MalformedMessage("a number is too long");
}

int64_t WireReader::Whole() {
    const uint64_t folded = Count();
    return int64_t(folded >> 1) ^ -int64_t(folded & 1);
}

int WireReader::Int(int from, int to) {
    const int64_t value = Whole();
    if (value < from || value > to) throw MalformedMessage("a number is out of its range");
    return int(value);
}

std::string WireReader::Text(size_t longest) {
    const uint64_t length = Count();
    if (length > longest) throw MalformedMessage("a text is too long");
    auto text = Take(length);
    return std::string(text.begin(), text.end());
}

void WireReader::Work(size_t amount) {
    work += amount;
    if (work > mostWork) throw MalformedMessage("the message holds too many values");
}

uint64_t WireReader::Items(int depth) {
    const uint64_t count = Count();
    if (depth >= deepestNesting) throw MalformedMessage("values are nested too deep");
    if (count > data.size()) throw MalformedMessage("the message ends early");  // each takes a byte at least
    return count;
}

Value WireReader::ReadValue(int depth) {
    Work(1);
    const uint8_t kind = Byte();
    switch (kind) {
        case kindOf<std::monostate>: return {};
        case kindOf<bool>: return Byte() != 0;
        case kindOf<uint8_t>: return Byte();
        case kindOf<int16_t>: return int16_t(Int(INT16_MIN, INT16_MAX));
        case kindOf<int32_t>: return int32_t(Int(INT32_MIN, INT32_MAX));
        case kindOf<int64_t>: return Whole();
        case kindOf<float>: return Float();
        case kindOf<double>: return Double();
        case kindOf<std::string>: return Text(data.size());
        case kindOf<Vector2>: return Plain<Vector2>();
        case kindOf<Vector3>: return WithinReach(Plain<Vector3>());
        case kindOf<Quaternion>: return Plain<Quaternion>();
        case kindOf<PlayerNumber>: return PlayerNumber{Int(0, INT32_MAX)};
        case kindOf<Bytes>: {
            auto frame = Frame();
            return Bytes(frame.begin(), frame.end());
        }
        case kindOf<ValueList>: return ReadList(depth + 1);
        case kindOf<ValueTable>: return ReadTable(depth + 1);
        default: throw MalformedMessage("a value is of an unknown kind");
    }
}

void WireReader::SkipValue(int depth) {
    // The short kinds cost least when they are simply read.
    if (data.empty()) throw MalformedMessage("the message ends early");
    switch (data[0]) {
        case kindOf<std::string>:
        case kindOf<Bytes>:
            Work(1);
            Byte();
            Frame();
            break;
        case kindOf<ValueList>:
        case kindOf<ValueTable>:
            Work(1);
            Skip(depth + 1, Byte() == kindOf<ValueTable>);
            break;
        default: ReadValue(depth);
    }
}

void WireReader::Skip(int depth, bool table) {
    const uint64_t items = Items(depth);
    for (uint64_t i = 0; i < items; ++i) {
        if (table) {
            Work(i / 16);
            SkipValue(depth);
        }
        SkipValue(depth);
    }
}

ValueList WireReader::ReadList(int depth) {
    ValueList list;
    for (uint64_t left = Items(depth); left > 0; --left) list.push_back(ReadValue(depth));
    return list;
}

ValueTable WireReader::ReadTable(int depth) {
    ValueTable table;
    for (uint64_t left = Items(depth); left > 0; --left) {
        Work(table.Size() / 16);  // setting a value looks through those that are there
        const auto key = ReadValue(depth);
        // A key that is NaN is never found again, and comparing lists and tables can take seconds.
        if (key.Raw().index() > kindOf<std::string> || key != key)
            throw MalformedMessage("a key is neither a text nor a number");
        table.Set(key, ReadValue(depth));
    }
    return table;
}

}  // namespace engine
