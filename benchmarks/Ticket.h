#pragma once

#include <cstdint>
#include <string>

#include "engine/net/Wire.h"

// The port and code with which the lobby of a room server sends a player to a room.
struct Ticket {
    uint16_t port;
    std::string code;
};

// Leads a player through the lobby at this port. The first player of a room creates it; the others are let in once the
// first has entered it.
Ticket GetTicket(uint16_t port, int player, int playersOfRoom);

// The first message that a player sends to the room.
engine::WireWriter EnterMessage(const Ticket& ticket);
