#include "support/BareClient.h"

#include <enet/enet.h>

#include <cstring>
#include <stdexcept>
#include <utility>

#include "engine/net/Endpoint.h"
#include "engine/net/RoomRights.h"

using namespace engine;
using namespace engine::protocol;

namespace {

constexpr int patience = 3000;  // calls of `wait` before it gives up

}  // namespace

BareClient::BareClient(std::function<void()> wait, std::string address) : wait(std::move(wait)) {
    ENetAddress own{};
    enet_address_set_host_ip(&own, address.c_str());
    host = OpenEndpoint(&own, 1);
    if (!host) throw std::runtime_error("there is no socket for " + address);
}

BareClient::~BareClient() { CloseSocket(); }

void BareClient::CloseSocket() {
    if (host) enet_host_destroy(std::exchange(host, nullptr));
    peer = nullptr;
    open = false;
}

void BareClient::MoveTo(const std::string& address) {
    ENetAddress own{};
    enet_address_set_host_ip(&own, address.c_str());
    enet_socket_destroy(host->socket);
    host->socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_NONBLOCK, 1);
    if (enet_socket_bind(host->socket, &own) < 0) throw std::runtime_error("there is no socket for " + address);
}

uint16_t BareClient::OwnPort() const {
    ENetAddress own{};
    enet_socket_get_address(host->socket, &own);
    return own.port;
}

bool BareClient::Connect(uint16_t port, uint32_t version) {
    Disconnect();
    ENetAddress server{};
    enet_address_set_host_ip(&server, "127.0.0.1");
    server.port = port;
    peer = enet_host_connect(host, &server, Channels, version);
    for (int i = 0; peer && !open && i < patience; ++i) {
        wait();
        Receive();
    }
    return open;
}

void BareClient::Disconnect() {
    if (peer) enet_peer_disconnect_now(peer, 0);
    peer = nullptr;
    open = false;
    received.clear();
}

bool BareClient::IsOpen() const { return open; }
uint16_t BareClient::Port() const { return peer ? peer->address.port : 0; }

void BareClient::Say(const WireWriter& message, bool reliable) {
    WireWriter packet;
    packet.Frame(message.bytes);
    SayRaw(packet.bytes, reliable);
}

void BareClient::SayRaw(std::span<const uint8_t> packet, bool reliable) {
    if (!open) return;
    ENetPacket* whole = enet_packet_create(packet.data(), packet.size(),
                                           reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
    if (enet_peer_send(peer, reliable ? Reliable : Unreliable, whole) < 0) enet_packet_destroy(whole);
    enet_host_flush(host);
}

void BareClient::SayCommands(std::span<const uint8_t> commands) {
    if (!open) return;
    const int to = peer->outgoingPeerID | peer->outgoingSessionID << ENET_PROTOCOL_HEADER_SESSION_SHIFT;
    const ENetProtocolHeader header{ENET_HOST_TO_NET_16(uint16_t(to | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME)),
                                    ENET_HOST_TO_NET_16(uint16_t(enet_time_get()))};
    Bytes datagram(sizeof header + sizeof peer->connectID);
    std::memcpy(datagram.data(), &header, sizeof header);
    std::memcpy(&datagram[sizeof header], &peer->connectID, sizeof peer->connectID);
    datagram.insert(datagram.end(), commands.begin(), commands.end());
    const ENetBuffer buffer{datagram.data(), datagram.size()};
    const enet_uint32 checksum = enet_crc32(&buffer, 1);
    std::memcpy(&datagram[sizeof header], &checksum, sizeof checksum);
    enet_socket_send(host->socket, &peer->address, &buffer, 1);
}

void BareClient::Receive() {
    ENetEvent event;
    while (peer && enet_host_service(host, &event, 0) > 0) {
        if (event.type == ENET_EVENT_TYPE_CONNECT) open = true;
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
            open = false;
            peer = nullptr;
        }
        if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
        if (hears) {
            WireReader messages({event.packet->data, event.packet->dataLength});
            for (messages.Double(); !messages.AtEnd();) {
                const auto message = messages.Frame();
                received.emplace_back(message.begin(), message.end());
            }
        }
        enet_packet_destroy(event.packet);
    }
}

Bytes BareClient::Await(uint8_t kind) {
    for (int i = 0; i < patience; ++i) {
        while (!received.empty()) {
            Bytes message = std::move(received.front());
            received.pop_front();
            if (message[0] == kind) return message;
        }
        if (!open) return {};
        wait();
        Receive();
    }
    return {};
}

