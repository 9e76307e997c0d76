#include "world/SharedMapThing.h"

#include "online/session/RealtimeAssetBundleHandler.h"

namespace game {

MethodTable SharedMapThing::Methods() {
    return NetworkComponent::Methods().With(
        {{"SendRpcToChild", &SharedMapThing::SendRpcToChild, Caller::Anybody},
         {"SendRpcToChildWithoutParams", &SharedMapThing::SendRpcToChildWithoutParams, Caller::Anybody}});
}

void SharedMapThing::SendRpcToChild(const std::string& methodName, const std::vector<std::string>& arguments,
                                    const CallInfo& info) {
    RealtimeAssetBundleHandler::CallMethodOnChildren(transform, methodName, arguments, info);
}

void SharedMapThing::SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info) {
    SendRpcToChild(methodName, {}, info);
}

}  // namespace game
