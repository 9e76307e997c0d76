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

// A client of the realtime service: it finds the region, lists rooms, enters one and keeps its objects in step.
// Reports come through RealtimeListener, inside the frame. Every request answers at once whether it was accepted
// here; what became of it is reported.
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
    // What others place is built over several frames, so many objects in each: some 4 ms of work. All at once while a
    // loading screen hides the world, which this tells.
    int objectsPerFrame = 100;
    std::function<bool()> isHidden;

    void AddListener(RealtimeListener& listener);
    void RemoveListener(RealtimeListener& listener);

    // --- Connection ---
    // By way of the name server to the master server of the region.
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

    // While paused, room messages wait: the very next one too, when a report asks for it.
    void SetQueuePaused(bool paused);
    bool IsQueuePaused() const;
    // Loads a scene on this device only, alone or beside the others. The queue pauses until the last one asked for here
    // stands.
    std::shared_ptr<SceneLoad> LoadScene(std::string_view nameOrPath, SceneMode mode = SceneMode::Alone);
    // Sends what is queued without waiting for the next turn.
    void SendNow();
    // Whether the server still hears more from here right now. Ask before saying what can wait, or what the states of
    // things tell as well: who goes on and on beyond it is dropped.
    bool MaySayMore() const;

    // --- Events ---
    bool RaiseEvent(uint8_t code, const Value& data, const Target& target = Target::Others, bool reliable = true);
    // From now on the component hears the events of this code while it is enabled, if their sender may send them; owner
    // and creator are those of its own view. Several receivers may share a code: each checks the shape of the data.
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
    // Destroys the object on all devices and forgets its stored messages. Its controller and the host may.
    // A plain Destroy removes only the copy on this device.
    bool DestroyForAll(GameObject& object);
    // The same for all objects that the player created, also after he left. He himself and the host may.
    bool DestroyObjectsOf(int player);
    // The calls that this player had stored for later joiners.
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
