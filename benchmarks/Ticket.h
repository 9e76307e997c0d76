#pragma once

#include <cstdint>
#include <string>

#include "engine/net/Wire.h"

// The way to a room of the room server, as its lobby gives it.
struct Ticket {
    uint16_t port;
    std::string code;
};

// Leads a player through the lobby at this port: the first of a room creates it. The others are let in once he has
// entered it.
Ticket GetTicket(uint16_t port, int player, int playersOfRoom);

// What he says first in the room.
engine::WireWriter EnterMessage(const Ticket& ticket);
