/*
 * Walks one player through a lobby over ENet: it connects, logs in, creates or joins a room, and
 * returns the port and code from the answer. The order matters, as ask waits for the answer to one
 * request before the next goes out. EnterMessage then packs the ticket's code for the room itself.
 */
#include "Ticket.h"

#include <enet/enet.h>

#include "engine/net/Endpoint.h"
#include "engine/net/Protocol.h"
#include "engine/net/RoomRights.h"

using namespace engine;
using namespace engine::protocol;

Ticket GetTicket(uint16_t port, int player, int playersOfRoom) {
    ENetHost* host = OpenEndpoint(nullptr, 1);
    ENetAddress address{};
    enet_address_set_host_ip(&address, "127.0.0.1");
    address.port = port;
    ENetPeer* lobby = enet_host_connect(host, &address, Channels, version);
    // A result of 0 means that 100 ms went by without an event, a negative one a failure. Both
    // lead to another try, so this returns with an event or not at all.
    const auto serve = [&](ENetEvent& event) {
        while (enet_host_service(host, &event, 100) <= 0) {}
        return event.type;
    };
    const auto ask = [&](const WireWriter& message, FromFront wanted) {
        WireWriter packet;
        packet.Frame(message.bytes);
        enet_peer_send(lobby, Reliable,
                       enet_packet_create(packet.bytes.data(), packet.bytes.size(), ENET_PACKET_FLAG_RELIABLE));
        for (ENetEvent event;;) {
            if (serve(event) != ENET_EVENT_TYPE_RECEIVE) continue;
            WireReader messages({event.packet->data, event.packet->dataLength});
            messages.Double();
            Bytes answer;
            // A packet can hold several framed messages. The wanted one is copied out, as the
            // packet is destroyed below; the others are dropped.
            while (!messages.AtEnd()) {
                const auto each = messages.Frame();
                if (each[0] == uint8_t(wanted)) answer.assign(each.begin(), each.end());
            }
            enet_packet_destroy(event.packet);
            if (!answer.empty()) return answer;
        }
    };
    for (ENetEvent event; serve(event) != ENET_EVENT_TYPE_CONNECT;) {}
    auto login = Start(ToFront::Login);
    for (const auto& text : {std::string("app"), std::string("1"), std::to_string(player), std::string("key")})
        login.Text(text);
    ask(login, FromFront::LoggedIn);
    // With 4 players a room, player 4 creates "room 1" and players 5 to 7 join it.
    const bool creates = player % playersOfRoom == 0;
    auto enter = Start(creates ? ToFront::CreateRoom : ToFront::JoinRoom);
    enter.Text("room " + std::to_string(player / playersOfRoom));
    enter.Text("");
    if (creates) {
        enter.Whole(playersOfRoom);
        enter.Byte(true);
        enter.Byte(true);
        enter.Write(ValueTable());
        enter.Write(ValueList());
        WriteRights(enter, {});
    }
    const Bytes answer = ask(enter, FromFront::EnterRoom);
    enet_peer_disconnect_now(lobby, 0);
    enet_host_destroy(host);
    WireReader reader(answer);
    // Skips the byte with the kind of message, which ask has already matched.
    reader.Byte();
    const auto roomPort = uint16_t(reader.Count());
    return {roomPort, reader.Text()};
}

WireWriter EnterMessage(const Ticket& ticket) {
    auto enter = Start(ToRoom::Enter);
    enter.Text(ticket.code);
    enter.Write(ValueTable());
    return enter;
}
