#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/base/Methods.h"
#include "engine/base/Scenes.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "engine/net/RealtimeRecords.h"
#include "engine/net/Room.h"
#include "engine/net/Target.h"

namespace engine {

// A client of the realtime service: it finds the region, lists rooms, enters one and keeps its objects in step. Every
// request returns whether this device accepted it; the result comes later, through RealtimeListener.
class RealtimeClient {
public:
    RealtimeClient();  // works in the current world
    ~RealtimeClient();
    RealtimeClient(const RealtimeClient&) = delete;

    RealtimeSettings settings;
    int sendRate = 20;    // how often a second queued room messages leave
    int streamRate = 10;  // how often a second the states of objects are written
    // Gives the template that is instantiated under a name, or null.
    std::function<GameObject*(std::string_view)> findTemplate;
    RoomRights rights;  // of the rooms that it creates
    // Number of objects of other players that are built in one frame, in some 4 ms; the rest follows in the next ones.
    // While `isHidden` says that a loading screen hides the world, all are built at once.
    int objectsPerFrame = 100;
    std::function<bool()> isHidden;

    void AddListener(RealtimeListener& listener);
    void RemoveListener(RealtimeListener& listener);

    // --- Connection ---
    // Connects to the name server, and from there to the master server of the region.
    bool Connect();
    // Stays on the name server, for its list of regions.
    bool ConnectToNameServer();
    void Disconnect();
    ClientState State() const;
    ServerStage Stage() const;
    bool IsConnected() const;  // to any stage
    bool IsOnMaster() const { return State() == ClientState::ConnectedToMaster; }
    bool InRoom() const { return State() == ClientState::InRoom; }
    std::string CurrentRegion() const;  // empty before it is chosen
    const std::vector<Region>& Regions() const;
    bool PingRegions();

    double ServerTime() const;  // seconds, the same on all devices; stands still during a frame
    int RoundTripTime() const;  // milliseconds

    // --- Lobby, on the master server ---
    bool JoinLobby();
    bool LeaveLobby();
    bool InLobby() const;
    bool FindFriends(const std::vector<std::string>& userIds);

    // --- Rooms ---
    bool CreateRoom(const RoomOptions& options);
    bool JoinRoom(const std::string& name, const std::string& password = {});
    bool LeaveRoom();
    Room* CurrentRoom() const;  // null outside a room
    Player& Me() const;
    bool IsHost() const;  // of the current room

    // While paused, room messages wait. If a listener pauses during a report, even the next message waits.
    void SetQueuePaused(bool paused);
    bool IsQueuePaused() const;
    // Loads a scene on this device only, in place of the others or beside them. Room messages wait until all scenes
    // that were asked for here are loaded.
    std::shared_ptr<SceneLoad> LoadScene(std::string_view nameOrPath, SceneMode mode = SceneMode::Alone);
    // Sends what is queued without waiting for the next turn.
    void SendNow();
    // Whether the server accepts more from this client right now. Ask before sending what can wait or what streamed
    // states say as well: the server drops clients that keep sending too much.
    bool MaySayMore() const;

    // --- Events ---
    bool RaiseEvent(uint8_t code, const Value& data, const Target& target = Target::Others, bool reliable = true);
    // Lets `receiver` hear the events of this code from now on, while it is enabled. `from` says whose events it hears;
    // owner and creator are those of its own view. Several receivers may share a code: each checks the shape of the
    // data.
    //
    //     Realtime().Receive(91, Caller::Host, *this, &Train::OnSnapshot);
    template <class T, class C>
    void Receive(uint8_t code, Caller from, T& receiver, void (C::*method)(const RoomEvent&)) {
        Receive(code, from, receiver, [&receiver, method](const RoomEvent& event) { (receiver.*method)(event); });
    }
    void Receive(uint8_t code, Caller from, Component& receiver, std::function<void(const RoomEvent&)> function);

    // --- Objects ---
    // Copies the template here and on all devices, also those of later joiners. It belongs to this player.
    GameObject* Instantiate(std::string_view templateName, Vector3 position, Quaternion rotation,
                            const ValueList& data = {});
    // The same for an object of the room, which the host controls.
    GameObject* InstantiateForRoom(std::string_view templateName, Vector3 position, Quaternion rotation,
                                   const ValueList& data = {});
    // Destroys the object on all devices and forgets its stored messages. Only its controller and the host can do this.
    // A plain Destroy removes only the copy on this device.
    bool DestroyForAll(GameObject& object);
    // The same for all objects that the player created, even if he has left. Only he and the host can do this.
    bool DestroyObjectsOf(int player);
    // Forgets the calls of this player that the server has stored for later joiners.
    bool ForgetMyStoredCalls();
    NetworkView* FindView(int id) const;
    std::vector<NetworkView*> Views() const;  // by id

private:
    friend class BuildingSite;
    friend class ChatClient;
    friend class Network;
    friend class NetworkView;
    friend class Player;
    friend class Room;
    class Session;
    std::shared_ptr<Session> session;
};

// The game's own client in the current world.
RealtimeClient& Realtime();

}  // namespace engine
