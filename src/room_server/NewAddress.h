#pragma once

struct _ENetHost;

namespace room_server {

// Keeps the connection of a player whose address changes because his router starts anew or he changes to another
// network. Called for each datagram, before the network layer reads it. Returns true for datagrams that the network
// layer must not read.
//
// A datagram from another address counts as the player's if it is signed with the secret number of the connection and
// the old address is silent. The server then sends a number to the new address, which the player has to send back.
// Before the answer the server sends nothing else there: the address could be a stranger's, who would be flooded.
bool FollowToNewAddress(const _ENetHost& host);

}  // namespace room_server
