#pragma once

#include <list>
#include <map>
#include <optional>

#include "engine/base/Scenes.h"
#include "engine/base/TypeName.h"
#include "engine/net/ChatClient.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "engine/net/Protocol.h"
#include "engine/net/RealtimeClient.h"
#include "engine/net/WaitingMessages.h"
#include "engine/net/Wire.h"

namespace engine {

// The state and the work of a RealtimeClient. If a listener destroys the client during a report, this lives until the
// report has ended.
class RealtimeClient::Session : public NetworkUser {
public:
    explicit Session(RealtimeClient& client);
    ~Session() override;

    void ReceiveMessages() override;
    void SendMessages() override;

    // --- Connection ---
    void Open(const std::string& server, ClientState next);
    void Disconnect();
    void End(DisconnectCause cause);  // reports it
    void ReadFront(const Connection::Message& whole);
    void ReadRegions(WireReader& message);
    void OnMaster();
    void ReadRooms(WireReader& message);
    void ReadFriends(WireReader& message);
    // Reads the answer to a ping. Returns how many seconds longer than usual the ping took to the server.
    double SyncClock(WireReader& message, double serverTime);
    void Send(const WireWriter& message, bool reliable = true) {
        saidBytes += message.bytes.size();
        connection->Queue(message.bytes, reliable);
    }

    struct Probe {
        Region region;
        std::unique_ptr<Connection> connection;
        double sentAt = -1;
        int answers = 0;
    };
    void StepProbes();

    // --- Room ---
    void ReadRoom(const Connection::Message& message);
    bool IsWaiting() const { return paused || scenesLoading > 0; }
    void FitToLine(double late, double allowed);
    void ReadRefusal(WireReader& message);
    void Enter(WireReader& message, double serverTime);
    void CloseRoom(DisconnectCause cause = DisconnectCause::OwnWish);
    template <class F> void ForChats(F tell) {
        std::erase_if(chats, [](auto& chat) { return chat.expired(); });
        for (auto& each : std::vector(chats))
            if (auto chat = each.lock()) tell(*chat);
    }
    void Chat(WireReader& message);
    void GoBackToMaster();
    Player& Add(WireReader& message);
    void PlayerLeft(WireReader& message);
    void SwitchHost(int number);
    // If `request` is not 0, the server's answer has the same number: see Answered.
    bool SetRoomProperties(const ValueTable& changes, const ValueTable& expected, uint64_t request = 0);
    void RoomProperties(WireReader& message);
    struct SharedProperty;
    void WriteChanges(SharedProperty& property);
    void Answered(uint64_t request, int refusal);
    void ReadServiceProperties(const ValueTable& changed);
    bool SetPlayerProperties(Player& player, const ValueTable& changes, const ValueTable& expected);
    void PlayerProperties(WireReader& message);
    void Event(WireReader& message, double serverTime);
    void AddReceivers(WireWriter& message, const Target& target) const;

    // --- Objects ---
    void Register(NetworkView& view);
    void Unregister(NetworkView& view);
    void RegisterLoaded();
    NetworkView* Find(int id) const;
    // Whether messages for this view have to wait, until its scene is loaded or its object is built.
    bool IsAwaited(int id) const;
    // The view that a message is for, or null. If the view is awaited, the message is kept for it.
    NetworkView* FindFor(int id, int sender, const Connection::Message& message);
    void Release();  // reads the kept messages of views that are built now
    int FindFreeViews(int together);
    GameObject* Instantiate(std::string_view templateName, const Pose& pose, const ValueList& data, bool forRoom);
    void Instantiated(const Connection::Message& whole, WireReader& message);
    // Whether `objects` more objects of the player `sender` may be built now. If not, the caller puts them into
    // `placed`.
    bool MayBuild(int sender, int objects);
    void BuildInTurn();
    void ForgetPlaced(int first);
    GameObject* Build(const GameObject& original, const Pose& pose, const ValueList& data, int first, int together,
                      int creator, int owner);
    void Destroyed(const Connection::Message& whole, WireReader& message);
    void DestroyedOf(int player);
    void Owned(const Connection::Message& whole, WireReader& message);
    bool Call(NetworkView& view, std::string_view method, const Target& target, const ValueList& args);
    void Called(const Connection::Message& whole, WireReader& message);
    void Run(NetworkView& view, std::string_view method, const ValueList& args, const CallInfo& info, bool fromPeer);
    void SendStreams();
    void Tell(NetworkView& view, double now);  // streams its state if it has changed
    void ReadStream(const Connection::Message& whole, WireReader& message);

