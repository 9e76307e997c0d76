#pragma once

#include <string>
#include <vector>

#include "engine/base/Methods.h"
#include "engine/base/Task.h"
#include "engine/net/NetworkView.h"

namespace game {

// The shell of an object that was spawned in a room. Every device builds the object inside it, and calls to the object
// by name arrive here.
class RealtimeAssetBundleHandler : public NetworkComponent {
public:
    // Only from the player who created the shell, or the host for objects of the room.
    void SpawnObjectFromBundle(int type, bool fromPlayer, const std::string& bundleId, const CallInfo& info);
    // Calls the method on the first component of each object below that lists it.
    void SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments, const CallInfo& info);
    // Calls it on the first component below that lists it.
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    static MethodTable Methods();

private:
    Task<> Build(int type, bool fromPlayer, std::string bundleId);
    // Answers whether the walk goes on.
    bool CallBelow(Transform& below, const std::string& methodName, const std::vector<std::string>& arguments,
                   const CallInfo& info);

    bool spawned = false;
};

}  // namespace game
