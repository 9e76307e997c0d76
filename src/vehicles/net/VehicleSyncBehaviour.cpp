#include "vehicles/net/VehicleSyncBehaviour.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"

namespace game {

namespace {

// Sends one part within the vehicle's stream, separated from the other parts.
struct StreamedPart : Streamed {
    ISyncBehaviour& part;

    explicit StreamedPart(ISyncBehaviour& part) : part(part) {}
    void Stream(NetworkStream& stream) override { part.Stream(stream); }
};

}  // namespace

MethodTable VehicleSyncBehaviour::Methods() {
    return NetworkComponent::Methods().With(
        {{"SendRpcToChildWithoutParams", &VehicleSyncBehaviour::SendRpcToChildWithoutParams, Caller::Anybody}});
}

void VehicleSyncBehaviour::Wake() {
    if (!IsShared(gameObject)) return SetEnabled(false);
    for (ISyncBehaviour* part : GetComponentsInChildren<ISyncBehaviour>()) behavioursForSync.emplace_back(part);
}

void VehicleSyncBehaviour::PhysicsStep() {
    const bool isMine = View().IsMine();
    for (const Ref<ISyncBehaviour>& part : behavioursForSync)
        if (part) part->SyncInternal(isMine);
}

void VehicleSyncBehaviour::Stream(NetworkStream& stream) {
    for (const Ref<ISyncBehaviour>& part : behavioursForSync) {
        if (!part) continue;
        StreamedPart framed(*part);
        stream.Pass(framed);
    }
}

void VehicleSyncBehaviour::SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info) {
    for (Component* part : GetComponentsInChildren<Component>(true)) {
        const auto& methods = part->Type().methods.All();
        const bool takesNothing = std::ranges::any_of(
            methods, [&](const Method& method) { return method.name == methodName && method.parameters.empty(); });
        if (!takesNothing) continue;
        CustomGameplayTools::CallWithTexts(*part, methodName, {}, info);
        return;
    }
}

}  // namespace game
