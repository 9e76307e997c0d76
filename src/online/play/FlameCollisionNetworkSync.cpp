#include "online/play/FlameCollisionNetworkSync.h"

#include <algorithm>

#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/Pool.h"
#include "world/FireField.h"
#include "world/FireVfx.h"

namespace game::TarnwickOnline {

void FlameCollisionNetworkSync::SendBurnPlace(Vector3 position, Vector3 normal) {
    if (Realtime().CurrentRoom()) Realtime().RaiseEvent(BurnPlaceEventCode, ValueList{position, normal});
}

void FlameCollisionNetworkSync::SendSplash(Vector3 position) {
    if (Realtime().CurrentRoom()) Realtime().RaiseEvent(BurnPlaceEventCode, ValueList{position});
}

void FlameCollisionNetworkSync::Wake() {
    Realtime().Receive(BurnPlaceEventCode, Caller::Anybody, *this, &FlameCollisionNetworkSync::OnEvent);
}

void FlameCollisionNetworkSync::OnPlayerEntered(Player& newcomer) {
    if (!Realtime().IsHost()) return;
    for (const FireVfx* fire : FindComponents<FireVfx>(true))
        if (fire->IsOut()) Realtime().RaiseEvent(BurnPlaceEventCode, ValueList{fire->transform.Position()}, newcomer);
}

// Ignores the requests of the train, which have the same event code but begin with no position.
void FlameCollisionNetworkSync::OnEvent(const RoomEvent& event) {
    const auto* message = event.data.If<ValueList>();
    const auto place = message && !message->empty() ? message->front().To<Vector3>() : std::nullopt;
    if (!place) return;
    if (message->size() >= 2)
        return BurnRemotePlace(event.sender, *place, (*message)[1].To<Vector3>().value_or(Vector3::Up));
    for (Collider* fire : Physics().OverlapSphere(*place, 1, Layer::Mask(Layer::FireField), Triggers::Include))
        if (auto* patch = fire->GetComponentInParent<FireField>())
            patch->PutOutFire();
        else if (auto* flames = fire->GetComponentInParent<FireVfx>())
            flames->PutOutFire();
}

void FlameCollisionNetworkSync::BurnRemotePlace(int player, Vector3 position, Vector3 normal) {
    if (!fireFlatPool)
        fireFlatPool = gameObject.AddComponent<Pool>([](Pool& pool) {
            pool.orig = Resources().Load<GameObject>("Prefabs/World/GentleFireField");
            pool.capacity = 8;
        });
    static constexpr float radius = 1.1f;
    FireField* patch = FireField::Lay(*fireFlatPool, radius, position, normal);
    if (!patch) return;
    // A patch that has burnt out goes back to the pool, and may be the one that was just laid again.
    std::erase_if(patches, [&](const Patch& each) {
        return !each.fire || each.fire == patch || !each.fire->gameObject.ActiveInHierarchy();
    });
    patches.push_back({player, Ref<FireField>(patch)});
    if (size_t(std::ranges::count(patches, player, &Patch::player)) <= MostPatches) return;
    const auto oldest = std::ranges::find(patches, player, &Patch::player);
    oldest->fire->Die();
    patches.erase(oldest);
}

static const PlayLayer othersFire(410, "Fire of Others", [](Scene&) {
    GameObject::Create("FlameCollisionNetworkSync").AddComponent<FlameCollisionNetworkSync>();
});

}  // namespace game::TarnwickOnline
