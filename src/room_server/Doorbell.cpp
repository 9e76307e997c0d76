#include "room_server/Doorbell.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <stdexcept>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"

namespace room_server {

using engine::WireReader;
using engine::WireWriter;

double Doorbell::Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

Doorbell::Doorbell(uint16_t server, bool onlyThisMachine)
    : server(server),
      onlyThisMachine(onlyThisMachine),
      id(std::random_device()()),
      startedAt(Now()),
      socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    // All servers of the machine share the port, and each of them gets every question.
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    if (bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) return;
    close(socket);
    throw std::runtime_error("port " + std::to_string(port) + " cannot be opened");
}

Doorbell::~Doorbell() { close(socket); }

void Doorbell::Answer() {
    uint8_t heard[64];
    sockaddr_in from{};
    socklen_t length = sizeof from;
    for (ssize_t size;
         (size = recvfrom(socket, heard, sizeof heard, 0, reinterpret_cast<sockaddr*>(&from), &length)) >= 0;
         length = sizeof from) {
        const bool isHere = ntohl(from.sin_addr.s_addr) >> 24 == 127;
        if (onlyThisMachine && !isHere) continue;
        try {
            WireReader message({heard, size_t(size)});
            if (message.Text() != question || message.Count() != engine::protocol::version) continue;
        } catch (const engine::MalformedMessage&) {
            continue;
        }
        WireWriter message;
        message.Text(answer);
        message.Count(id);
        message.Count(server);
        message.Double(Now() - startedAt);
        sendto(socket, message.bytes.data(), message.bytes.size(), 0, reinterpret_cast<sockaddr*>(&from), length);
    }
}

}  // namespace room_server
