#pragma once

#include <string>
#include <vector>

namespace room_server {

// The server that a game without a configured one starts for itself, for play on one machine and in a local network:
// other games on this machine find it running, those on others are given this machine's name and the port. It answers
// for all the named regions and ends with the process. Returns where to connect.
std::string UseLocalServer(const std::vector<std::string>& regions);

}  // namespace room_server
