#pragma once

#include <cstring>
#include <span>
#include <stdexcept>
#include <string_view>

#include "engine/base/Value.h"

namespace engine {

// Thrown by WireReader when a message ends early or holds what it must not.
class MalformedMessage : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Puts a message together. Whole numbers take as many bytes as they need.
class WireWriter {
public:
    Bytes bytes;

    void Byte(uint8_t value) { bytes.push_back(value); }
    void Count(uint64_t value);
    void Whole(int64_t value) { Count(uint64_t(value) << 1 ^ uint64_t(value >> 63)); }
    void Float(float value) { Copy(&value, sizeof value); }
    void Double(double value) { Copy(&value, sizeof value); }
    void Text(std::string_view text);
    void Raw(std::span<const uint8_t> data) { Copy(data.data(), data.size()); }
    // A part that the reader can take as a whole, with its length in front.
    void Frame(std::span<const uint8_t> data);
    void Write(const engine::Value& value);
    void Write(const ValueList& list);
    void Write(const ValueTable& table);

private:
    void Copy(const void* data, size_t size) {
        auto* first = static_cast<const uint8_t*>(data);
        bytes.insert(bytes.end(), first, first + size);
    }
};

// Begins a message of this kind.
template <class Kind> WireWriter Start(Kind kind) {
    WireWriter message;
    message.Byte(uint8_t(kind));
    return message;
}

// Takes a message apart and never reads beyond its end. Nested values are bounded in depth and number, so that a
// short message cannot claim much memory or time.
class WireReader {
public:
    explicit WireReader(std::span<const uint8_t> data) : data(data) {}

    bool AtEnd() const { return data.empty(); }
    std::span<const uint8_t> Rest() const { return data; }
    uint8_t Byte() { return Take(1)[0]; }
    uint64_t Count();
    int64_t Whole();
    // A whole number that has to lie between these, both included.
    int Int(int from, int to);
    float Float() { return Plain<float>(); }
    double Double() { return Plain<double>(); }
    std::string Text(size_t longest = 1 << 16);
    std::span<const uint8_t> Frame() { return Take(Count()); }
    engine::Value Value() { return ReadValue(0); }
    ValueList List() { return ReadList(0); }
    ValueTable Table() { return ReadTable(0); }
    // Passes over a list without putting it together.
    void SkipList() { Skip(0, false); }
    // From here on the message may hold at most this many values, which is fewer than usual.
    void AllowValues(size_t most) { mostWork = work + most; }
    size_t ValuesRead() const { return work; }

private:
    std::span<const uint8_t> Take(uint64_t size);
    template <class T> T Plain() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    engine::Value ReadValue(int depth);
    ValueList ReadList(int depth);
    ValueTable ReadTable(int depth);
    uint64_t Items(int depth);
    void Work(size_t amount);
    void SkipValue(int depth);
    void Skip(int depth, bool table);

    std::span<const uint8_t> data;
    size_t work = 0, mostWork = 1 << 16;
};

}  // namespace engine
