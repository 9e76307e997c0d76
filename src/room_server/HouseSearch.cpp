#include "room_server/HouseSearch.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "engine/platform/ChildProcess.h"
#include "room_server/Doorbell.h"

namespace room_server {

using engine::WireReader;
using engine::WireWriter;

namespace {

constexpr uint32_t allOfThisMachine = 0x7fffffff;  // 127.255.255.255

// Where a message reaches every machine of a network that this one is in.
std::vector<uint32_t> LocalNetworks() {
    std::vector<uint32_t> networks{allOfThisMachine};
    ifaddrs* interfaces = nullptr;
    if (HouseSearch::onlyThisMachine || getifaddrs(&interfaces) != 0) return networks;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next) {
        if (!each->ifa_addr || each->ifa_addr->sa_family != AF_INET || !(each->ifa_flags & IFF_BROADCAST)) continue;
        const auto numberOf = [](const sockaddr* address) {
            return ntohl(reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr);
        };
        networks.push_back(numberOf(each->ifa_addr) | ~numberOf(each->ifa_netmask));
    }
    freeifaddrs(interfaces);
    return networks;
}

}  // namespace

HouseSearch::HouseSearch() : socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
    Ask();
}

HouseSearch::~HouseSearch() { close(socket); }

void HouseSearch::Ask() {
    WireWriter message;
    message.Text(Doorbell::question);
    message.Count(engine::protocol::version);
    for (const uint32_t network : LocalNetworks()) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(Doorbell::port);
        address.sin_addr.s_addr = htonl(network);
        sendto(socket, message.bytes.data(), message.bytes.size(), 0, reinterpret_cast<sockaddr*>(&address),
               sizeof address);
    }
}

const std::vector<std::string>& HouseSearch::Servers() {
    uint8_t heard[64];
    sockaddr_in from{};
    socklen_t length = sizeof from;
    for (ssize_t size;
         (size = recvfrom(socket, heard, sizeof heard, 0, reinterpret_cast<sockaddr*>(&from), &length)) >= 0;
         length = sizeof from) {
        try {
            WireReader message({heard, size_t(size)});
            if (message.Text() != Doorbell::answer) continue;
            const uint64_t id = message.Count();
            const auto port = uint16_t(message.Count());
            char host[INET_ADDRSTRLEN];
            inet_ntop(AF_INET, &from.sin_addr, host, sizeof host);
            const double startedAt = Doorbell::Now() - message.Double();
            if (!std::isfinite(startedAt)) continue;
            const auto [known, isNew] =
                found.try_emplace(id, Server{std::string(host) + ":" + std::to_string(port), startedAt});
            // The answer that was the fastest is the most exact one: all games agree on the oldest.
            known->second.startedAt = std::min(known->second.startedAt, startedAt);
        } catch (const engine::MalformedMessage&) {
            continue;
        }
    }
    std::vector<Server> byAge;
    for (const auto& [id, server] : found) byAge.push_back(server);
    std::ranges::stable_sort(byAge, {}, &Server::startedAt);
    servers.clear();
    for (const Server& server : byAge) servers.push_back(server.address);
    return servers;
}

void HouseSearch::StartServer() {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "room_server";
    std::vector<std::string> command{program, "--for-house", "--threads", "1"};
    if (onlyThisMachine) command.insert(command.end(), {"--address", "127.0.0.1"});
    engine::ChildProcess::StartAlone(command);
}

}  // namespace room_server
