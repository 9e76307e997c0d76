#pragma once

#include <string>
#include <vector>

#include "engine/base/Methods.h"
#include "engine/net/NetworkView.h"

namespace game {

// A thing that stands in a map from the beginning and is shared by the room. Calls to its parts by name arrive here, as
// those to what players spawn arrive at its shell.
class SharedMapThing : public NetworkComponent {
public:
    void SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments, const CallInfo& info);
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    static MethodTable Methods();
};

}  // namespace game
