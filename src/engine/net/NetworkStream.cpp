#include "engine/net/NetworkStream.h"

#include <typeinfo>

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/net/Wire.h"

namespace engine {

namespace {

constexpr uint8_t frameMark = 0xff;  // no value begins with this byte

// A number for the component's class, by which its frame is found.
uint16_t MarkOf(const Streamed& part) {
    uint32_t hash = 2166136261u;
    for (const char* c = typeid(part).name(); *c; ++c) hash = (hash ^ uint8_t(*c)) * 16777619u;
    return uint16_t(hash ^ hash >> 16);
}

struct Frame {
    uint16_t mark;
    std::span<const uint8_t> state;
};
bool StartsFrame(const WireReader& reader) { return !reader.AtEnd() && reader.Rest()[0] == frameMark; }
Frame TakeFrame(WireReader& reader) {
    reader.Byte();
    const uint16_t mark = uint16_t(reader.Count());
    return {mark, reader.Frame()};
}

}  // namespace

void NetworkStream::Write(const Value& value) { writer->Write(value); }

Value NetworkStream::ReadValue() {
    while (StartsFrame(*reader)) TakeFrame(*reader);  // skips components that this device lacks
    if (reader->AtEnd()) throw StreamMismatch("a value is missing");
    return reader->Value();
}

bool NetworkStream::HasMore() const { return !reader->AtEnd(); }

void NetworkStream::Pass(Streamed& part) {
    const uint16_t mark = MarkOf(part);
    WireWriter state;
    std::span<const uint8_t> received;
    if (!IsWriting()) {
        WireReader ahead = *reader;
        Frame frame{};
        do {
            if (!StartsFrame(ahead)) return;  // the sender lacks this component
            frame = TakeFrame(ahead);
        } while (frame.mark != mark);
        *reader = ahead;
        received = frame.state;
    }
    WireReader inside(received);
    NetworkStream stream(IsWriting() ? &state : nullptr, IsWriting() ? nullptr : &inside, sender, sentTime);
    try {
        part.Stream(stream);
    } catch (const StreamMismatch& mismatch) {
        return Log::Warning("the state of a " + ShortTypeName(typeid(part)) + " was skipped: " + mismatch.what());
    } catch (const MalformedMessage& broken) {
        return Log::Warning("the state of a " + ShortTypeName(typeid(part)) + " was skipped: " + broken.what());
    } catch (...) {
        return Log::Exception(ShortTypeName(typeid(part)), std::current_exception());
    }
    if (state.bytes.empty()) return;
    writer->Byte(frameMark);
    writer->Count(mark);
    writer->Frame(state.bytes);
}

}  // namespace engine
