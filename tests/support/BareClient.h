#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/net/Protocol.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/net/Wire.h"

struct _ENetHost;
struct _ENetPeer;

// A client without a game behind it. It speaks the whole protocol of the room server, from an address of its own if it
// is told to, and says whatever it likes.
class BareClient {
public:
    // `wait` lets the server work for a moment, while an answer is awaited.
    explicit BareClient(std::function<void()> wait, std::string address = "127.0.0.1");
    ~BareClient();  // without a word to the server
    BareClient(const BareClient&) = delete;

    // Answers whether the server took it.
    bool Connect(uint16_t port, uint32_t version = engine::protocol::version);
    void Disconnect();
    bool IsOpen() const;
    uint16_t Port() const;  // of the server
    uint16_t OwnPort() const;
    void CloseSocket();  // without a word; it can't be used any more

    void Say(const engine::WireWriter& message, bool reliable = true);
    void SayRaw(std::span<const uint8_t> packet, bool reliable = true);
    // A datagram with commands of the network layer, as no game sends them.
    void SayCommands(std::span<const uint8_t> commands);
    void Receive();
    std::deque<engine::Bytes> received;
    bool hears = true;  // else what comes is thrown away

    // The first answer of this kind; empty when none comes.
    template <class Kind> engine::Bytes Ask(const engine::WireWriter& message, Kind answer) {
        Say(message);
        return Await(uint8_t(answer));
    }
    engine::Bytes Await(uint8_t kind);

    // --- The way into a room ---
    bool Login(const std::string& userId, const std::string& key = "", const std::string& application = "test");
    struct Ticket {
        uint16_t port = 0;
        std::string code;
        int refusal = 0;  // instead
    };
    Ticket Create(const engine::RoomOptions& options);
    Ticket Join(const std::string& name, const std::string& password = {});
    // Changes over to the room. Answers the own number, 0 when it was not let in.
    int Enter(const Ticket& ticket, const engine::ValueTable& properties = {});
    // The same without waiting for an answer. Whether there was a server to ask.
    bool AskIn(const Ticket& ticket, const engine::ValueTable& properties = {});

private:
    Ticket ReadTicket();

    std::function<void()> wait;
    _ENetHost* host = nullptr;
    _ENetPeer* peer = nullptr;
    bool open = false;
};

// What players of a room may say, for those who say it wrongly as well.
engine::WireWriter EventMessage(const engine::Value& data, uint8_t receivers = engine::protocol::ToOthers);
engine::WireWriter CallMessage(int view, std::string_view method, const engine::ValueList& args,
                               uint8_t receivers = engine::protocol::ToOthers, uint64_t changesSeen = 0);
engine::WireWriter InstantiateMessage(int view, int together = 1, std::string_view name = "thing");
engine::WireWriter DestroyMessage(const std::vector<int>& views, uint64_t changesSeen = 0);
engine::WireWriter OwnMessage(int view, int owner);
engine::WireWriter StreamMessage(int view, const engine::Bytes& state);
engine::WireWriter RoomPropertiesMessage(const engine::ValueTable& changes);