bool BareClient::Login(const std::string& userId, const std::string& key, const std::string& application) {
    auto login = Start(ToFront::Login);
    for (const auto& text : {application, std::string(), userId, key.empty() ? "key of " + userId : key})
        login.Text(text);
    Say(login);
    for (int i = 0; i < patience && open; ++i) {
        wait();
        Receive();
        for (auto& message : received)
            if (message[0] == uint8_t(FromFront::LoggedIn) || message[0] == uint8_t(FromFront::Refused))
                return std::exchange(received, {}).front()[0] == uint8_t(FromFront::LoggedIn);
    }
    return false;
}

BareClient::Ticket BareClient::Create(const RoomOptions& options) {
    auto message = Start(ToFront::CreateRoom);
    message.Text(options.name);
    message.Text(options.password);
    message.Whole(options.capacity);
    message.Byte(options.open);
    message.Byte(options.visible);
    message.Write(options.properties);
    message.Write(options.lobbyKeys);
    WriteRights(message, options.rights.value_or(RoomRights()));
    Say(message);
    return ReadTicket();
}

BareClient::Ticket BareClient::Join(const std::string& name, const std::string& password) {
    auto message = Start(ToFront::JoinRoom);
    message.Text(name);
    message.Text(password);
    Say(message);
    return ReadTicket();
}

BareClient::Ticket BareClient::ReadTicket() {
    for (int i = 0; i < patience && open; ++i) {
        wait();
        Receive();
        while (!received.empty()) {
            const Bytes answer = std::move(received.front());
            received.pop_front();
            WireReader reader(answer);
            const auto kind = FromFront(reader.Byte());
            if (kind == FromFront::Refused) return {0, "", reader.Int(0, INT32_MAX)};
            if (kind != FromFront::EnterRoom) continue;
            const auto port = uint16_t(reader.Count());
            return {port, reader.Text()};
        }
    }
    return {0, "", -1};
}

bool BareClient::AskIn(const Ticket& ticket, const ValueTable& properties) {
    if (!ticket.port || !Connect(ticket.port)) return false;
    auto enter = Start(ToRoom::Enter);
    enter.Text(ticket.code);
    enter.Write(properties);
    Say(enter);
    return true;
}

int BareClient::Enter(const Ticket& ticket, const ValueTable& properties) {
    if (!AskIn(ticket, properties)) return 0;
    for (int i = 0; i < patience && open; ++i) {
        wait();
        Receive();
        while (!received.empty()) {
            const Bytes answer = std::move(received.front());
            received.pop_front();
            WireReader reader(answer);
            const auto kind = FromRoom(reader.Byte());
            if (kind == FromRoom::Refused) return 0;
            if (kind == FromRoom::Entered) return reader.Int(1, INT32_MAX);
        }
    }
    return 0;
}

// --- Messages to a room ---

WireWriter EventMessage(const Value& data, uint8_t receivers) {
    auto message = Start(ToRoom::Event);
    message.Byte(receivers);
    message.Byte(1);
    message.Write(data);
    return message;
}

WireWriter CallMessage(int view, std::string_view method, const ValueList& args, uint8_t receivers, uint64_t seen) {
    auto message = Start(ToRoom::Call);
    message.Byte(receivers);
    if (receivers & LatestOnly) message.Text("");
    message.Count(seen);
    message.Whole(view);
    message.Text(method);
    message.Write(args);
    return message;
}

WireWriter InstantiateMessage(int view, int together, std::string_view name) {
    auto message = Start(ToRoom::Instantiate);
    message.Whole(view);
    message.Whole(together);
    message.Byte(false);
    message.Text(name);
    message.Write(Value(Vector3()));
    message.Write(Value(Quaternion()));
    message.Write(ValueList());
    return message;
}

WireWriter DestroyMessage(const std::vector<int>& views, uint64_t changesSeen) {
    auto message = Start(ToRoom::Destroy);
    message.Count(changesSeen);
    message.Whole(int64_t(views.size()));
    for (int view : views) message.Whole(view);
    return message;
}

WireWriter OwnMessage(int view, int owner) {
    auto message = Start(ToRoom::Own);
    message.Whole(view);
    message.Whole(owner);
    return message;
}

WireWriter StreamMessage(int view, const Bytes& state) {
    auto message = Start(ToRoom::Stream);
    message.Double(0);
    message.Whole(view);
    message.Raw(state);
    return message;
}

WireWriter RoomPropertiesMessage(const ValueTable& changes) {
    auto message = Start(ToRoom::RoomProperties);
    message.Write(changes);
    message.Write(ValueTable());
    return message;
}
