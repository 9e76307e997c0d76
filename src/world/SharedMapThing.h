#pragma once

#include <string>
#include <vector>

#include "engine/base/Methods.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkView.h"

namespace game {

// A thing that came with the map and is shared by the room. Calls by name to its parts arrive here. Spawned objects
// have a RealtimeAssetBundleHandler for that.
class SharedMapThing : public NetworkComponent {
public:
    Pose authored;  // pose that the map gives it, relative to its parent

    void SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments, const CallInfo& info);
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    static MethodTable Methods();
};

}  // namespace game
