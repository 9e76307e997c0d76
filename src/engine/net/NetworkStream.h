#pragma once

#include <stdexcept>
#include <string>

#include "engine/base/Value.h"

namespace engine {

class NetworkStream;
class WireReader;
class WireWriter;

// A component whose state travels in the stream of its network view: written where the object is controlled, read
// everywhere else, in the same order.
class Streamed {
public:
    virtual ~Streamed() = default;
    virtual void Stream(NetworkStream& stream) = 0;
};

// Thrown out of Streamed::Stream when the next value is missing or of another kind. Only this component's part of
// the message is lost.
class StreamMismatch : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// One message of the state of an object.
class NetworkStream {
public:
    bool IsWriting() const { return writer != nullptr; }
    int Sender() const { return sender; }         // actor number, vouched for by the server
    double SentTime() const { return sentTime; }  // server time

    void Write(const Value& value);
    template <class T> T Read() {
        if (auto value = ReadValue().To<T>()) return std::move(*value);
        throw StreamMismatch("a value of another kind was sent");
    }
    // Reads a value that was added in a later version of the game, behind all others. Returns `missing` if the sender
    // has an older version.
    template <class T> T ReadOr(T missing) { return HasMore() ? Read<T>() : std::move(missing); }
    // Writes the field or reads it.
    template <class T> void Sync(T& field) {
        if (IsWriting())
            Write(Value(field));
        else
            field = Read<T>();
    }
    // Lets another component write or read its own part of the message. Errors in there, or a component that is missing
    // on one of the devices, do not disturb the rest. If the component writes nothing, its copies are not called.
    void Pass(Streamed& part);

private:
    friend class RealtimeClient;
    NetworkStream(WireWriter* writer, WireReader* reader, int sender, double sentTime)
        : writer(writer), reader(reader), sender(sender), sentTime(sentTime) {}
    Value ReadValue();
    bool HasMore() const;

    WireWriter* writer;
    WireReader* reader;
    int sender;
    double sentTime;
};

}  // namespace engine
