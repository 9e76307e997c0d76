#include <enet/enet.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

#include "Compare.h"
#include "Ticket.h"
#include "engine/net/Endpoint.h"
#include "engine/net/Protocol.h"

using namespace engine;
using namespace engine::protocol;

namespace {

constexpr int rooms = 1000, playersOfRoom = 4, players = rooms * playersOfRoom;
constexpr int port = 27800;
constexpr int threads = 4;           // threads that play the clients
constexpr int statesPerSecond = 10;  // messages with its state that each player sends
constexpr size_t stateBytes = 40;    // size of a pose
constexpr double seconds = 10;       // length of the measurement
constexpr double mostMegabytes = 100, mostCores = 1;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// The room server with the options that players get, except that its limits let all of them come from one address.
class Server {
public:
    Server() : process(fork()) {
        if (process) return;
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        const auto program =
            std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "room_server";
        std::vector<std::string> options = {program, "--port", std::to_string(port), "--threads", "2"};
        for (const char* limit : {"connections", "busy-clients", "address-rooms"})
            for (const std::string& option : {std::string("--limit"), limit + ("=" + std::to_string(players))})
                options.push_back(option);
        std::vector<char*> arguments;
        for (auto& option : options) arguments.push_back(option.data());
        arguments.push_back(nullptr);
        execv(program.c_str(), arguments.data());
        std::perror(program.c_str());
        _exit(1);
    }
    ~Server() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }

    double Megabytes() const {
        std::ifstream status("/proc/" + std::to_string(process) + "/status");
        for (std::string line; std::getline(status, line);)
            if (line.starts_with("VmRSS:")) return std::atof(line.c_str() + 6) / 1024;
        return 0;
    }
    // Seconds of processor time that the server has used.
    double Work() const {
        std::ifstream stat("/proc/" + std::to_string(process) + "/stat");
        std::string text;
        for (int field = 1; field < 14; ++field) stat >> text;
        double user = 0, system = 0;
        stat >> user >> system;
        return (user + system) / double(sysconf(_SC_CLK_TCK));
    }

private:
    pid_t process;
};

// The players of every fourth room, on a thread of their own. They send where they are and receive the others' states.
class Players {
public:
    explicit Players(int number) : host(OpenEndpoint(nullptr, players / threads)) {
        enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, 4 << 20);
        for (int room = number; room < rooms; room += threads)
            for (int i = 0; i < playersOfRoom; ++i) Enter(room * playersOfRoom + i);
        thread = std::thread([this] { Play(); });
    }
    ~Players() {
        running = false;
        thread.join();
        for (ENetPeer* peer : peers) enet_peer_disconnect_now(peer, 0);
        enet_host_destroy(host);
    }
    std::atomic<int> heard = 0;

private:
    void Enter(int player) {
        const Ticket ticket = GetTicket(port, player, playersOfRoom);
        ENetAddress address{};
        enet_address_set_host_ip(&address, "127.0.0.1");
        address.port = ticket.port;
        ENetPeer* peer = peers.emplace_back(enet_host_connect(host, &address, Channels, version));
        while (peer->state != ENET_PEER_STATE_CONNECTED) Serve(1);
        Say(*peer, EnterMessage(ticket), ENET_PACKET_FLAG_RELIABLE);
        enet_host_flush(host);
        for (answers = 0; answers == 0;) Serve(1);
        GoesOn();
    }
    static void Say(ENetPeer& peer, const WireWriter& message, int flags) {
        WireWriter packet;
        packet.Frame(message.bytes);
        enet_peer_send(&peer, flags ? Reliable : Unreliable,
                       enet_packet_create(packet.bytes.data(), packet.bytes.size(), flags));
    }
    void Serve(int milliseconds) {
        ENetEvent event;
        while (enet_host_service(host, &event, milliseconds) > 0) {
            if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
            answers += event.channelID == Reliable;
            if (event.channelID == Unreliable) {
                WireReader messages({event.packet->data, event.packet->dataLength});
                for (messages.Double(); !messages.AtEnd(); ++heard) messages.Frame();
            }
            enet_packet_destroy(event.packet);
        }
    }
    // Spreads the players' messages evenly over time, with those of one room far apart.
    void Play() {
        const double start = Now();
        for (size_t said = 0; running;) {
            const auto due = size_t((Now() - start) * statesPerSecond * double(peers.size()));
            for (; said < due; ++said) {
                const size_t turn = said % peers.size(), ownRooms = peers.size() / playersOfRoom;
                const size_t player = turn % ownRooms * playersOfRoom + turn / ownRooms;
                auto state = Start(ToRoom::Stream);
                state.Double(Now());
                state.Whole(1 + int(player));
                state.Raw(Bytes(stateBytes));
                Say(*peers[player], state, 0);
            }
            Serve(1);
        }
    }

    ENetHost* host;
    std::vector<ENetPeer*> peers;
    int answers = 0;
    std::atomic<bool> running = true;
    std::thread thread;
};

}  // namespace

// Memory and processor time that a room server needs for 1,000 rooms of four players, against what it may need.
void BenchmarkRooms1000() {
    const Server server;
    std::this_thread::sleep_for(std::chrono::seconds(1));
    std::vector<std::unique_ptr<Players>> parts;
    for (int i = 0; i < threads; ++i) parts.push_back(std::make_unique<Players>(i));
    std::this_thread::sleep_for(std::chrono::seconds(2));
    auto heard = [&] {
        int all = 0;
        for (auto& part : parts) all += part->heard;
        return all;
    };
    const double since = Now(), before = server.Work();
    const int heardBefore = heard();
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    const double cores = (server.Work() - before) / (Now() - since), megabytes = server.Megabytes();
    const double share = (heard() - heardBefore) / ((Now() - since) * players * (playersOfRoom - 1) * statesPerSecond);
    std::printf("rooms_1000_megabytes %.0f %.0f %.2f\n", megabytes, mostMegabytes, megabytes / mostMegabytes);
    std::printf("rooms_1000_cores %.2f %.0f %.2f\n", cores, mostCores, cores / mostCores);
    if (share < 0.95) std::printf("rooms_1000: only %.0f %% of what was said was heard\n", share * 100);
}
