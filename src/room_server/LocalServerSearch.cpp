#include "room_server/LocalServerSearch.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <optional>
#include <span>

#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "engine/platform/ChildProcess.h"
#include "room_server/Doorbell.h"

namespace room_server {

using engine::WireReader;
using engine::WireWriter;

namespace {

constexpr uint32_t allOfThisMachine = 0x7fffffff;  // 127.255.255.255

// Broadcast addresses of the networks that this machine is in.
std::vector<uint32_t> LocalNetworks() {
    std::vector<uint32_t> networks{allOfThisMachine};
    ifaddrs* interfaces = nullptr;
    if (LocalServerSearch::onlyThisMachine || getifaddrs(&interfaces) != 0) return networks;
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

// Receives an answer and returns the seconds for which it has waited here, or nothing if there is none. A game that
// loads a map looks seldom, and without this time the games would not agree which server is the oldest.
std::optional<double> Receive(int socket, std::span<uint8_t> heard, sockaddr_in& from, size_t& size) {
    iovec place{heard.data(), heard.size()};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(timespec))];
    msghdr message{};
    message.msg_name = &from;
    message.msg_namelen = sizeof from;
    message.msg_iov = &place;
    message.msg_iovlen = 1;
    message.msg_control = control;
    message.msg_controllen = sizeof control;
    const ssize_t received = recvmsg(socket, &message, 0);
    if (received < 0) return {};
    size = size_t(received);
    const cmsghdr* stamp = CMSG_FIRSTHDR(&message);
    if (!stamp || stamp->cmsg_level != SOL_SOCKET || stamp->cmsg_type != SCM_TIMESTAMPNS) return 0;
    timespec arrived, now;
    std::memcpy(&arrived, CMSG_DATA(stamp), sizeof arrived);
    clock_gettime(CLOCK_REALTIME, &now);
    return std::max(0.0, double(now.tv_sec - arrived.tv_sec) + double(now.tv_nsec - arrived.tv_nsec) * 1e-9);
}

}  // namespace

LocalServerSearch::LocalServerSearch() : socket(::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
    setsockopt(socket, SOL_SOCKET, SO_TIMESTAMPNS, &on, sizeof on);
    Ask();
}

LocalServerSearch::~LocalServerSearch() { close(socket); }

void LocalServerSearch::Ask() {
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

const std::vector<std::string>& LocalServerSearch::Servers() {
    uint8_t heard[64];
    sockaddr_in from{};
    size_t size = 0;
    while (const auto waited = Receive(socket, heard, from, size)) {
        try {
            WireReader message({heard, size});
            if (message.Text() != Doorbell::answer) continue;
            const uint64_t id = message.Count();
            const auto port = uint16_t(message.Count());
            char host[INET_ADDRSTRLEN];
            inet_ntop(AF_INET, &from.sin_addr, host, sizeof host);
            const double startedAt = Doorbell::Now() - *waited - message.Double();
            if (!std::isfinite(startedAt)) continue;
            const auto [known, isNew] =
                found.try_emplace(id, Server{std::string(host) + ":" + std::to_string(port), startedAt});
            // The fastest answer is the most exact one. With it, all games agree which server is the oldest.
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

void LocalServerSearch::StartServer() {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "room_server";
    std::vector<std::string> command{program, "--for-house", "--threads", "1"};
    if (onlyThisMachine) command.insert(command.end(), {"--address", "127.0.0.1"});
    engine::ChildProcess(command, true);
}

}  // namespace room_server
