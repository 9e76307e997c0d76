#include "online/play/LootArea.h"

#include <algorithm>

#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/SphereCollider.h"
#include "online/play/LootHolder.h"

namespace game::TarnwickOnline {

std::vector<LootType> AllLoot() {
    using enum LootType;
    return {AutoRifle_0, Jetpack, Knife_0, Launcher_0, Pistol_0, Sniper_0, Shotgun_0, WaterHose_0, Shocker};
}

static float RadiusOf(const SphereCollider& area) { return area.Radius() * area.transform.LossyScale().x; }
static Vector3 MiddleOf(const SphereCollider& area) { return area.transform.TransformPoint(area.Center()); }

void LootArea::Start() {
    if (GameStatus::IsOnline()) StartRoutine(KeepFull());
}

// Counts what lies there rather than what this device has placed: there may have been another host, and players take
// things.
int LootArea::Lying() const {
    const auto areas = GetComponents<SphereCollider>();
    return int(std::ranges::count_if(FindComponents<LootHolder>(), [&](const LootHolder* loot) {
        return std::ranges::any_of(areas, [&](const SphereCollider* area) {
            return Vector3::Distance(loot->transform.Position(), MiddleOf(*area)) <= RadiusOf(*area) + 1;
        });
    }));
}

Routine LootArea::KeepFull() {
    while (true) {
        if (Realtime().InRoom() && Realtime().IsHost() && Lying() < _count && SpawnOne())
            co_await NextFrame();
        else
            co_await Seconds(0.5f);
    }
}

std::vector<LootType> LootArea::Allowed() const {
    std::vector<LootType> types = _types;
    std::erase_if(types, [](LootType loot) { return !ModeRules::Current().HasLoot(loot); });
    return types;
}

std::optional<Vector3> LootArea::RandomGround() const {
    const auto areas = GetComponents<SphereCollider>();
    if (areas.empty()) return {};
    const SphereCollider& area = *Random().Pick(areas);
    const Vector3 point = MiddleOf(area) + Random().InUnitSphere() * RadiusOf(area);
    const int zone = useLootNavMeshZone ? Navigation().AreaByName("loot") : -1;
    return Navigation().Nearest(point, RadiusOf(area), zone < 0 ? AllNavAreas : 1u << zone);
}

// Keeps loot off roofs and boulders, where players can't walk: two random places are hardly ever on the same one.
std::optional<Vector3> LootArea::FindPlace() const {
    for (int tries = 10; tries > 0; --tries) {
        const auto place = RandomGround(), other = RandomGround();
        if (place && other && Navigation().CanReach(*place, *other)) return place;
    }
    return {};
}

bool LootArea::SpawnOne() {
    const std::vector<LootType> types = Allowed();
    const auto place = types.empty() ? std::nullopt : FindPlace();
    if (!place) return false;
    const std::string kind(NameOf(Random().Pick(types)));
    Realtime().InstantiateForRoom(Format("Prefabs/Loot/Loot_{0}", kind), *place, Quaternion::Identity);
    return true;
}

}  // namespace game::TarnwickOnline
