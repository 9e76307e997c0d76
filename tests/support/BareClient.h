#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/net/Protocol.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/net/Wire.h"

struct _ENetHost;
struct _ENetPeer;

// A client without a game behind it. It speaks the whole protocol of the room server, and can send whatever a test
// wants, also from a network address of its own.
class BareClient {
public:
    // `wait` is called again and again while the client waits for an answer, and lets the server work.
    explicit BareClient(std::function<void()> wait, std::string address = "127.0.0.1");
    ~BareClient();  // closes the connection without telling the server
    BareClient(const BareClient&) = delete;

    // Returns whether the server accepted the connection.
    bool Connect(uint16_t port, uint32_t version = engine::protocol::version);
    void Disconnect();
    bool IsOpen() const;
    uint16_t Port() const;  // port of the server
    uint16_t OwnPort() const;
    void MoveTo(const std::string& address);  // keeps its connection, as after a change of the network
    void CloseSocket();                       // without telling the server; the client can't be used any more

    void Say(const engine::WireWriter& message, bool reliable = true);
    void SayRaw(std::span<const uint8_t> packet, bool reliable = true);
    // Sends a datagram with any commands of the network layer, also some that no game sends.
    void SayCommands(std::span<const uint8_t> commands);
    void Receive();
    std::deque<engine::Bytes> received;
    bool hears = true;  // if false, all that arrives is thrown away

    // Sends a message and waits for the first answer of this kind. Returns no bytes if none comes.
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
        int refusal = 0;  // error number if there is no ticket
    };
    Ticket Create(const engine::RoomOptions& options);
    Ticket Join(const std::string& name, const std::string& password = {});
    // Changes over to the room. Returns the player's number there, or 0 if he was not let in.
    int Enter(const Ticket& ticket, const engine::ValueTable& properties = {});
    // Asks to be let in without waiting for the answer. Returns whether a server could be reached.
    bool AskIn(const Ticket& ticket, const engine::ValueTable& properties = {});

private:
    Ticket ReadTicket();

    std::function<void()> wait;
    _ENetHost* host = nullptr;
    _ENetPeer* peer = nullptr;
    bool open = false;
};

// Messages that players send to a room. Tests also use them to send wrong ones.
engine::WireWriter EventMessage(const engine::Value& data, uint8_t receivers = engine::protocol::ToOthers);
engine::WireWriter CallMessage(int view, std::string_view method, const engine::ValueList& args,
                               uint8_t receivers = engine::protocol::ToOthers, uint64_t changesSeen = 0);
engine::WireWriter InstantiateMessage(int view, int together = 1, std::string_view name = "thing");
engine::WireWriter DestroyMessage(const std::vector<int>& views, uint64_t changesSeen = 0);
engine::WireWriter OwnMessage(int view, int owner);
engine::WireWriter StreamMessage(int view, const engine::Bytes& state);
engine::WireWriter RoomPropertiesMessage(const engine::ValueTable& changes);
