#include "engine/net/RealtimeClient.h"

#include <random>

#include "engine/base/Digest.h"
#include "engine/net/ChatState.h"
#include "engine/net/RealtimeSession.h"
#include "engine/net/RoomRights.h"

namespace engine {

using protocol::FromFront;
using protocol::ToFront;
using protocol::ToRoom;

namespace {

constexpr double pingInterval = 1;
constexpr int pingsOfRegion = 3;
constexpr double probeSeconds = 2;

std::string RandomKey() {
    std::random_device random;
    std::string key;
    for (int i = 0; i < 16; ++i) key += char(random());
    return key;
}

// Gives each server another key, so that its owner can't use it to log in elsewhere under this user's name.
std::string KeyFor(const std::string& server, const std::string& secret) {
    const auto signature = Sign(secret, server);
    return {signature.begin(), signature.end()};
}

std::string HostOf(const std::string& server) { return server.substr(0, server.rfind(':')); }

double Milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

// --- The client ---

RealtimeClient::RealtimeClient() : session(std::make_shared<Session>(*this)) { session->network.Join(session); }

RealtimeClient::~RealtimeClient() {
    session->client = nullptr;
    session->listeners.clear();
    session->network.Finish(std::move(session->connection));
}

void RealtimeClient::AddListener(RealtimeListener& listener) { session->listeners.push_back(&listener); }
void RealtimeClient::RemoveListener(RealtimeListener& listener) { std::erase(session->listeners, &listener); }

bool RealtimeClient::Connect() {
    if (session->state != ClientState::Disconnected && session->state != ClientState::ConnectedToNameServer)
        return false;
    if (settings.userId.empty()) {
        Log::Error("the realtime client has no user id");
        return false;
    }
    session->wantsMaster = true;
    session->Open(settings.server, ClientState::ConnectingToNameServer);
    return true;
}

bool RealtimeClient::ConnectToNameServer() {
    if (session->state != ClientState::Disconnected) return false;
    session->wantsMaster = false;
    session->Open(settings.server, ClientState::ConnectingToNameServer);
    return true;
}

void RealtimeClient::Disconnect() { session->Disconnect(); }

ClientState RealtimeClient::State() const { return session->state; }

ServerStage RealtimeClient::Stage() const {
    switch (State()) {
        case ClientState::Disconnected:
        case ClientState::Disconnecting: return ServerStage::None;
        case ClientState::ConnectingToNameServer:
        case ClientState::ConnectedToNameServer: return ServerStage::NameServer;
        case ClientState::EnteringRoom:
        case ClientState::InRoom: return ServerStage::Room;
        default: return ServerStage::Master;
    }
}

bool RealtimeClient::IsConnected() const { return session->connection && session->connection->IsOpen(); }
std::string RealtimeClient::CurrentRegion() const { return session->region; }
const std::vector<Region>& RealtimeClient::Regions() const { return session->regions; }

double RealtimeClient::ServerTime() const {
    double& last = session->lastServerTime;
    return last = std::max(last, Time().RealNow() + session->clockOffset);
}

int RealtimeClient::RoundTripTime() const { return session->connection ? session->connection->RoundTripTime() : 0; }

bool RealtimeClient::PingRegions() {
    if (session->regions.empty() || !session->probes.empty()) return false;
    for (auto& region : session->regions)  // several may share a server
        if (std::ranges::none_of(session->probes, [&](auto& probe) { return probe.region.server == region.server; }))
            session->probes.push_back({region, std::make_unique<Connection>(region.server, 0)});
    session->probesUntil = Time().RealNow() + probeSeconds;
    return true;
}

bool RealtimeClient::JoinLobby() {
    if (!IsOnMaster()) return false;
    if (session->inLobby || std::exchange(session->joiningLobby, true)) return true;
    session->Send(Start(ToFront::JoinLobby));
    return true;
}

bool RealtimeClient::LeaveLobby() {
    if (!InLobby()) return false;
    session->Send(Start(ToFront::LeaveLobby));
    return true;
}

bool RealtimeClient::InLobby() const { return session->inLobby; }

bool RealtimeClient::FindFriends(const std::vector<std::string>& userIds) {
    if (!IsOnMaster() || userIds.empty() || userIds.size() > protocol::mostListed) return false;
    auto message = Start(ToFront::FindFriends);
    message.Whole(int64_t(userIds.size()));
    for (auto& userId : userIds) message.Text(userId);
    session->Send(message);
    return true;
}

bool RealtimeClient::CreateRoom(const RoomOptions& options) {
    if (!IsOnMaster() || session->asked != Session::Nothing) return false;
    if (options.name.empty() || options.name.size() > protocol::longestName || options.capacity < 0 ||
        options.capacity > 255)
        return false;
    auto message = Start(ToFront::CreateRoom);
    message.Text(options.name);
    message.Text(options.password);
    message.Whole(options.capacity);
    message.Byte(options.open);
    message.Byte(options.visible);
    message.Write(options.properties);
    message.Write(options.lobbyKeys);
    WriteRights(message, options.rights ? *options.rights : rights);
    if (message.bytes.size() > protocol::longestMessage) return false;
    session->Send(message);
    session->asked = Session::Creating;
    return true;
}

bool RealtimeClient::JoinRoom(const std::string& name, const std::string& password) {
    if (!IsOnMaster() || session->asked != Session::Nothing || name.size() > protocol::longestName) return false;
    auto message = Start(ToFront::JoinRoom);
    message.Text(name);
    message.Text(password);
    session->Send(message);
    session->asked = Session::Joining;
    return true;
}

bool RealtimeClient::LeaveRoom() {
    if (!InRoom()) return false;
    session->ForChats([](auto& chat) { chat.BeforeLeaving(); });
    if (!InRoom()) return true;
    session->CloseRoom();
    session->leftRoom = true;
    session->Open(session->regionServer, ClientState::LeavingRoom);
    return true;
}

Room* RealtimeClient::CurrentRoom() const { return session->room.get(); }
Player& RealtimeClient::Me() const { return *session->me; }
bool RealtimeClient::IsHost() const { return session->room && session->room->host == session->me->number; }

void RealtimeClient::SetQueuePaused(bool paused) { session->paused = paused; }
bool RealtimeClient::IsQueuePaused() const { return session->IsWaiting(); }

std::shared_ptr<SceneLoad> RealtimeClient::LoadScene(std::string_view nameOrPath, SceneMode mode) {
    auto load = GetScenes().Load(nameOrPath, mode);
    ++session->scenesLoading;
    [](std::weak_ptr<Session> session, Task<> loaded) -> Task<> {
        try {
            co_await loaded;
        } catch (const std::runtime_error&) {
            // Logged by the scenes; the messages must go on all the same.
        }
        if (auto alive = session.lock(); alive && --alive->scenesLoading == 0) alive->paused = false;
    }(session, load->Done());
    return load;
}

void RealtimeClient::SendNow() {
    if (session->connection) session->connection->Send();
}

// --- Connection ---

RealtimeClient::Session::Session(RealtimeClient& client)
    : client(&client), network(Network::Current()), scenes(GetScenes()), key(RandomKey()), me(new Player(client)) {
    sceneLoaded = scenes.OnLoaded.Add([this](Scene*, SceneMode) { RegisterLoaded(); });
}

RealtimeClient::Session::~Session() { scenes.OnLoaded.Remove(sceneLoaded); }

void RealtimeClient::Session::Open(const std::string& server, ClientState next) {
    network.Finish(std::move(connection));
    connection = std::make_unique<Connection>(server, client->settings.keepAliveInBackground);
    greeted = inLobby = joiningLobby = false;
    state = next;
}

void RealtimeClient::Session::Disconnect() {
    if (state == ClientState::Disconnected || state == ClientState::Disconnecting) return;
    if (state == ClientState::InRoom) ForChats([](auto& chat) { chat.BeforeLeaving(); });
    if (state == ClientState::InRoom) leftRoom = true;
    CloseRoom();
    network.Finish(std::move(connection));
    state = ClientState::Disconnecting;
}

void RealtimeClient::Session::End(DisconnectCause cause) {
    if (state == ClientState::InRoom) leftRoom = true;
    CloseRoom(cause);
    connection.reset();
    state = ClientState::Disconnected;
    inLobby = joiningLobby = false;
    asked = Nothing;
    failure.reset();
    if (std::exchange(leftRoom, false)) Report([](auto& listener) { listener.OnLeftRoom(); });
    Report([=](auto& listener) { listener.OnDisconnected(cause); });
}

void RealtimeClient::Session::ReceiveMessages() {
    oldRooms.clear();
    oldPlayers.clear();
    StepProbes();
    ForChats([](auto& chat) { chat.Step(); });
    if (state == ClientState::Disconnecting) return End(DisconnectCause::OwnWish);
    if (!connection) return;
    connection->Receive();
    if (connection->IsOpen() && !std::exchange(greeted, true)) {
        switch (state) {
            case ClientState::ConnectingToNameServer: Send(Start(ToFront::AskRegions)); break;
            case ClientState::EnteringRoom: {
                auto message = Start(ToRoom::Enter);
                message.Text(ticket);
                message.Write(me->properties);
                Send(message);
                unconfirmed = {};
                present.clear();
                break;
            }
            default: {
                auto message = Start(ToFront::Login);
                const auto& who = client->settings;
                const std::string shown = KeyFor(regionServer, who.key.empty() ? key : who.key);
                for (const auto& text : {who.appId, who.version, who.userId, shown}) message.Text(text);
                Send(message);
            }
        }
    }
    while (connection && !connection->received.empty()) {
        auto message = std::move(connection->received.front());
        connection->received.pop_front();
        if (state == ClientState::InRoom) {
            queue.push_back(std::move(message));
            continue;
        }
        try {
            if (state == ClientState::EnteringRoom)
                ReadRoom(message);
            else
                ReadFront(message);
        } catch (const MalformedMessage& broken) {
            Log::Warning(std::string("a message of the room server could not be read: ") + broken.what());
        }
        if (!client) return;
    }
    if (client && IsWaiting())
        wasWaiting = true;
    else if (client)
        BuildInTurn();
    while (client && state == ClientState::InRoom && !IsWaiting() && (!due.empty() || !queue.empty())) {
        if (!due.empty()) {
            Release();
            continue;
        }
        const auto message = std::move(queue.front());
        queue.pop_front();
        ReadRoom(message);
    }
    if (!client || !connection || !connection->IsClosed()) return;
    if (state != ClientState::EnteringRoom) return End(connection->Cause());
    if (connection->WasOneTooMany())
        failure = {RealtimeError::TooMuch, "Too many players are connected from your network"};
    else
        failure = {RealtimeError::RoomNotFound, "The room could not be reached"};
    GoBackToMaster();
}

void RealtimeClient::Session::SendMessages() {
    if (!connection || !connection->IsOpen()) return;
    const double now = Time().RealNow();
    const bool inRoom = state == ClientState::InRoom;
    if (inRoom && now >= streamedAt + 1.0 / std::max(1, client->streamRate) - 1e-6) {
        streamedAt = now;
        SendStreams();
    }
    if ((inRoom || state == ClientState::ConnectedToMaster) && now >= pingedAt + pingInterval) {
        pingedAt = now;
        auto ping = inRoom ? Start(ToRoom::Ping) : Start(ToFront::Ping);
        ping.Double(now);
        Send(ping);
    }
    if (inRoom && now < sentAt + 1.0 / std::max(1, client->sendRate) - 1e-6) return;
    sentAt = now;
    connection->Send();
}

double RealtimeClient::Session::SyncClock(WireReader& message, double serverTime) {
    const double sent = message.Double();
    const double now = Time().RealNow(), trip = now - sent;
    if (!(trip >= 0)) throw MalformedMessage("a time is wrong");
    // A short trip tells the time best. What was measured long ago counts less, as clocks drift.
    bestTrip += 0.01;
    if (trip > bestTrip) return serverTime - sent - clockOffset - bestTrip / 2;
    bestTrip = trip;
    clockOffset = serverTime + trip / 2 - now;
    return 0;
}

// --- Name server and master server ---

void RealtimeClient::Session::ReadFront(const Connection::Message& whole) {
    WireReader message(whole.data);
    switch (FromFront(message.Byte())) {
        case FromFront::Regions: return ReadRegions(message);
        case FromFront::LoggedIn: return OnMaster();
        case FromFront::Refused: {
            const int code = message.Int(0, INT32_MAX);
            const std::string text = message.Text();
            const auto was = std::exchange(asked, Nothing);
            if (was == Creating) return Report([&](auto& listener) { listener.OnCreateRoomFailed(code, text); });
            if (was == Joining) return Report([&](auto& listener) { listener.OnJoinRoomFailed(code, text); });
            Log::Error("the realtime service refused the login: " + text);
            Report([&](auto& listener) { listener.OnRefused(code, text); });
            if (!client) return;
            return End(DisconnectCause::Server);
        }
        case FromFront::JoinedLobby:
            inLobby = true;
            joiningLobby = false;
            roomList.clear();
            return Report([](auto& listener) { listener.OnJoinedLobby(); });
        case FromFront::LeftLobby: inLobby = false; return Report([](auto& listener) { listener.OnLeftLobby(); });
        case FromFront::Rooms: return ReadRooms(message);
        case FromFront::Friends: return ReadFriends(message);
        case FromFront::EnterRoom: {
            const auto port = message.Count();
            ticket = message.Text();
            return Open(HostOf(regionServer) + ":" + std::to_string(port), ClientState::EnteringRoom);
        }
        case FromFront::Pong: SyncClock(message, whole.serverTime); return;
        default: throw MalformedMessage("it does not belong here");
    }
}

void RealtimeClient::Session::ReadRegions(WireReader& message) {
    regions.resize(message.Int(1, protocol::mostListed));
    for (auto& each : regions) {
        each.code = message.Text();
        each.server = message.Text();
        if (each.server.empty()) each.server = connection->Server();
    }
    state = ClientState::ConnectedToNameServer;
    Report([this](auto& listener) { listener.OnRegions(regions); });
    if (!client || !wantsMaster || state != ClientState::ConnectedToNameServer) return;
    auto wanted = std::find_if(regions.begin(), regions.end(),
                               [this](auto& each) { return each.code == client->settings.region; });
    if (wanted == regions.end()) wanted = regions.begin();
    region = wanted->code;
    regionServer = wanted->server;
    lastServerTime = 0;
    clockOffset = -Time().RealNow();  // this server may have begun much later than the last one
    Open(regionServer, ClientState::ConnectingToMaster);
}

void RealtimeClient::Session::OnMaster() {
    state = ClientState::ConnectedToMaster;
    me->userId = client->settings.userId;
    bestTrip = 1e9;
    pingedAt = -pingInterval;
    const auto was = std::exchange(asked, Nothing);
    if (std::exchange(leftRoom, false)) Report([](auto& listener) { listener.OnLeftRoom(); });
    if (auto failed = std::exchange(failure, {})) {
        Report([&](auto& listener) {
            if (was == Creating)
                listener.OnCreateRoomFailed(failed->code, failed->text);
            else
                listener.OnJoinRoomFailed(failed->code, failed->text);
        });
    }
    if (client && state == ClientState::ConnectedToMaster)
        Report([](auto& listener) { listener.OnConnectedToMaster(); });
}

void RealtimeClient::Session::ReadRooms(WireReader& message) {
    const bool more = message.Byte();
    while (!message.AtEnd()) {
        WireReader entry(message.Frame());
        RoomInfo info;
        info.name = entry.Text();
        info.removed = entry.Byte();
        if (!info.removed) {
            info.players = entry.Int(0, INT32_MAX);
            info.capacity = entry.Int(0, INT32_MAX);
            info.hasPassword = entry.Byte();
            info.properties = entry.Table();
        }
        roomList.push_back(std::move(info));
    }
    if (more) return;
    const auto rooms = std::exchange(roomList, {});
    Report([&](auto& listener) { listener.OnRoomList(rooms); });
}

void RealtimeClient::Session::ReadFriends(WireReader& message) {
    std::vector<FriendInfo> friends(message.Int(0, protocol::mostListed));
    for (auto& each : friends) {
        each.userId = message.Text();
        each.online = message.Byte();
        each.room = message.Text();
    }
    Report([&](auto& listener) { listener.OnFriends(friends); });
}

void RealtimeClient::Session::StepProbes() {
    if (probes.empty()) return;
    bool done = Time().RealNow() > probesUntil;
    int open = 0;
    for (auto& probe : probes) {
        if (probe.answers >= pingsOfRegion || probe.connection->IsClosed()) continue;
        ++open;
        auto& line = *probe.connection;
        line.Receive();
        if (!line.received.empty()) {
            line.received.clear();
            const int trip = int(std::lround(Milliseconds() - probe.sentAt));
            probe.region.ping = probe.answers++ ? std::min(probe.region.ping, trip) : trip;
            probe.sentAt = -1;
        }
        if (probe.sentAt >= 0 || !line.IsOpen()) continue;
        probe.sentAt = Milliseconds();
        auto ping = Start(ToFront::Ping);
        ping.Double(0);
        line.Queue(ping.bytes);
        line.Send();
    }
    if (!done && open > 0) return;
    std::vector<Region> pinged = regions;
    for (auto& probe : probes) {
        for (auto& each : pinged)
            if (each.server == probe.region.server) each.ping = probe.region.ping;
        network.Finish(std::move(probe.connection));
    }
    probes.clear();
    Report([&](auto& listener) { listener.OnRegionsPinged(pinged); });
}

}  // namespace engine
