#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Component.h"
#include "engine/net/NetworkStream.h"
#include "engine/net/Player.h"
#include "engine/net/Target.h"

namespace engine {

// Connects the copies of one object on all devices of a room: its methods can be called on all of them, its state is
// streamed, and it has an owner.
//
// Players are given by their numbers. The creator instantiated the object. The owner has it now; 0 is the room itself.
// The controller simulates the object and streams its state: that is the owner, or the host if the room owns it.
class NetworkView : public Component {
public:
    NetworkView() = default;
    NetworkView(const NetworkView& original);  // copies the designer's values, not id or owner

    // For players' bodies: only the controller and the host can change the owner, and the creator streams its state
    // before that of everything else.
    bool isFixed = false;
    bool streaming = true;
    // The components whose state is streamed, in this order. If it is empty when the view wakes, it takes all Streamed
    // components of the object and its children, but not those below another view.
    std::vector<Ref<Streamed>> observed;

    // Objects of a scene have fixed ids from 1 to 99999; instantiated ones get theirs from the client.
    int Id() const { return id; }
    void SetId(int newId);
    int Creator() const { return creator; }
    int Owner() const { return owner; }
    // Number of the player who controls the object. If the owner has left the room it is the host, already when
    // OnPlayerLeft is reported.
    int Controller() const;
    // Whether this device controls the object. Outside a room, and without an id, it does.
    bool IsMine() const;
    const ValueList& InstantiationData() const { return data; }

    // Ask the server for a new owner; nothing changes before it has told everybody. Any player may do that, unless the
    // object is locked, fixed, or a manager whose controller is present (see RoomRights).
    bool TakeOwnership();
    bool PassTo(const Player& player);
    bool IsAskedFor() const { return askedFor; }  // this device has called TakeOwnership and waits for the answer
    // For the controller: keeps other players from taking the object until the controller or the host passes it on, or
    // the controller leaves.
    bool Lock(bool on = true);
    // Change the owner on this device only, without asking. If this is the host, the server notes it, too.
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
    // The same for a method whose name is only known at run time.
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
    Ref<GameObject> instance;  // the root of the template that this view was instantiated with
    bool askedFor = false;
    Bytes lastSent;          // the state that was streamed last, so that only changes are sent
    bool isSettled = false;  // lastSent went over the reliable channel: all have it
    double toldAt = 0;       // real time at which lastSent was sent
    int heardFrom = 0;       // the player whose stream was read last
    double heardSent = 0;    // when that was sent, by the clock of its sender
    int buildingSites = 0;   // how many BuildingSites hold back its messages
};

// The view through which an object talks to its copies: its own, or the nearest one above it. Null when there is none.
NetworkView* ViewOf(const GameObject& object);

// A component of a networked object.
class NetworkComponent : public Component {
public:
    NetworkView& View() const;  // throws MissingObject without one
};

// Interface for components that need to know when their object was instantiated over the network. Called on every
// device, once the whole object has woken.
class NetworkInstantiated {
public:
    virtual ~NetworkInstantiated() = default;
    virtual void OnNetworkInstantiated(NetworkView& view) = 0;
};

}  // namespace engine
