#pragma once

#include <string>
#include <vector>

#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkView.h"

namespace game {

class IVehicle;

// The shell of an object that was spawned in a room. Every device builds the object inside it. The stream of the object
// and calls to it by name arrive here.
class RealtimeAssetBundleHandler : public NetworkComponent, public Streamed {
public:
    // The object inside; null until it is built, and once it has gone.
    GameObject* ChildObject() const { return childObject.Get(); }

    // Builds the object. Called by the player who created the shell, or by the host for objects of the room.
    void SpawnObjectFromBundle(int type, bool fromPlayer, const std::string& bundleId);
    void SpawnObject(int type, bool fromPlayer) { SpawnObjectFromBundle(type, fromPlayer, ""); }
    // Calls a method by name, on the first component of each object in the shell that lists the method.
    void SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments, const CallInfo& info);
    // Calls a method by name, on the first component in the shell that lists it.
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    // Does the same for any tree of objects. Returns false when the arguments are wrong.
    static bool CallMethodOnChildren(Transform& root, const std::string& methodName,
                                     const std::vector<std::string>& arguments, const CallInfo& info);

    // Called on every device, also on those that join later. CheckDestroy builds the object of this type if no call to
    // build it has come.
    void SetType(const std::string& typeName) { syncedType = typeName; }
    void BlockRespawn() { blockDouble = true; }  // the object is about to go: players who join later do not build it
    void DestroyMe();                            // removes the object on all devices, if this device may do that
    void PlayerDieInCar();                       // kills this device's player, who sits in the vehicle
    // Makes the object a part of the vehicle on all devices, at its present place. The glue has hit its part `limb`.
    void JoinPlatform(IVehicle& platform, const GameObject& limb);
    void OnAskedToGo(const CallInfo& info);
    void Stream(NetworkStream& stream) override;

    void Start() override { StartRoutine(CheckDestroy()); }
    void OnDestroy() override;

    static MethodTable Methods();

private:
    // Place and turn are relative to the vehicle.
    void ConnectToPlatform(int vehicleView, const std::string& limb, Vector3 place, Quaternion turn,
                           const CallInfo& info);
    Routine WaitForPlatform(int vehicleView, std::string limb, Vector3 place, Quaternion turn, double since);
    Task<> Build(int type, bool fromPlayer, std::string bundleId);
    Routine BuildLater(int type, bool fromPlayer, std::string bundleId);
    // The first component below that lists the method; null, with a line in the log, when the object has none.
    Component* FindReceiver(const std::string& methodName, const CallInfo& info) const;

    // Builds the object if no call to build it has come, and removes the shell once it is empty.
    Routine CheckDestroy();

    // blockDouble: the object was requested, or must not be built any more. isBuilt: it stands here, or has stood.
    bool blockDouble = false, isBuilt = false;
    std::string syncedType;
    Ref<GameObject> childObject;
    RoutineHandle joining;
    std::vector<Ref<Streamed>> streamedParts;  // of the child, in the order of its tree
};

}  // namespace game
