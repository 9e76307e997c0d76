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

// The shell of an object that was spawned in a room. Every device builds the object inside it, and calls to the object
// by name and its stream arrive here.
class RealtimeAssetBundleHandler : public NetworkComponent, public Streamed {
public:
    // What stands inside; null until it is built, and once it has gone.
    GameObject* ChildObject() const { return childObject.Get(); }

    // Only from the player who created the shell, or the host for objects of the room.
    void SpawnObjectFromBundle(int type, bool fromPlayer, const std::string& bundleId);
    void SpawnObject(int type, bool fromPlayer) { SpawnObjectFromBundle(type, fromPlayer, ""); }
    // Calls the method on the first component of each object below that lists it.
    void SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments, const CallInfo& info);
    // Calls it on the first component below that lists it.
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    // The same for any tree of objects. Answers false when the arguments are wrong.
    static bool CallMethodOnChildren(Transform& root, const std::string& methodName,
                                     const std::vector<std::string>& arguments, const CallInfo& info);

    // Every device keeps the name of the type, also those that join when nobody says any more what is to be built.
    void SetType(const std::string& typeName) { syncedType = typeName; }
    void BlockRespawn() { blockDouble = true; }  // what stood here is about to go: later joiners do not build it
    void DestroyMe();                            // for all, when this device may
    void PlayerDieInCar();                       // the one of this device, who sits in it
    // What stands inside becomes a part of the vehicle for all, where it is now. The glue has hit `limb` of it.
    void JoinPlatform(IVehicle& platform, const GameObject& limb);
    void OnAskedToGo(const CallInfo& info);
    void Stream(NetworkStream& stream) override;

    void Start() override { StartRoutine(CheckDestroy()); }

    static MethodTable Methods();

private:
    // The pose is seen from the vehicle.
    void ConnectToPlatform(int vehicleView, const std::string& limb, Vector3 place, Quaternion turn);
    Routine WaitForPlatform(int vehicleView, std::string limb, Vector3 place, Quaternion turn);
    Task<> Build(int type, bool fromPlayer, std::string bundleId);
    Routine BuildLater(int type, bool fromPlayer, std::string bundleId);
    // The first component below that lists the method; null, with a line in the log, when the object has none.
    Component* FindReceiver(const std::string& methodName, const CallInfo& info) const;

    // Builds what is missing, and removes the shell once it is empty.
    Routine CheckDestroy();

    bool blockDouble = false, isBuilt = false;  // it was asked for; it stands here, or has stood
    std::string syncedType;
    Ref<GameObject> childObject;
    RoutineHandle joining;
    std::vector<Ref<Streamed>> streamedParts;  // of the child, in the order of its tree
};

}  // namespace game
