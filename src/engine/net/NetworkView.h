#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Component.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/Player.h"
#include "engine/net/Target.h"

namespace engine {

// Makes an object one and the same on all devices of a room: calls by name, a stream of its state, and an owner.
//
// Actor numbers tell who is who. The creator instantiated the object; the owner has it, 0 being the room; the
// controller simulates it and sends its stream: the owner, or the host for objects of the room.
class NetworkView : public Component {
public:
    NetworkView() = default;
    NetworkView(const NetworkView& original);  // the designer's values; a copy is an object of its own

    // Nobody but its controller and the host may pass it on, and what its creator streams of it is told first: so are
    // players' bodies.
    bool isFixed = false;
    bool streaming = true;
    // What the stream carries, in order. Left empty, all streamed components of the object and below it, up to the
    // next view, that are there when it wakes.
    std::vector<Ref<Streamed>> observed;

    // Objects of a scene have fixed ids from 1 to 99999; instantiated ones get theirs from the client.
    int Id() const { return id; }
    void SetId(int newId);
    int Creator() const { return creator; }
    int Owner() const { return owner; }
    // If that one has left, the host has it, before anybody hears that he is gone.
    int Controller() const;
    // Whether this device controls the object. Outside a room, and without an id, it does.
    bool IsMine() const;
    const ValueList& InstantiationData() const { return data; }

    // Asks the server, which tells everybody; until then nothing changes. Anybody may take a thing or hand it on,
    // unless it is locked, fixed, or a manager that is looked after (see RoomRights).
    bool TakeOwnership();
    bool PassTo(const Player& player);
    bool IsAskedFor() const { return askedFor; }  // by this device, and the server has not answered yet
    // For its controller: from now on only he and the host pass it on. It ends when one of them does, or he leaves.
    bool Lock(bool on = true);
    // Written on this device alone. The server takes note of what the host writes.
    void SetOwnerHere(int player);
    void SetControllerHere(int player);

    // Calls the method on the components of this object that list it, here and on other devices as the target says:
    //
    //     view.Call(&Health::SyncDamage, Target::All, 10, attacker);
    //
    // Answers whether the call was accepted here.
    template <ListedMethod M, class... Args> bool Call(M method, const Target& target, const Args&... args) {
        return CallWith(CallName(method), target, Arguments<M>(Argument(args)...));
    }
    // For names that are data.
    template <class... Args> bool Call(std::string_view method, const Target& target, const Args&... args) {
        return CallWith(method, target, {Value(Argument(args))...});
    }
    bool CallWith(std::string_view method, const Target& target, const ValueList& args);

    void Wake() override;
    void OnDestroy() override;

private:
    friend class BuildingSite;
    friend class RealtimeClient;
    template <class T> static const T& Argument(const T& arg) { return arg; }
    static PlayerNumber Argument(Player* player) { return {player ? player->Number() : 0}; }
    static PlayerNumber Argument(const Ref<Player>& player) { return Argument(player.Get()); }

    void TellServer() const;

    int id = 0;
    int creator = 0;
    int owner = 0;
    int controller = 0;  // 0: the owner, or the host
    ValueList data;
    Ref<GameObject> instance;  // the whole that was instantiated
    bool askedFor = false;
    Bytes lastSent;          // the last state that was streamed, to send only changes
    bool isSettled = false;  // and whether all have surely heard it
    double toldAt = 0;       // and when that was, in real time
    int heardFrom = 0;       // who told us its state last
    double heardSent = 0;    // and when he sent it, by his clock
    int buildingSites = 0;   // that its messages wait for
};

// The view that speaks for an object: its own, else the nearest above it. Null when there is none.
NetworkView* ViewOf(const GameObject& object);

// A component of a networked object.
class NetworkComponent : public Component {
public:
    NetworkView& View() const;  // throws MissingObject without one
};

// A component that wants to hear that its object was instantiated over the network: on every device, once the whole
// object has woken.
class NetworkInstantiated {
public:
    virtual ~NetworkInstantiated() = default;
    virtual void OnNetworkInstantiated(NetworkView& view) = 0;
};

}  // namespace engine