    // Tells every listener, each with its own guard against exceptions.
    template <class F> void Report(F tell) {
        for (RealtimeListener* listener : std::vector(listeners))
            if (std::find(listeners.begin(), listeners.end(), listener) != listeners.end()) Guarded(*listener, tell);
        if (!client || &network.Own() != client) return;
        std::vector<Ref<RealtimeListener>> components;
        for (auto* listener : World::Current().FindAll<RealtimeListener>()) components.emplace_back(listener);
        for (auto& listener : components) {
            auto* component = dynamic_cast<Component*>(listener.Get());
            if (client && component && component->IsActiveAndEnabled()) Guarded(*listener, tell);
        }
    }
    template <class F> static void Guarded(RealtimeListener& listener, F& tell) {
        try {
            tell(listener);
        } catch (...) {
            Log::Exception(ShortTypeName(typeid(listener)), std::current_exception());
        }
    }

    RealtimeClient* client;  // null once it is gone
    Network& network;
    Scenes& scenes;
    Subscription sceneLoaded;
    std::vector<RealtimeListener*> listeners;
    struct EventReceiver {
        Caller from;
        Ref<Component> component;
        std::function<void(const RoomEvent&)> function;
    };
    std::map<uint8_t, std::shared_ptr<const std::vector<EventReceiver>>> eventReceivers;  // by code
    std::vector<std::weak_ptr<ChatClient::State>> chats;

    ClientState state = ClientState::Disconnected;
    std::unique_ptr<Connection> connection;
    bool greeted = false;      // the login, or another first message, was sent
    bool wantsMaster = false;  // false: stays on the name server
    const std::string key;     // proves that later connections come from the same user
    std::vector<Region> regions;
    std::string region, regionServer;
    std::vector<Probe> probes;
    double probesUntil = 0;

    bool inLobby = false, joiningLobby = false;
    std::vector<RoomInfo> roomList;  // arriving in parts
    enum { Nothing, Creating, Joining } asked = Nothing;
    std::string ticket;
    struct Failure {
        int code;
        std::string text;
    };
    std::optional<Failure> failure;  // to enter a room; reported once the client is back on the master server
    bool leftRoom = false;           // a room was left; reported then, too

    double clockOffset = 0;  // seconds from the world's clock to the server's
    double bestTrip = 0;
    double lastServerTime = 0;
    double pingedAt = 0, sentAt = 0, streamedAt = 0;
    static constexpr double maySayAtFirst = 32 << 10;
    double maySay = maySayAtFirst;  // bytes a second
    double lineCarries = 0;         // bytes a second; infinite until the line turns out to be slow
    double lateBefore = 0;          // seconds that the last ping was late
    int inVain = 0;                 // seconds for which saying little has not shortened the queue
    double mayTell = 0;             // bytes that may still be streamed now; below 0 while too many were sent
    size_t saidBytes = 0;           // bytes sent since the last streams

    std::unique_ptr<Player> me;
    std::unique_ptr<Room> room;
    std::vector<std::unique_ptr<Player>> players;  // the others
    // Rooms and players that are gone, but may still be used by a report. Deleted in the next frame.
    std::vector<std::unique_ptr<Room>> oldRooms;
    std::vector<std::unique_ptr<Player>> oldPlayers;
    // A property that several players write, and our changes that the server has not confirmed yet.
    struct SharedProperty {
        Value key;
        std::vector<std::function<Value(const Value& now)>> changes;
        size_t asked = 0;      // number of `changes` in the request under way
        uint64_t request = 0;  // number of the request under way
    };
    std::list<SharedProperty> sharedProperties;
    uint64_t lastRequest = 0;
    ValueTable luggage;      // own properties as this device has set them; changes by others end with the room
    ValueTable unconfirmed;  // own properties by key: how many writes the server has not sent back yet

    std::vector<Bytes> present;             // the players of the room that we are entering
    std::deque<Connection::Message> queue;  // of room messages
    bool paused = false;
    int scenesLoading = 0;  // number of scenes that are loading; room messages wait for them
    uint64_t changes = 0;   // number of changes of owners that we have heard of

    std::map<int, Ref<NetworkView>> views;
    int lastView = 0;  // the last view id that this client has given to an object
    WaitingMessages waiting{8 << 20};
    std::set<int> due;    // views that are built now and have messages waiting
    std::set<int> twins;  // ids that two views had at once; each is logged once

    // Something that another player has placed and that is not built yet.
    struct Placed {
        int view;  // the first one
        int objects;
        std::optional<TaskSource<>> site;  // ends BuildingSite::Turn; empty: a message in `waiting` is read
    };
    std::map<int, std::deque<Placed>> placed;  // by player
    std::map<int, int> placedViews;            // view ids of objects that wait to be built: the first id, and how many
    int lastTurn = 0;                          // player whose objects were built last
    int objectsLeft = 0;                       // number of objects that may still be built in this frame
    bool isBuildingInTurn = false;
    bool wasWaiting = false;  // in the last frame: see IsWaiting
};

}  // namespace engine
